#pragma once

#include "engine/Routine.h"

#include <string>

namespace drevan {

class VersionManager;

/// The files that come with the program, which the game copies into its data folder.
class PackagedFiles {
public:
    /// Whether the data folder isn't whole, or older than the program.
    static bool CheckIfNeedExtractRes(VersionManager& versions);
    /// Copies them unless another program has done so. What can't be copied stops it until people have it try again.
    static engine::Routine OnExtractResource(VersionManager& versions);

    /// Whether the data folder holds just them, and nothing that came later.
    static bool AreInUse();

    /// The count in "luafilesCount.txt": how many scripts there are for other machines. 0 when it tells none.
    static int GetLuaFileCount(const std::string& path);

private:
    /// Tries once, and throws the reason when that fails.
    static engine::Routine Copy(VersionManager& versions);
};

} // namespace drevan
