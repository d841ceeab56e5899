/*
 * Builds a match in steps spread over frames, then watches for its end. InitGame settles the teams
 * and their shirts first, because the Launch, the view and the screen are created from them in
 * that order. OnFrame does nothing until launch is set and tells MainManager once when the match
 * is over. OnDestroy takes back the shadow distance and the UI packages.
 */
#include "app/scenes/BattleScene.h"

#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "data/MatchSetting.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "hud/MatchPanelView.h"
#include "match/MatchContent.h"
#include "presentation/CombineShirtAndLogo.h"
#include "presentation/MatchView.h"
#include "services/AtlasManager.h"
#include "services/MatchDataManager.h"
#include "services/SceneBattleResManager.h"
#include "services/Util.h"
#include "tutorial/MatchRecorder.h"

#include <utility>

namespace drevan {

namespace {

constexpr const char* kPanel = "Match";
constexpr float kShadowDistance = 150, kUsualShadowDistance = 20; // in m: for a whole pitch, and for a menu's figures
/// The UI packages of the match screen, with the asset packages that hold them.
constexpr std::pair<const char*, const char*> kUiPackages[] = {
    {"Common", "canvas_common"}, {"Match", "canvas_match"}, {"CrestAtlasAl", "canvas_crestatlasal"}};

} // namespace

engine::Routine BattleScene::InitGame(LaunchOptions options, std::function<void(float)> report)
{
    auto& manager = *MatchDataManager();
    if (!manager.CanPlay()) {
        const MainManager& root = *MainManager::Instance();
        // A program that ends with the match has to hear that it won't start; LeaveMatch is called
        // in either case.
        if (root.EndsWithMatch() && root.onStarted) root.onStarted(false);
        LevelManager()->LeaveMatch();
        co_return;
    }
    const MatchContent* content = manager.Content();
    data = manager.MatchData();
    MatchSetting& setting = MatchSetting::Instance();
    setting.UpdateMatchTypes();
    for (const int32_t side : {0, 1})
        if (const int32_t shirt = setting.GetTeamShirtID(side)) data->GetTeamData(side)->SetTeamShirtData(shirt);
    // Must come after data is set and before the Launch is created, as it may exchange the user's
    // team.
    const std::shared_ptr<const TutorialProcess> tutorial = ReadTutorial(options.mySide);
    if (tutorial) options.skipsKickOff = tutorial->skipsKickOff || setting.IsTraining;
    co_await CombineShirtAndLogo::Prepare(Object().GetScene(), options.mySide);
    // Each report is followed by a wait for the next frame, so the loading display can move
    // between the long steps.
    report(70);
    co_await engine::NextFrame();
    launch = &Object().AddComponent<Launch>();
    launch->InitGame(*data, *content, options);
    report(80);
    co_await engine::NextFrame();
    MatchView& view = MatchView::Create(Object().GetScene(), *launch);
    CombineShirtAndLogo::Drop(Object().GetScene());
    GetEngine().quality.shadowDistance = kShadowDistance;
    report(95);
    co_await engine::NextFrame();
    AddScreen(view);
    Object().AddComponent<MatchRecorder>(*launch, tutorial);
    report(100);
}

std::shared_ptr<const TutorialProcess> BattleScene::ReadTutorial(int32_t mySide)
{
    const MatchSetting& setting = MatchSetting::Instance();
    if (!setting.RecorderEnable || setting.IsOnlineSync) return nullptr; // no tutorials against a rival
    // Holding the shared pointer keeps the user's team data alive across ChangeTeamID. The name,
    // shirt and icon are copied from it below, so the user still sees their own club while the
    // tutorial's team plays.
    const std::shared_ptr<TeamData> own = data->GetTeamData(mySide);
    const std::string name =
        setting.IsQualify ? TutorialProcess::Branch(setting.RecorderProcess, *own) : setting.RecorderProcess;
    std::shared_ptr<const TutorialProcess> tutorial = TutorialProcess::Read(name, [this](std::string_view file) {
        return SceneBattleResManager()->GetRecordText(file, SceneBattleResManager::SceneFirstMatchPath);
    });
    // Team 0 means that the tutorial is played with the user's own team.
    if (!tutorial || tutorial->team == 0) return tutorial;
    MatchDataManager()->ChangeTeamID(tutorial->team, mySide);
    TeamData& team = *data->GetTeamData(mySide);
    team.SetTeamName(own->Name);
    team.SetTeamShirtData(own->ShirtID);
    team.SetTeamIconId(std::to_string(own->Icon));
    return tutorial;
}

void BattleScene::AddScreen(MatchView& view)
{
    for (const auto& [package, assets] : kUiPackages)
        AtlasManager()->AddPackage(package, assets, kPanel);
    MatchPanelView* panel = MatchPanelView::Create(Object().GetScene(), *launch, &view);
    if (!panel) return;
    panel->getPing = [this] {
        // A ping of 0 counts as no measurement, and the ping to the game server is shown instead.
        const int32_t toRelay = NetManager()->MatchPing();
        return toRelay != 0 ? toRelay : MainManager::Instance()->serverTime->PingTime;
    };
    panel->onLeave = [this] { LevelManager()->LeaveMatch(); };
}

void BattleScene::OnFrame()
{
    // The exchange comes last, so hasEnded is set only in the first frame in which the match is
    // over. Later frames stop here and the notification isn't repeated.
    if (!launch || !launch->IsOver() || std::exchange(hasEnded, true)) return;
    if (const auto& notify = MainManager::Instance()->onMatchOver) notify();
}

void BattleScene::OnDestroy()
{
    GetEngine().quality.shadowDistance = kUsualShadowDistance;
    // The manager may already be gone when the scene is destroyed. The arguments must match those
    // given to AddPackage.
    if (auto* atlases = AtlasManager())
        for (const auto& [package, assets] : kUiPackages)
            atlases->RemoveAltalsPackage(package, assets, kPanel);
}

} // namespace drevan
