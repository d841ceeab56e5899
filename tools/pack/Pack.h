#pragma once

#include "engine/PackageManifest.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace drevan {

/// What the kinds of content work with.
struct Packing {
    std::filesystem::path content;   ///< the readable sources
    std::filesystem::path output;    ///< the packaged files: what the game copies into its data folder
    std::filesystem::path resources; ///< what comes with the program itself
    engine::PackageManifest manifest;

    /// Writes "<name>.morva3d" and lists it in the manifest. The name is in lower case.
    bool SavePackage(const std::string& name, const engine::PackageWriter& package,
                     std::vector<std::string> dependencies = {});
};

/// A kind of content. A source file in this folder that defines one takes part:
///     const ContentKind tables("tables", [](Packing& packing) { ... });
/// Its function turns the sources into what the game loads; it returns false, with an error line, when they are wrong.
struct ContentKind {
    using Pack = bool (*)(Packing& packing);
    ContentKind(const char* name, Pack pack);
};

/// In order, so that what is packed from them is always the same.
std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& folder);

/// What a file is called in a package: for XML its outermost element tells.
std::string AssetName(const std::filesystem::path& file);

/// Adds a file as it is. False, with an error line, when it can't be read.
bool AddFile(engine::PackageWriter& package, std::string name, const std::filesystem::path& file);

/// Adds the tutorials, with the records that they play. False, with error lines, when one is wrong.
bool AddTutorials(engine::PackageWriter& package, const std::filesystem::path& folder);

/// The rows of a table in content/models/kits, by the heads of its columns. None, with an error line, when it can't be
/// read.
std::vector<std::map<std::string, std::string>> ReadKitTable(const std::filesystem::path& file);

/// Copies a file as it is. False, with an error line, when that fails.
bool CopyTo(const std::filesystem::path& file, const std::filesystem::path& folder);

} // namespace drevan
