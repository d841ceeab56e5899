/*
 * Reads and writes whole files in one call; writing goes through FileWriter, so the target changes
 * only by its final rename.
 */
#include "engine/Files.h"

#include "engine/FileWriter.h"

#include <filesystem>
#include <fstream>

namespace drevan::engine {

std::optional<std::string> ReadFile(const std::string& file)
{
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    if (error) return {};
    std::string bytes(size, '\0');
    if (!std::ifstream(file, std::ios::binary).read(bytes.data(), static_cast<std::streamsize>(size))) return {};
    return bytes;
}

bool WriteFile(const std::string& file, std::string_view bytes, int mode)
{
    FileWriter writer(file, mode);
    // The result can be ignored, because Finish reports an earlier error as well.
    writer.Write(bytes);
    return writer.Finish();
}

} // namespace drevan::engine
