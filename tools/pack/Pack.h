#pragma once

#include "engine/PackageManifest.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace drevan {

namespace Config {
class Table;
}

/// The folders, the tables and the manifest that all kinds of content use.
struct Packing {
    std::filesystem::path content;   ///< sources of the content
    std::filesystem::path output;    ///< packaged files, which the game copies into its data folder
    std::filesystem::path resources; ///< built-in resources of the program
    const Config::Table& tables;     ///< read from content/tables
    engine::PackageManifest manifest;

    /// Writes "<name>.morva3d" and lists it in the manifest. The name has to be in lower case.
    bool SavePackage(const std::string& name, const engine::PackageWriter& package,
                     std::vector<std::string> dependencies = {});
};

/// A kind of content. Any source file in this folder may define one:
///     const ContentKind tables("tables", [](Packing& packing) { ... });
/// The function turns the sources into what the game loads. It logs an error and returns false if the sources are
/// wrong.
struct ContentKind {
    using Pack = bool (*)(Packing& packing);
    ContentKind(const char* name, Pack pack);
};

/// Returns the files of a folder in a fixed order, so that what is packed from them is always the same.
std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& folder);

/// Adds a file unchanged. Logs an error and returns false if it can't be read.
bool AddFile(engine::PackageWriter& package, std::string name, const std::filesystem::path& file);

/// Adds a file unchanged, in the given folder of the package. The outermost element of an XML file decides which
/// extension it has there. Logs an error and returns false if the file can't be read or isn't valid XML.
bool AddAsset(engine::PackageWriter& package, const std::string& folder, const std::filesystem::path& file);

/// Adds the tutorials, with the records that they play. Logs errors and returns false if any of them is wrong.
bool AddTutorials(engine::PackageWriter& package, const std::filesystem::path& folder);

/// Returns the rows of a table in content/models/kits, each with its values by column name. Logs an error and returns
/// no rows if the table can't be read.
std::vector<std::map<std::string, std::string>> ReadKitTable(const std::filesystem::path& file);

/// Copies a file unchanged. Logs an error and returns false if that fails.
bool CopyTo(const std::filesystem::path& file, const std::filesystem::path& folder);

} // namespace drevan
