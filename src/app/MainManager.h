#pragma once

#include "app/account/ServerList.h"
#include "app/account/ServerTime.h"
#include "engine/Routine.h"
#include "services/Base.h"

#include <memory>
#include <optional>

namespace drevan {

class ChannelSdk;
class PhoneActivity;
class Telemetry;

/// The root of the application: makes the managers, starts everything and keeps what the scripts share with it.
class MainManager : public Manager {
public:
    MainManager();
    ~MainManager() override;
    /// Fills the first scene; the root is a part of it.
    static MainManager& CreateScene(engine::Scene& scene);
    /// Null before and after its life.
    static MainManager* Instance() { return mInstance; }

    /// Does the last steps of the start again, when an update is to be taken over.
    engine::Routine StartAgain() { return Start(StartGame()); }

    /// Turns the root's sound on or off.
    void SetAudio(bool enable);
    void OnApplicationPause(bool paused);
    /// The scripts have something to show in place of the boot screen.
    void HideResLoadView();

    // What the program was asked for when it was started
    /// Where the scripts lead: to the "menu", to one of its entries ("show/Settings") or into a kind of match, after
    /// which the program ends ("match/friendly").
    std::string destination = "menu";
    /// Who looks round sees bars move and is asked things; all else leads straight to what it names.
    bool IsForPeople() const { return destination == "menu"; }
    /// A match was all that he wanted.
    bool EndsWithMatch() const { return destination.starts_with("match/"); }
    uint32_t matchSeed = 0; ///< 0 for any
    int32_t mySide = 0;
    bool isWatched = false; ///< the computer plays for the user
    bool hasPicture = true; ///< else only a result is wanted, and the start brings nothing to look at
    bool hasRival = false;  ///< who comes across the network: to the server at IP and port

    // The account and the connection to the game server
    /// The login server has answered. What belongs to a good login is kept for the next one.
    void LoginSuccess(bool suc, const std::optional<std::string>& userName, const std::optional<std::string>& passWord);
    void OnDisconnected() { LoginSuc = ConnectGameServerSuc = false; }
    void SetSDKInited();
    void SDKInitedFail() { sdkInitFailed = true; }
    /// The phone tells that the permissions were given.
    void OnRequestPermissionsResult(const std::string& text);
    std::optional<ServerTime> serverTime;
    ServerList servers;
    std::unique_ptr<ChannelSdk> channel;
    std::unique_ptr<PhoneActivity> phone;
    Telemetry* telemetry = nullptr;

    /// Empties the data folder, so that the next start fills it anew, and ends the program.
    void FixRes();
    bool restarts = false; ///< the program shall begin again when it has ended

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
    bool IsSKIP_BATTLE = false;
    bool IsApplicationQuit = false;
    bool SDKInited = false, sdkInitFailed = false;  ///< the channel has started, or can't
    engine::SceneObject* DontDestoryRoot = nullptr; ///< whatever is put there stays when another scene is loaded

    int requestPermissionsResult = 0; ///< 1 once the user has given the permissions

    /// Called when a start is over, with whether it went well.
    std::function<void(bool)> whenStarted;
    /// Called when a match is over.
    std::function<void()> whenMatchIsOver;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnPause(bool paused) override { OnApplicationPause(paused); }
    void OnQuit() override { IsApplicationQuit = true; }
    void OnDestroy() override;

private:
    /// Carries out the steps of a start and tells how it went.
    engine::Routine Start(engine::Routine steps);
    engine::Routine BeginAnew();
    /// All steps, over several frames. LoadEnd tells whether they went well.
    engine::Routine Init();
    /// The last ones: brings the game's data up to date, reads it and runs the scripts.
    engine::Routine StartGame();
    void MakeManagers();
    void SetUpMgrs();
    void ConnectNetwork();
    void LinkPanels();
    engine::Routine AskConsent();
    engine::Routine StartChannel();
    engine::Routine LoadData();
    engine::Routine LoadGame();
    engine::Routine LoadPictures();
    engine::Routine ShowLoginPanel();
    void InitLocalLanguage();
    static void LinkMatchSetting();

    static inline MainManager* mInstance = nullptr;
};

} // namespace drevan
