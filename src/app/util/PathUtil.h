#pragma once

#include <string>
#include <vector>

namespace drevan {

/// Where files lie, and what is in folders.
struct PathUtil {
    static std::string PersistentRoot();
    static std::string AssetRoot();
    static std::string AndroidAssetUrl() { return "jar:file://" + AssetRoot(); }

    /// Deletes the files of a folder, not those of folders in it. False when one stays.
    static bool ClearFolder(const std::string& path);
    static std::vector<std::string> ListFileNames(const std::string& path);
    static std::string ReadText(const std::string& path);
};

} // namespace drevan
