#pragma once

#include <optional>
#include <string>
#include <vector>

namespace drevan {

namespace script {
class Table;
}

/// Stores lists of texts for scripts, such as a line-up, each in a file with the list's name. Errors are thrown.
struct TeamdataFileMgr {
    /// Writes each value of the list on a line of its own.
    static void WriteOnFile(const std::string& name, const script::Table& values);
    static void DeleteFile(const std::string& name);
    /// Returns nothing if there is no such file.
    static std::optional<std::vector<std::string>> ReadFromFile(const std::string& name);
};

} // namespace drevan
