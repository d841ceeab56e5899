#pragma once

#include "engine/Routine.h"
#include "services/Base.h"

#include <functional>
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
    /// Asks the server for its version. The callback is called once it is known; until then people are asked to try
    /// again.
    void CompareVersion(std::function<void()> callback);
    /// The same again, for the same callback.
    void ReTryLoadVersionFile();
    /// The data folder has the server's version now.
    void UpdateVersion();
    static VersionDiffType GetDiffVersionType(const std::string& localVer, const std::string& remoteVer);

    /// That of the data in use.
    const std::string& Version() const;
    int BigVersion() const { return bigVersion; }
    /// That of the program and the files that come with it.
    const std::string& ApplicationVersion() const { return applicationVersion; }
    /// That of the data folder; "0.0" when it has none.
    const std::string& GetFileVersion();
    /// That of the server; empty as long as nobody has asked.
    const std::string& RemoteVersion() const { return remoteVersion; }
    /// How the server's version differs from that in use.
    VersionDiffType DiffVersionType() const { return diffVersionType; }

    /// Where the server keeps its version, with a "/" at the end.
    std::string GetHotUpdateUrl() const;
    std::string GetHotUpdateAPKUrl() const { return GetHotUpdateUrl(); }
    /// What follows an address so that no cache answers.
    static std::string Stamp();

protected:
    void OnCreate() override;

private:
    engine::Routine AskServer();
    void Compare();

    std::function<void()> callBackAction;
    std::string remoteVersion;
    VersionDiffType diffVersionType = VersionDiffType::None;
    int bigVersion = 0;
    std::string applicationVersion;
    std::string fileVersion = "0.0";
};

} // namespace drevan
