#include "engine/Files.h"

#include "engine/Log.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <fstream>

namespace drevan::engine {

namespace fs = std::filesystem;

namespace {
bool WriteAll(int descriptor, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = write(descriptor, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        bytes.remove_prefix(written);
    }
    return fsync(descriptor) == 0;
}
} // namespace

std::optional<std::string> ReadFile(const fs::path& file)
{
    std::error_code error;
    const uintmax_t size = fs::file_size(file, error);
    if (error) return {};
    std::string bytes(size, '\0');
    if (!std::ifstream(file, std::ios::binary).read(bytes.data(), static_cast<std::streamsize>(size))) return {};
    return bytes;
}

bool WriteFile(const fs::path& file, std::string_view bytes, int mode)
{
    std::error_code ignored; // opening the file tells
    fs::create_directories(file.parent_path(), ignored);

    const fs::path aside = file.string() + ".new";
    const int descriptor = open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
    const bool written = descriptor >= 0 && WriteAll(descriptor, bytes);
    if ((descriptor >= 0 && close(descriptor) != 0) || !written || rename(aside.c_str(), file.c_str()) != 0) {
        Log::Error("{} can't be written: {}", file.string(), std::strerror(errno));
        fs::remove(aside, ignored);
        return false;
    }
    return true;
}

} // namespace drevan::engine
