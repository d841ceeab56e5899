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
    /// Whether these bytes are that file.
    bool Is(std::string_view bytes) const;
};

/// What belongs to a version of the game's data, without the scripts for other machines.
struct FileList {
    /// Nothing, with an error line that names `source`, when there is no line or any of them is wrong.
    static std::optional<FileList> Read(std::string_view text, std::string_view source);
    /// Whether that file is a note of the folder itself, which is written when it is whole.
    static bool IsNote(std::string_view name);
    /// The folder of the scripts that this machine can't run.
    static std::string GetLuaSkipName() { return sizeof(void*) == 8 ? "lua/lua32" : "lua/lua64"; }

    std::vector<ListedFile> files;
    size_t lines = 0; ///< of the list, with those that were left out
};

} // namespace drevan
