#pragma once

#include <string>
#include <vector>

namespace drevan {

/// The application's paths, and the files in a folder.
struct PathUtil {
    static std::string PersistentRoot();
    /// Returns the folder of the packaged files in the notation of Android, such as "/opt/game!/assets/".
    static std::string AssetRoot();
    static std::string AndroidAssetUrl() { return "jar:file://" + AssetRoot(); }

    /// Deletes the files in a folder, but not its subfolders. Stops and returns false if a file can't be deleted.
    static bool ClearFolder(const std::string& path);
    static std::vector<std::string> ListFileNames(const std::string& path);
    static std::string ReadText(const std::string& path);
};

} // namespace drevan
