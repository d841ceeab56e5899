#pragma once

#include "engine/Routine.h"

#include <functional>
#include <string>

namespace drevan {

class VersionManager;

/// The files that come with the program, which the game copies into its data folder.
class PackagedFiles {
public:
    /// Whether the data folder isn't whole, or older than the program.
    static bool CheckIfNeedExtractRes(VersionManager& versions);
    /// Copies what the data folder lacks, one file a frame if somebody watches. Throws when a file can't be copied.
    static engine::Routine OnExtractResource(VersionManager& versions);

    /// The count in "luafilesCount.txt": how many scripts there are for other machines. 0 when it tells none.
    static int GetLuaFileCount(const std::string& path);
};

} // namespace drevan
