#pragma once

#include "engine/Routine.h"
#include "services/Base.h"

#include <functional>
#include <string>

namespace drevan {

/// How a remote version differs from the local one.
enum class VersionDiffType {
    None,       ///< not known yet
    Same,       ///< isn't newer
    HotVersion, ///< only the game's data is newer
    BigVersion, ///< needs a newer program
};

/// Knows the versions of the game's data: the one that came with the program, the one in the data folder, and the one
/// on the update server. A version is a text such as "1.10".
class VersionManager : public Manager {
public:
    /// Reads the versions of the packaged files and of the data folder.
    void ReadLocalVersion();
    /// Asks the server for its version and calls `callback` once it is known. If there is no answer, tells the user,
    /// who can retry during the start-up.
    void CompareVersion(std::function<void()> callback);
    /// Asks the server again, for the same callback.
    void ReTryLoadVersionFile();
    /// Records that the data folder now holds the server's version.
    void UpdateVersion();
    /// Goes back to the packaged files at the next start, as the version in use can't be started. It isn't installed
    /// again: the packaged files stay in use until the server offers another version.
    void OnStartFailed();
    static VersionDiffType GetDiffVersionType(const std::string& localVer, const std::string& remoteVer);

    /// The version of the data in use.
    const std::string& Version() const;
    /// The first number of the program's version. It is also the name of the folder for updates on the server.
    int BigVersion() const { return bigVersion; }
    /// The version of the program and its packaged files.
    const std::string& ApplicationVersion() const { return applicationVersion; }
    /// The version of the data folder; "0.0" if it has none for this program.
    const std::string& GetFileVersion();
    /// The server's version; empty until the server has answered.
    const std::string& RemoteVersion() const { return remoteVersion; }
    /// How the server's version differs from the one in use.
    VersionDiffType DiffVersionType() const { return diffVersionType; }

    /// Returns the address of the server's folder for its version, with a "/" at the end.
    std::string GetHotUpdateUrl() const;
    std::string GetHotUpdateAPKUrl() const { return GetHotUpdateUrl(); }
    /// Returns a query with the current time, which keeps caches from answering when it is added to an address.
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
