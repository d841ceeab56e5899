#pragma once

#include "app/Base.h"
#include "engine/Routine.h"

namespace drevan {

/// The root of the application: makes the managers, starts everything and keeps what the scripts share with it.
class MainManager : public Manager {
public:
    /// Fills the first scene; the root is a part of it.
    static MainManager& CreateScene(engine::Scene& scene);
    /// Null before and after its life.
    static MainManager* Instance() { return mInstance; }

    /// Turns the root's sound on or off.
    void SetAudio(bool enable);
    void OnApplicationPause(bool paused);

    // For the scripts: the server that the player has chosen, and switches for developers
    std::string IP = "127.0.0.1";
    int port = 8001;
    int ServerID = 0;
    std::string ServerName;
    bool dialogSkip = false;
    bool tutorialDebug = false;
    bool skipGuide = false;
    int recorderDefine = 0;
    int practiceDifficulty = 0;
    int debugSideID = 0;
    bool firstTimeOpen = true;

    // Scripts only read these.
    std::string projectName, logstore, serviceAddr;
    bool LoadEnd = false; ///< the start is over
    bool LoginSuc = false, ConnectGameServerSuc = false;
    int64_t SyncClientTime = 0, SyncServerTime = 0; ///< when the clocks were last compared, in ms since 1970
    int ServerTimeZone = 0, PingTime = 0;
    bool IsSKIP_BATTLE = false;
    bool IsApplicationQuit = false;
    bool SDKInited = false;
    engine::SceneObject* DontDestoryRoot = nullptr; ///< whatever is put there stays when another scene is loaded

    int requestPermissionsResult = 0; ///< 1 once the user has given the permissions

    /// Called when the start is over, with whether it went well.
    std::function<void(bool)> whenStarted;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnPause(bool paused) override { OnApplicationPause(paused); }
    void OnQuit() override { IsApplicationQuit = true; }
    void OnDestroy() override;

private:
    /// Carries out Init and tells how it went.
    engine::Routine Start();
    /// The start, over several frames. LoadEnd tells whether it went well.
    engine::Routine Init();
    void SetUpMgrs();
    void InitLocalLanguage();
    static void LinkMatchSetting();

    static inline MainManager* mInstance = nullptr;
};

} // namespace drevan
