#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {

/// A file of the game's data, as its line in "files.txt" describes it.
struct ListedFile {
    std::string name; ///< its path in the data folder
    int64_t size = 0;
    std::string md5;

    bool IsScript() const { return name.starts_with("lua/"); }
    /// Returns true if the bytes have the size and the digest of this file.
    bool Matches(std::string_view bytes) const;
};

/// The files of a version of the game's data, without the scripts that this machine can't run.
struct FileList {
    /// Parses a list. Returns nothing if it is empty or any line is wrong, after logging an error that names `source`.
    static std::optional<FileList> Read(std::string_view text, std::string_view source);
    /// Returns true for the files that describe the data folder itself. DataFolder writes them, once it is complete.
    static bool IsMetadata(std::string_view name);
    /// The folder of the scripts that this machine can't run.
    static std::string GetLuaSkipName() { return sizeof(void*) == 8 ? "lua/lua32" : "lua/lua64"; }

    std::vector<ListedFile> files;
    size_t lines = 0; ///< length of the list, including the files that were left out
};

} // namespace drevan
