#pragma once

#include "ui/Base.h"

#include <string>

namespace drevan {

/// How a newer version differs from the one at hand.
enum class VersionDiffType {
    None, ///< nobody has asked yet
    Same,
    HotVersion, ///< it has other data
    BigVersion, ///< it needs another program
};

/// Knows the versions of the game's data: the one that came with the program, the one in the data folder, and the one
/// on the update server. A version is a text such as "1.10".
class VersionManager : public Manager {
public:
    /// Looks which versions are on this machine.
    void ReadLocalVersion();
    static VersionDiffType GetDiffVersionType(const std::string& localVer, const std::string& remoteVer);

    /// That of the data in use.
    const std::string& Version() const;
    int BigVersion() const { return bigVersion; }
    /// That of the program and the files that come with it.
    const std::string& ApplicationVersion() const { return applicationVersion; }
    /// That of the data folder; "0.0" when it has none.
    const std::string& GetFileVersion();

protected:
    void OnCreate() override;

private:
    int bigVersion = 0;
    std::string applicationVersion;
    std::string fileVersion = "0.0";
};

} // namespace drevan
