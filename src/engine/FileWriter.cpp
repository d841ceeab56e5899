/*
 * Writes bytes to a temporary file beside the target, which a rename then replaces in one step.
 * The first failure is kept in `error` and prevents further writing and the rename. So callers can
 * ignore the results in between and check only Finish.
 */
#include "engine/FileWriter.h"

#include "engine/Log.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>

namespace drevan::engine {

namespace fs = std::filesystem;

FileWriter::FileWriter(std::string path, int mode) : file(std::move(path)), temporaryFile(file + ".new")
{
    std::error_code ignored; // opening the file will fail, too
    fs::create_directories(fs::path(file).parent_path(), ignored);
    descriptor = open(temporaryFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
    if (descriptor < 0) Fail();
}

FileWriter::~FileWriter()
{
    if (descriptor < 0) return;
    close(descriptor);
    std::error_code ignored;
    fs::remove(temporaryFile, ignored);
}

bool FileWriter::Write(std::string_view bytes)
{
    while (!bytes.empty() && error.empty()) {
        // write may take fewer bytes than offered, so the loop goes on with the rest; an
        // interrupted call is repeated.
        const ssize_t written = write(descriptor, bytes.data(), bytes.size());
        if (written >= 0)
            bytes.remove_prefix(written);
        else if (errno != EINTR)
            Fail();
    }
    return error.empty();
}

bool FileWriter::Finish(bool sync)
{
    if (error.empty() && sync && fsync(descriptor) != 0) Fail();
    if (descriptor >= 0 && close(descriptor) != 0) Fail();
    // Keeps the destructor from closing the descriptor again and removing the file by its
    // temporary name.
    descriptor = -1;
    if (error.empty() && rename(temporaryFile.c_str(), file.c_str()) != 0) Fail();
    if (error.empty()) return true;

    Log::Error("{} can't be written: {}", file, error);
    std::error_code ignored;
    fs::remove(temporaryFile, ignored);
    return false;
}

void FileWriter::Fail()
{
    if (error.empty()) error = std::strerror(errno);
}

} // namespace drevan::engine
