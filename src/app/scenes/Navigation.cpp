// The part of LevelManager that changes between the login, the menus and matches.

#include "app/boot/LoadResource.h"
#include "app/GameManager.h"
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "app/telemetry/Telemetry.h"
#include "app/update/VersionManager.h"
#include "data/ConfigMgr.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "presentation/PlayerModelManager.h"
#include "services/AtlasManager.h"
#include "services/LTLocalization.h"
#include "services/MatchDataManager.h"
#include "services/ResourceManager.h"
#include "services/SoundManager.h"
#include "services/Util.h"
#include "ui/UIManager.h"

#include <array>

namespace drevan {

namespace {

void CloseLogin() { Util::CallMethod("Game", "EventBrocast", {"Login_Close"}); }

} // namespace

// To the menus

void LevelManager::OnLogin()
{
    Util::CallMethod("MatchModule", "InitMatch", {0});
    // With this tag, OnTeam only stores a team that arrives and doesn't open the menus.
    MatchSetting::Instance().SetMatchTag(MatchTag::Normal);
    MatchDataManager()->InitMatchData();
    // If the main scene is already there, it isn't loaded again; the scripts are told instead, and
    // the login is closed right here.
    if (CurrentScene != EScene::SceneMain) return LoadSceneMain();
    Util::CallMethod("Game", "SceneMainReconnect");
    Util::CallMethod("Game", "EnterSceneMain");
    CloseLogin();
}

void LevelManager::OnReconnect()
{
    MatchSetting& setting = MatchSetting::Instance();
    // If the server isn't needed, everything stays as it is, including the match tag.
    if (!setting.NeedsServer()) return;
    Util::CallMethod("MatchModule", "InitMatch", {0});
    setting.SetMatchTag(MatchTag::Normal);
    if (CurrentScene != EScene::SceneMain) LoadSceneMain();
}

/// Loads the main scene, which opens once the server has answered the login.
void LevelManager::LoadSceneMain()
{
    UnLoadScene(CurrentScene, EScene::SceneMain);
    // Set before LoadScene, so that it already holds when the scene starts to load. OpenMenu
    // leaves it alone, since there the server has already answered.
    waitLoginMsg = true;
    LoadScene(EScene::SceneMain);
}

void LevelManager::ToMenu()
{
    SoundManager()->CloseBacksoundImmediately();
    // Has to be set before the answer arrives, as OnTeam starts OpenMenu for this tag only.
    MatchSetting::Instance().SetMatchTag(MatchTag::QuiteBattle);
    Util::CallMethod("Network", "OnCSGetTeamData"); // OnTeam handles the answer
}

void LevelManager::OnTeam(const script::Table& team, bool isNew)
{
    const MatchTag tag = MatchSetting::Instance().GetMatchTag();
    if (tag == MatchTag::Normal || isNew) {
        MatchDataManager()->ChangeTeamData(team);
    } else if (tag == MatchTag::Result) {
        // The scripts work out the change before they hear that the result is ready. This branch
        // doesn't pass the team to MatchDataManager.
        Util::CallMethod("Game", "CalcTeamExpChange", {team});
        Util::CallMethod("Event", "Brocast", {"MatchResultDataReady"});
    } else if (tag == MatchTag::QuiteBattle) {
        StartRoutine(OpenMenu(team)); // LoadScene stops this if another scene is loaded first
    }
}

// The table is taken by value because the routine resumes in later frames, when the reference
// given to OnTeam may no longer be valid.
engine::Routine LevelManager::OpenMenu(script::Table team)
{
    MatchDataManager()->InitMatchData();
    MatchDataManager()->ChangeTeamData(team);
    co_await engine::NextFrame();
    UnLoadScene(CurrentScene, EScene::SceneMain);
    co_await engine::NextFrame();
    LoadScene(EScene::SceneMain);
}

// To a match and back

void LevelManager::ToMatch(int32_t side, int32_t difficulty, uint32_t seed)
{
    const MainManager& root = *MainManager::Instance();
    if (!root.hasGraphics) return; // ReportMatches plays without a scene
    constexpr std::array kScenes = {EScene::SceneBattle_2v2, EScene::SceneBattle_3v3, EScene::SceneBattle_5v5};
    const int32_t ground = MatchSetting::Instance().GroundType;
    // Ground 2 gives index 0 and so SceneBattle_2v2, ground 4 gives index 2 and so
    // SceneBattle_5v5. The range check keeps other values, such as 0, from reaching the array.
    const EScene scene = ground >= 2 && ground <= 4 ? kScenes[ground - 2] : EScene::SceneBattle_new;
    UnLoadScene(CurrentScene, scene);
    SoundManager()->CloseBacksound(); // the menus' music, or still the login's
    LoadScene(scene, {.mySide = side == 1,
                      .difficulty = difficulty,
                      .seed = seed != 0 ? seed : Util::Random(1, INT32_MAX),
                      .isWatched = root.isWatched});
}

// Without a Launch nothing happens, and no log entry is sent either.
void LevelManager::BeginMatch()
{
    Launch* launch = Launch::Instance();
    if (!launch) return;
    launch->GameStart();
    MainManager::Instance()->telemetry->SendMatchLog("GameStart");
}

// Playing time in the settings isn't enough on its own; a Launch must exist too.
bool LevelManager::InMatch() const { return Launch::Instance() && MatchSetting::Instance().HasPlayingTime; }

// ToMenu only sends a request, so the match's scene stays until OnTeam gets the answer.
void LevelManager::LeaveMatch() { MainManager::Instance()->EndsWithMatch() ? GetEngine().Quit() : ToMenu(); }

// To the login

void LevelManager::ToLogin()
{
    // Ends a pending OpenMenu and this manager's other routines before the match data is unloaded
    // below.
    StopRoutines();
    GameManager()->StopRoutines();
    AtlasManager()->StopRoutines();
    engine::Log::Info("LevelManager::ReLogin");
    Util::CallMethod("Game", "ClosePanel", {"MatchLoading"});
    MatchDataManager()->UnloadData();
    MainManager::Instance()->telemetry->SetUser();
    // An answer to ToMenu that is still on its way then finds this tag, and OnTeam ignores it
    // unless it is marked as new.
    MatchSetting::Instance().SetMatchTag(MatchTag::None);
    Util::CallMethod("Game", "ReloadModule");
    UIManager()->Close(UiPanelKind::Notice); // otherwise it would cover the login
    UnLoadScene(CurrentScene, EScene::Empty);
    LoadScene(EScene::Empty);
}

// The loading panel stays for the half second after the login was closed, and goes just before the
// login is shown afresh.
engine::Routine LevelManager::PlainReLogin()
{
    CloseLogin();
    co_await engine::RealSeconds(0.5);
    Util::CallMethod("Game", "CloseLoading");
    SoundManager()->SwitchBacksound("Audio/UI/main_screen");
    Util::CallMethod("Game", "ShowLoginPanel");
}

/// Installs the newer version behind the boot screen, and restarts everything above the engine with it.
engine::Routine LevelManager::ReLoginWithUpdate()
{
    LoadResource::TryCall(&LoadResource::Show, true);
    CloseLogin();
    co_await engine::RealSeconds(0.5);
    // Keeps the periodic check from firing while the game is being unloaded.
    checkVersion.Stop();
    SoundManager()->SwitchBacksound("Audio/UI/main_screen");
    LoadResource::TryCall(&LoadResource::StartInitRes);
    LoadResource::TryCall(&LoadResource::InitResProgress, 5.0f);
    // The calls into the scripts have to come before UnloadGame, which closes them.
    Util::CallMethod("Game", "CloseLoading");
    UIManager()->Close(UiPanelKind::CmWait);
    Util::CallMethod("Game", "ClearAllPage");
    UnloadGame();
    co_await engine::RealSeconds(1);
    co_await MainManager::Instance()->RestartGame();
}

/// Unloads everything that came from the data folder, including the scripts.
void LevelManager::UnloadGame()
{
    PlayerModelManager()->Clear();
    // Must precede the loop below, because LuaManager() finds the manager through the facade, from
    // which the loop removes it.
    LuaManager()->Close();
    for (const char* manager : {"LuaManager", "NetworkManager", "ThreadManager"})
        facade().RemoveManager(manager);
    // From here on, the owners stay in place and only give up their contents.
    GameManager()->Clear();
    AtlasManager()->Clear();
    MatchDataManager()->ForgetContent();
    LTLocalization::Clear();
    ConfigMgr::Instance().Clear();
    ResManager()->Clear();
    // Comes last, as resources count as unused only after the steps above have let go of them.
    GetEngine().resources.ClearUnused();
}

} // namespace drevan
