#pragma once

#include "engine/Routine.h"

#include <string>

namespace drevan {

class VersionManager;

/// The game's data as packaged with the program, which is copied into the data folder.
class PackagedFiles {
public:
    /// Returns true if the data folder is incomplete or older than the program.
    static bool CheckIfNeedExtractRes(VersionManager& versions);
    /// Copies the packaged files into the data folder, unless another running program has just done so. If that fails,
    /// tells the user, and tries again when they confirm.
    static engine::Routine OnExtractResource(VersionManager& versions);

    /// Returns true if the data folder holds the packaged files, and no later update.
    static bool AreInUse();

    /// Reads from "luafilesCount.txt" how many of the scripts are for other machines. Returns 0 if the file doesn't
    /// say.
    static int GetLuaFileCount(const std::string& path);

private:
    /// Tries once to copy the files. Throws an error with the reason if that fails.
    static engine::Routine Copy(VersionManager& versions);
};

} // namespace drevan
