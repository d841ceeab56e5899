/*
 * Takes the user into a match and back to the menus by steering LevelManager and the running
 * Launch. LoadSceneBattle loads the scene and EnterSceneBattle starts play in it. The way back has
 * two halves: BackToSceneMain sets the tag QuiteBattle and asks for the team, and only the answer
 * in DispatchTeamData starts LeaveSceneBattle. The tag in MatchSetting is what links the two.
 */
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "app/telemetry/Telemetry.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "services/MatchDataManager.h"
#include "services/SoundManager.h"
#include "services/Util.h"

#include <array>

namespace drevan {

void MainManager::LoadSceneBattle(int32_t side, int32_t difficulty, uint32_t seed)
{
    if (!hasPicture) return; // a report plays without a scene
    constexpr std::array kScenes = {EScene::SceneBattle_2v2, EScene::SceneBattle_3v3, EScene::SceneBattle_5v5};
    const int32_t ground = MatchSetting::Instance().GroundType;
    // Ground 3 gives index 1 and so SceneBattle_3v3; anything outside 2 to 4 gets SceneBattle_new,
    // which keeps the index within the array.
    const EScene scene = ground >= 2 && ground <= 4 ? kScenes[ground - 2] : EScene::SceneBattle_new;
    // The type needs its namespace here because the plain name finds the member function
    // LevelManager.
    drevan::LevelManager& levels = *LevelManager();
    levels.UnLoadScene(levels.CurrentScene, scene);
    levels.LoadScene(scene, {.mySide = side == 1,
                             .difficulty = difficulty,
                             .seed = seed != 0 ? seed : Util::Random(1, INT32_MAX),
                             .isWatched = isWatched});
}

void MainManager::EnterSceneBattle()
{
    Launch* launch = Launch::Instance();
    if (!launch) return;
    launch->GameStart();
    telemetry->SendMatchLog("GameStart");
}

void MainManager::BackToSceneMain()
{
    SoundManager()->CloseBacksoundImmediately();
    MatchSetting::Instance().SetMatchTag(MatchTag::QuiteBattle);
    Util::CallMethod("Network", "OnCSGetTeamData"); // the answer comes to DispatchTeamData
}

void MainManager::LeaveMatch() { EndsWithMatch() ? GetEngine().Quit() : BackToSceneMain(); }

void MainManager::DispatchTeamData(const script::Table& team, bool isNew)
{
    const MatchTag tag = MatchSetting::Instance().GetMatchTag();
    // isNew outranks the tag, so a team that comes with a login is only stored, even if
    // QuiteBattle is still set.
    if (tag == MatchTag::Normal || isNew) {
        MatchDataManager()->ChangeTeamData(team);
    } else if (tag == MatchTag::Result) {
        Util::CallMethod("Game", "CalcTeamExpChange", {team});
        Util::CallMethod("Event", "Brocast", {"MatchResultDataReady"});
    } else if (tag == MatchTag::QuiteBattle) {
        LevelManager()->StartRoutine(LeaveSceneBattle(team)); // another change of the scene ends it
    }
}

// Takes the table by value, as the routine goes on after the call that passed the reference has
// returned.
engine::Routine MainManager::LeaveSceneBattle(script::Table team)
{
    MatchDataManager()->InitMatchData();
    MatchDataManager()->ChangeTeamData(team);
    co_await engine::NextFrame();
    drevan::LevelManager& levels = *LevelManager();
    levels.UnLoadScene(levels.CurrentScene, EScene::SceneMain);
    co_await engine::NextFrame();
    levels.LoadScene(EScene::SceneMain);
}

void MainManager::SetWaitLoginMsg(bool state) { LevelManager()->SetWaitLoginMsg(state); }

bool MainManager::IsMatchStart() const { return Launch::Instance() && MatchSetting::Instance().HasPlayingTime; }

void MainManager::SetAutoMode(int32_t side, bool mayIdle)
{
    if (Launch* launch = Launch::Instance()) launch->SetRemoteAutoMode(side, mayIdle);
}

void MainManager::SetDelayMode(int32_t level, int32_t wait)
{
    if (Launch* launch = Launch::Instance()) launch->SetDelayMode(level, wait);
}

} // namespace drevan
