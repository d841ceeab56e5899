#pragma once

#include <optional>
#include <string>
#include <vector>

namespace drevan {

namespace script {
class Table;
}

/// Keeps lists of texts for the scripts, such as a line-up, each in a file of its name. What can't be done throws.
struct TeamdataFileMgr {
    /// Writes the values of the list, each in a line.
    static void WriteOnFile(const std::string& name, const script::Table& values);
    static void DeleteFile(const std::string& name);
    /// Nothing when there is no such file.
    static std::optional<std::vector<std::string>> ReadFromFile(const std::string& name);
};

} // namespace drevan
