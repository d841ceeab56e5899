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

/// The root of the application: creates the managers, runs the start-up and holds the state that scripts share with it.
class MainManager : public Manager {
public:
    MainManager();
    ~MainManager() override;
    /// Fills the first scene and returns the root, which is a part of it.
    static MainManager& CreateScene(engine::Scene& scene);
    /// The application's root, or null if there is none.
    static MainManager* Instance() { return mInstance; }

    /// Repeats the last part of the start-up, to switch to updated data.
    engine::Routine RestartGame() { return RunStart(StartGame()); }

    /// Turns the background music on or off.
    void SetAudio(bool enable);
    void OnApplicationPause(bool paused);
    /// Hides the boot screen, once the scripts have something of their own to show.
    void HideResLoadView();

    // Start options
    /// What the scripts open first: the "menu", one of its entries ("show/Settings"), or a match ("match/friendly"),
    /// after which the program ends.
    std::string destination = "menu";
    /// True if the program starts with the menu. Only then does it show a boot screen, ask the user questions and move
    /// loading bars smoothly; otherwise it goes straight to its destination.
    bool StartsInMenu() const { return destination == "menu"; }
    /// True if the program ends after its first match.
    bool EndsWithMatch() const { return destination.starts_with("match/"); }
    uint32_t matchSeed = 0; ///< 0 for a random one
    int32_t mySide = 0;
    bool isWatched = false;  ///< the computer plays for the user
    bool hasGraphics = true; ///< false if only the results are needed: nothing is drawn, or loaded for drawing
    bool hasRival = false;   ///< the match is against another user, through the server at IP and port

    // The account and the connection to the game server
    /// Handles the outcome of a login. Saves the name and password of a successful one for the next time.
    void LoginSuccess(bool suc, const std::optional<std::string>& userName, const std::optional<std::string>& passWord);
    void OnDisconnected() { LoginSuc = ConnectGameServerSuc = false; }
    void SetSDKInited();
    void SDKInitedFail() { sdkInitFailed = true; }
    /// Called by the phone once the user has granted the permissions.
    void OnRequestPermissionsResult(const std::string& text);
    std::optional<ServerTime> serverTime;
    ServerList servers;
    std::unique_ptr<ChannelSdk> channel;
    std::unique_ptr<PhoneActivity> phone;
    Telemetry* telemetry = nullptr;

    /// Deletes the data folder, which the next start restores, and ends the program.
    void FixRes();
    bool restarts = false; ///< start the program again once it has ended

    // For scripts: the server that the user has chosen, and developers' switches
    std::string IP = "127.0.0.1";
    int port = 8001;
    int ServerID = 0;
    std::string ServerName;
    bool dialogSkip = false;    ///< skip the story that may follow the first login
    bool tutorialDebug = false; ///< prepare matches for making the records of a tutorial
    bool skipGuide = false;     ///< start no guides through the menus
    int recorderDefine = 0;     ///< the MatchDefine whose times apply while a developer records a match, or 0
    int practiceDifficulty = 0; ///< in percent; 0 for the default
    int debugSideID = 0;        ///< the user's side with tutorialDebug
    bool firstTimeOpen = true;  ///< the scripts haven't opened their first screen yet

    // Read-only for scripts
    std::string projectName, logstore, serviceAddr; ///< always empty; scripts may read them
    bool LoadEnd = false;                           ///< the start-up has succeeded
    bool LoginSuc = false, ConnectGameServerSuc = false;
    bool IsSKIP_BATTLE = false; ///< always false; scripts may read it
    bool IsApplicationQuit = false;
    bool SDKInited = false, sdkInitFailed = false;  ///< whether the channel's SDK has started, or failed to
    engine::SceneObject* DontDestoryRoot = nullptr; ///< its children survive when another scene is loaded

    int requestPermissionsResult = 0; ///< 1 once the user has granted the permissions

    /// Called at the end of each start-up; the argument says whether it succeeded. Called again with false if the
    /// program was started for a match that can't be played.
    std::function<void(bool)> onStarted;
    /// Called when a match is over.
    std::function<void()> onMatchOver;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnPause(bool paused) override { OnApplicationPause(paused); }
    void OnQuit() override { IsApplicationQuit = true; }
    void OnDestroy() override;

private:
    /// Runs a start-up routine and reports the outcome to `onStarted`.
    engine::Routine RunStart(engine::Routine steps);
    engine::Routine RestartWithPackagedFiles();
    /// The whole start-up. LoadEnd says afterwards whether it succeeded.
    engine::Routine Init();
    /// The last part of the start-up: updates the game's data, loads it and runs the scripts.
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
