#pragma once

#include "driver/Launch.h"
#include "engine/Routine.h"
#include "engine/Timers.h"
#include "script/Value.h"
#include "services/Base.h"

#include <functional>

namespace drevan {

namespace stage {
class Slider;
}

/// The scenes of the application, by their names.
enum class EScene {
    Empty, ///< for logging in again
    Loading,
    SceneMain,
    SceneBattle_new, ///< eleven a side
    SceneBattle_2v2,
    SceneBattle_3v3,
    SceneBattle_5v5,
    SceneBattle_tutorial, ///< never loaded
    SceneBattle_FirstMatch,
};

/// Changes between scenes: loads a scene with everything that it needs, shows the progress on the scripts' loading bar,
/// and unloads what the old scene used.
class LevelManager : public Manager {
public:
    static inline LevelManager* inst = nullptr;

    // Navigation between the login, the menus and matches. Scripts call these functions through MainManager.
    /// Asks the server for the user's team, and opens the menus when it arrives.
    void ToMenu();
    /// Loads the scene of a match, which BeginMatch starts later. The difficulty is in percent; a seed of 0 picks a
    /// random one.
    void ToMatch(int32_t side, int32_t difficulty, uint32_t seed);
    /// Returns to the login from any scene. Installs a newer version of the game's data on the way if one is known.
    void ToLogin();
    void BeginMatch();
    /// Leaves the match for the menus, or quits if the program was started for one match only.
    void LeaveMatch();
    /// Opens the menus after a successful login to the game server.
    void OnLogin();
    /// Opens the menus after a lost connection to the game server has been restored.
    void OnReconnect();
    /// Handles the user's team from the server, a table in the form that TeamData reads. `isNew` is true if the user
    /// has just logged in.
    void OnTeam(const script::Table& team, bool isNew);

    /// Starts loading a scene, and abandons one that is still being loaded. `match` only matters for matches.
    void LoadScene(EScene scene, const LaunchOptions& match = {});
    /// Unloads what a scene has used. To be called before LoadScene.
    void UnLoadScene(EScene scene, EScene next);

    // Updates while the game runs
    /// Checks for a newer version every 15 minutes from now on.
    void SetCheckVersion();
    /// Checks for a newer version now, unless a match is running or the user already knows of one.
    void CheckVersion();
    /// Called when the server's version is known. Tells the user if it is newer.
    void CheckVersionCallBack();

    // Progress of loading the scene itself, and everything else that it needs, in percent. Neither ever falls.
    void SceneLoadValue(float value);
    void ExLoadResourceValue(float value);

    bool InSceneMain() const { return !inLoading && CurrentScene == EScene::SceneMain; }
    bool InMatch() const;
    /// While this is true, the main scene waits for the server to answer the login.
    void SetWaitLoginMsg(bool state) { waitLoginMsg = state; }

    EScene CurrentScene = EScene::Loading, preScene = EScene::Loading; ///< `preScene` is the one before

protected:
    void OnCreate() override;
    void OnDestroy() override { inst = nullptr; }

private:
    using Action = std::function<void()>;

    void LoadSceneMain();
    engine::Routine OpenMenu(script::Table team);

    void EndProgress();
    float Approach(float shown) const;

    engine::Routine LoadMenuScene(EScene scene, Action action);
    engine::Routine PrepareSceneMain();
    /// Returns true if a story comes next. `answer` is what the scripts have said about that (CanLoadStoryAsset).
    bool NeedsStory(int answer) const;
    void EnterSceneMain();

    engine::Routine LoadMatchScene(EScene scene, LaunchOptions options);
    engine::Routine PrepareMatch(LaunchOptions options);
    /// Tells the scripts that this user, who plays on `side`, has loaded the match up to `stage` percent.
    void ReportStage(int32_t side, int stage);

    engine::Routine PlainReLogin();
    engine::Routine ReLoginWithUpdate();
    void UnloadGame();

    engine::Timer checkVersion;
    bool needHotFix = false; ///< the user has been told of a newer version

    float sceneLoadValue = 0, ExLoadValue = 0;
    float pbValue = 0;                   ///< the smaller of these two; the loading bar follows it
    double battleLoadStageTimeStamp = 0; ///< time of the last ReportStage, in seconds since the program's start
    bool sendMessage = true;             ///< whether ReportStage also informs the rival
    bool inLoading = false;
    bool waitLoginMsg = false;
};

} // namespace drevan
