/*
 * Builds a match over several frames and undoes its engine-wide settings at the end. Load checks
 * the data, prepares the shirts, creates the Launch and then has AddScreen put the panel over the
 * picture. OnFrame waits for the launch to finish and reports that once.
 */
#include "app/BattleScene.h"

#include "app/MainManager.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "hud/MatchPanelView.h"
#include "match/MatchContent.h"
#include "presentation/CombineShirtAndLogo.h"
#include "presentation/MatchView.h"
#include "ui/AtlasManager.h"
#include "ui/MatchDataManager.h"
#include "ui/Util.h"

#include <utility>

namespace drevan {

namespace {

// Goes into both AddPackage and RemoveAltalsPackage, so that the removal names the same owner as
// the addition.
constexpr const char* kPanel = "Match";
constexpr float kShadowDistance = 150, kUsualShadowDistance = 20; // in m: the whole pitch, and a few people in a menu
/// The UI packages of the match screen, and where they lie.
constexpr std::pair<const char*, const char*> kUiPackages[] = {{"Common", "canvas_common"}, {"Match", "canvas_match"}};

} // namespace

engine::Routine BattleScene::Load()
{
    MatchSetting& setting = MatchSetting::Instance();
    setting.SetMatchTag(MatchTag::Gameing);
    Util::CallMethod("Game", "InitMatchTeamData");
    co_await engine::NextFrame(); // so that the window shows something before the long part
    auto& manager = *MatchDataManager();
    const MatchContent* content = manager.Content();
    // Leaving here keeps launch null, so OnFrame does nothing while the program quits.
    if (!content || !manager.MatchData()) {
        engine::Log::Error("There is nothing to play a match with");
        GetEngine().Quit();
        co_return;
    }
    // An ID of 0 means no particular shirt, and the team's data stay as they are.
    for (const int32_t side : {0, 1})
        if (const int32_t shirt = setting.GetTeamShirtID(side)) manager.GetTeamData(side)->SetTeamShirtData(shirt);

    co_await CombineShirtAndLogo::Prepare(Object().GetScene(), options.mySide);

    // Set after several waits, so OnFrame has to cope with null until then.
    launch = &Object().AddComponent<Launch>();
    launch->InitGame({*manager.MatchData(), content->animations, content->rig}, options);
    AddScreen(MatchView::Create(Object().GetScene(), *launch));
    CombineShirtAndLogo::Drop(Object().GetScene());
    GetEngine().quality.shadowDistance = kShadowDistance;
    co_await engine::NextFrame();
    Util::CallMethod("Game", "EnterSceneBattle");
}

void BattleScene::AddScreen(MatchView& picture)
{
    for (const auto& [package, assets] : kUiPackages)
        AtlasManager()->AddPackage(package, assets, kPanel);
    // Without a panel the match still runs, but nothing offers to leave it or to start a new one.
    MatchPanelView* panel = MatchPanelView::Create(Object().GetScene(), *launch, &picture);
    if (!panel) return;
    panel->getPing = [] { return MainManager::Instance()->PingTime; };
    panel->getFigures = [this] { return MatchDataManager()->GetMatchEndTeamStatistical(); };
    panel->onLeave = [this] { GetEngine().Quit(); };
    // Takes side, difficulty and otherSideAuto from the current match, but not its seed.
    panel->onNewMatch = [this] {
        constexpr uint32_t kAnySeed = 0;
        MainManager::Instance()->LoadSceneBattle(options.mySide, options.difficulty, options.otherSideAuto, kAnySeed);
    };
}

void BattleScene::OnFrame()
{
    // The exchange comes last, so hasEnded turns true in the first frame in which the match is
    // over. Every later frame returns here.
    if (!launch || !launch->IsOver() || std::exchange(hasEnded, true)) return;
    if (const auto& tell = MainManager::Instance()->whenMatchIsOver) tell();
}

void BattleScene::OnDestroy()
{
    // The quality settings belong to the engine and outlast this scene, so the long distance would
    // otherwise stay on in the menus.
    GetEngine().quality.shadowDistance = kUsualShadowDistance;
    if (auto* atlases = AtlasManager())
        for (const auto& [package, assets] : kUiPackages)
            atlases->RemoveAltalsPackage(package, assets, kPanel);
}

} // namespace drevan
