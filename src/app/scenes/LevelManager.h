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
    Empty, ///< where the user logs in again
    Loading,
    SceneMain,
    SceneBattle_new,
    SceneBattle_2v2,
    SceneBattle_3v3,
    SceneBattle_5v5,
    SceneBattle_tutorial, ///< never loaded
    SceneBattle_FirstMatch,
};

/// Leads from scene to scene. It loads what belongs to a scene around it, moves the loading bar of the scripts, tells
/// the server how far a match is, and lets go of what the old scene held.
class LevelManager : public Manager {
public:
    static inline LevelManager* inst = nullptr;

    // The ways between the login, the menus and matches. Scripts take them by names of MainManager.
    /// Asks the server for the user's team; the menus come with it.
    void ToMenu();
    /// Replaces what is there with the scene of a match, which begins with BeginMatch. The difficulty is in percent; a
    /// seed of 0 stands for any.
    void ToMatch(int32_t side, int32_t difficulty, uint32_t seed);
    /// Begins again at the login, from wherever the user is. A newer version of the game's data is taken over then.
    void ToLogin();
    void BeginMatch();
    /// The user has had enough of a match: back to where he came from.
    void LeaveMatch();
    /// The game server has let the user in: on to the menus.
    void OnLogin();
    /// The same after a lost connection.
    void OnReconnect();
    /// The server sends the user's team, as a table that TeamData takes. `isNew` when he has just logged in.
    void OnTeam(const script::Table& team, bool isNew);

    /// Begins at once and ends any other load. The options are those of a match.
    void LoadScene(EScene scene, const LaunchOptions& match = {});
    /// Lets go of what the scene held. LoadScene comes next.
    void UnLoadScene(EScene scene, EScene next);

    // Newer versions, while the game runs
    /// Asks for one every 15 minutes from now on.
    void SetCheckVersion();
    /// Asks now, unless a match is played or the user has been told already.
    void CheckVersion();
    /// How the server's version differs is known: tells the user of a newer one.
    void CheckVersionCallBack();

    // How far the scene is, and all that is loaded around it, in percent. Both only rise.
    void SceneLoadValue(float value);
    void ExLoadResourceValue(float value);

    bool InSceneMain() const { return !inLoading && CurrentScene == EScene::SceneMain; }
    bool InMatch() const;
    /// The main scene isn't ready before the server has answered the login.
    void SetWaitLoginMsg(bool state) { waitLoginMsg = state; }

    EScene CurrentScene = EScene::Loading, preScene = EScene::Loading;

protected:
    void OnCreate() override;
    void OnDestroy() override { inst = nullptr; }

private:
    using Action = std::function<void()>;

    void AwaitMenu();
    engine::Routine OpenMenu(script::Table team);

    void EndProgress();
    float Approach(float shown) const;

    engine::Routine LoadMenuScene(EScene scene, Action action);
    engine::Routine PrepareSceneMain();
    bool NeedsStory(int answer) const;
    void EnterSceneMain();

    engine::Routine LoadMatchScene(EScene scene, LaunchOptions options);
    engine::Routine PrepareMatch(LaunchOptions options);
    void ReportStage(int32_t side, int stage);

    engine::Routine PlainReLogin();
    engine::Routine ReLoginWithUpdate();
    void ForgetGame();

    engine::Timer checkVersion;
    bool needHotFix = false; ///< the user has been told that there is something newer

    float sceneLoadValue = 0, ExLoadValue = 0, pbValue = 0;
    double battleLoadStageTimeStamp = 0; ///< seconds since the start of the program
    bool sendMessage = true;             ///< a rival waits for this user's loading bar
    bool inLoading = false;
    bool waitLoginMsg = false;
};

} // namespace drevan
