/*
 * Maps names to bytes in memory or to files that are read on demand. Adding and finding both lower
 * the case of the name, and a later resource replaces an earlier one of the same name.
 */
#include "engine/Resources.h"

#include "engine/Files.h"
#include "engine/Text.h"

#include <filesystem>

namespace drevan::engine {

namespace fs = std::filesystem;

void Resources::AddFolder(const std::string& folder)
{
    // With an error code, a folder that can't be opened gives an empty loop instead of an
    // exception.
    std::error_code error;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, error))
        if (entry.is_regular_file())
            resources[ToLower(entry.path().lexically_relative(folder).replace_extension().generic_string())] = {
                {}, entry.path()};
}

void Resources::Add(std::string_view name, std::string bytes) { resources[ToLower(name)] = {std::move(bytes), {}}; }

std::optional<std::string> Resources::Find(std::string_view name) const
{
    const auto resource = resources.find(ToLower(name));
    if (resource == resources.end()) return {};
    const auto& [bytes, file] = resource->second;
    return file.empty() ? bytes : ReadFile(file);
}

} // namespace drevan::engine
