/*
 * Changes between the menu scenes and the matches, and drives the loading progress meanwhile.
 * LoadScene stops the routines of the previous change, resets the progress and starts one routine
 * that loads the scene and watches the progress; a second one prepares the resources of the main
 * scene or a match once the scene is there. The two meet in pbValue, the lower of the scene's and
 * the resources' progress. UnLoadScene frees what the old scene used, and a timer looks for new
 * versions outside matches.
 */
#include "app/scenes/LevelManager.h"

#include "app/boot/BootCanvas.h"
#include "app/GameManager.h"
#include "app/MainManager.h"
#include "app/scenes/BattleScene.h"
#include "app/update/VersionManager.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "hud/MatchPanelView.h"
#include "presentation/PlayerModelManager.h"
#include "script/ScriptHost.h"
#include "script/State.h"
#include "services/AtlasManager.h"
#include "services/ResourceManager.h"
#include "services/SceneBattleResManager.h"
#include "services/Util.h"
#include "stage/screen/Slider.h"
#include "ui/UIManager.h"

#include <algorithm>
#include <cmath>

namespace drevan {

// The class name is qualified because inside Base the plain name means this function.
LevelManager* Base::LevelManager() const { return facade().GetManager<drevan::LevelManager>("LevelManager"); }

namespace {

using SceneAtlas = AtlasManager::SceneAtlas;

constexpr float kNearlyFull = 99;
constexpr int kSceneProgress = 2; ///< makes AtlasManager report its progress to this class, not to the boot screen
constexpr int kMatchStages[] = {30, 60, 80, 99}; ///< percentages that are reported while a match is loaded

constexpr std::pair<EScene, const char*> kSceneNames[] = {
    {EScene::Empty, "Empty"},
    {EScene::Loading, "Loading"},
    {EScene::SceneMain, "SceneMain"},
    {EScene::SceneBattle_new, "SceneBattle_new"},
    {EScene::SceneBattle_2v2, "SceneBattle_2v2"},
    {EScene::SceneBattle_3v3, "SceneBattle_3v3"},
    {EScene::SceneBattle_5v5, "SceneBattle_5v5"},
    {EScene::SceneBattle_FirstMatch, "SceneBattle_FirstMatch"},
};

/// Eleven-a-side matches have a scene for each weather: SceneBattle_new and these two.
constexpr const char *kNightScene = "SceneBattle_Night", *kCloudyScene = "SceneBattle_CloudyDay";

// The weather matters only for SceneBattle_new. Other scenes must have an entry in kSceneNames,
// since the result of the search isn't checked; LoadScene turns away SceneBattle_tutorial, which
// has none.
std::string NameOf(EScene scene)
{
    const MatchWeather weather = MatchSetting::Instance().MatchWeather;
    if (scene == EScene::SceneBattle_new && weather == MatchWeather::Night) return kNightScene;
    if (scene == EScene::SceneBattle_new && weather == MatchWeather::Cloudy) return kCloudyScene;
    return std::ranges::find(kSceneNames, scene, &std::pair<EScene, const char*>::first)->second;
}

// Relies on the order of EScene: a scene that is declared from SceneBattle_new on counts as a
// match.
bool IsMatch(EScene scene) { return scene >= EScene::SceneBattle_new && scene != EScene::SceneBattle_tutorial; }

/// Returns the loading bar of the scripts, or null if it isn't open.
stage::Slider* LoadProgressBar()
{
    auto* host = script::ScriptHost::Current();
    script::State* scripts = host ? host->GetState() : nullptr;
    return scripts ? scripts->Call<stage::Slider*>("Game.GetLoadProgressBar").value_or(nullptr) : nullptr;
}

/// Asks the scripts whether a story comes next. Returns 0 if there is none, or a negative number if they don't know
/// yet.
int CanLoadStoryAsset()
{
    const std::vector<script::Value> answer = Util::CallMethod("Game", "CanLoadStoryAsset");
    return answer.empty() ? 0 : answer[0].As<int>();
}

} // namespace

void LevelManager::OnCreate()
{
    inst = this;
    engine::Scene& scene = GetEngine().scene;
    for (const char* name : {"Empty", "Loading"})
        scene.Define(name, [](engine::Scene& start) {
            if (MainManager::Instance()->StartsInMenu()) BootCanvas::Create(start);
        });
    scene.Define("SceneMain", [](engine::Scene&) {});
    // PrepareMatch finds the object by the name "Battle" and expects a BattleScene on it.
    const auto addMatch = [](engine::Scene& battle) { battle.Create("Battle").AddComponent<BattleScene>(); };
    for (const auto& [kind, name] : kSceneNames)
        if (IsMatch(kind)) scene.Define(name, addMatch);
    for (const char* name : {kNightScene, kCloudyScene})
        scene.Define(name, addMatch);
}

// Progress

void LevelManager::SceneLoadValue(float value)
{
    // Each value can only rise until EndProgress, so a late, lower report doesn't move the bar
    // back. The lower of the two is shown: with the scene at 100 and the resources at 46, pbValue
    // is 46.
    sceneLoadValue = std::max(sceneLoadValue, value);
    pbValue = std::min(ExLoadValue, sceneLoadValue);
}

void LevelManager::ExLoadResourceValue(float value)
{
    ExLoadValue = std::max(ExLoadValue, value);
    pbValue = std::min(ExLoadValue, sceneLoadValue);
}

void LevelManager::EndProgress()
{
    // The values have to be cleared here, as the maximum in the setters would otherwise keep the
    // last load's 100.
    pbValue = ExLoadValue = sceneLoadValue = 0;
    inLoading = false;
}

/// Returns the progress to show in this frame, given the one shown before. It follows the real progress smoothly, or at
/// once if the program was started straight into a match or screen.
float LevelManager::Approach(float shown) const
{
    if (!MainManager::Instance()->StartsInMenu()) return pbValue;
    // At 60 frames a second, each frame closes 2/60, or about 3 percent, of the gap. The limit of
    // 1 keeps a frame longer than half a second from overshooting.
    return std::lerp(shown, pbValue, std::min(2 * GetEngine().clock.FrameTime(), 1.0f));
}

// Scenes

void LevelManager::LoadScene(EScene scene, const LaunchOptions& match)
{
    if (scene == EScene::SceneBattle_tutorial) return;
    // Comes before the reset, so that a routine of the previous change can't report into the new
    // progress.
    StopRoutines();
    EndProgress();
    // NeedsStory looks at preScene to see where the user came from.
    preScene = std::exchange(CurrentScene, scene);
    inLoading = true;
    MatchSetting& setting = MatchSetting::Instance();
    setting.SetMatchEndType(MatchEndType::None);
    if (IsMatch(scene)) {
        setting.SetMatchTag(MatchTag::Gameing);
        Util::CallMethod("Game", "InitMatchTeamData");
        StartRoutine(LoadMatchScene(scene, match));
        return;
    }
    if (scene == EScene::SceneMain) setting.SetMatchTag(MatchTag::Normal);
    Util::CallMethod("Game", "ShowLoadingPanel");
    switch (scene) {
    case EScene::Empty:
        return void(StartRoutine(LoadMenuScene(scene, [this] {
            // Cleared so that CheckVersion, which does nothing while it is set, works again after
            // the new login.
            needHotFix = false;
            const bool isNewer = VersionManager()->DiffVersionType() == VersionDiffType::HotVersion;
            StartRoutine(isNewer ? ReLoginWithUpdate() : PlainReLogin());
        })));
    case EScene::Loading:
        return void(StartRoutine(LoadMenuScene(scene, [] { Util::CallMethod("Game", "CloseLoading"); })));
    default: return void(StartRoutine(LoadMenuScene(scene, [this] { EnterSceneMain(); })));
    }
}

/// Loads a scene without a match. Runs the action once the loading bar is nearly full and, for the main scene, the
/// server has answered the login.
engine::Routine LevelManager::LoadMenuScene(EScene scene, Action action)
{
    engine::Scene& scenes = GetEngine().scene;
    scenes.Load(NameOf(scene));
    // Starts as true for other scenes, so that EnterSceneMainPre is sent only for the main scene,
    // and once.
    bool hasNotifiedScripts = scene != EScene::SceneMain;
    if (scene == EScene::SceneMain) {
        StartRoutine(PrepareSceneMain());
    } else {
        // These scenes need neither a login answer nor more resources, so only the scene itself
        // holds back the progress.
        waitLoginMsg = false;
        ExLoadResourceValue(100);
    }

    engine::Handle<stage::Slider> bar;
    // The bar belongs to the scripts and may open some frames later.
    while (!(bar = LoadProgressBar()))
        co_await engine::EndOfFrame();
    const auto barValue = [&] { return bar ? bar->value : 100; }; // a bar that was closed counts as full
    // The shown value nears 100 ever more slowly, so the loop is content with more than 99. From 0
    // to there takes about 136 frames at 60 a second, a little over two seconds. The scripts' bar
    // is awaited too, as it may lag behind the values sent to it.
    for (float shown = 0; scenes.IsLoading() || shown <= kNearlyFull || barValue() <= kNearlyFull;) {
        SceneLoadValue(scenes.IsLoading() ? 0 : 100);
        shown = Approach(shown);
        Util::CallMethod("Game", "EventBrocast", {"ChangeLoadingValue", shown});
        if (pbValue >= 98 && !std::exchange(hasNotifiedScripts, true)) Util::CallMethod("Game", "EnterSceneMainPre");
        // Emptying the action before the call keeps it from running again after the loop.
        if (action && barValue() > 98 && !waitLoginMsg) std::exchange(action, nullptr)();
        co_await engine::NextFrame();
    }
    // The bar is full but the login is still unanswered: asks again at once and then every five
    // seconds.
    while (waitLoginMsg) {
        Util::CallMethod("Network", "OnReRequestLoginMsg");
        co_await engine::RealSeconds(5);
    }
    // Must come before the action: if that loads another scene, a later reset would wipe out the
    // new scene's progress.
    EndProgress();
    if (action) action(); // may load the next scene
}

engine::Routine LevelManager::PrepareSceneMain()
{
    co_await engine::Until([this] { return !GetEngine().scene.IsLoading(); });
    // A negative start makes the loop ask at least once, and it goes on asking while the scripts
    // don't know.
    int story = -1;
    while (story < 0) {
        co_await engine::RealSeconds(0.1);
        story = CanLoadStoryAsset();
    }
    const SceneAtlas atlases = NeedsStory(story) ? SceneAtlas::EnterMainGloryLoad : SceneAtlas::EnterMainHallLoad;
    // The resources' progress is split up: the atlases have the range from 20 to 50, and a story
    // that from 55 to 100. Without a story it goes straight to 100 below.
    AtlasManager()->LoadSceneAtlas(atlases, 20, 50, kSceneProgress);
    co_await engine::Until([this] { return AtlasManager()->AtalsLoaded(); });
    const auto report = [this](float progress) { ExLoadResourceValue(progress); };
    if (NeedsStory(story)) co_await GameManager()->story.Load(*ResManager(), 55, 100, report);
    ExLoadResourceValue(100);
}

bool LevelManager::NeedsStory(int answer) const
{
    // The skip applies only on the way from the Loading scene. Coming from a match, for instance,
    // the story is shown even if dialogSkip is set.
    return answer != 0 && !(preScene == EScene::Loading && MainManager::Instance()->dialogSkip);
}

void LevelManager::EnterSceneMain()
{
    Util::CallMethod("Game", "EventBrocast", {"Login_Close"});
    Util::CallMethod("Game", NeedsStory(CanLoadStoryAsset()) ? "OpenStoryPanel" : "EnterSceneMain");
    if (CurrentScene != EScene::SceneMain) return; // the scripts have already changed to another scene
    Util::CallMethod("MatchModule", "InitMatch", {0});
    GetEngine().resources.ClearUnused();
}

// Matches

engine::Routine LevelManager::LoadMatchScene(EScene scene, LaunchOptions options)
{
    const MatchSetting& setting = MatchSetting::Instance();
    ExLoadResourceValue(30);
    sendMessage = setting.IsOnlineSync;
    // The first stage's duration is counted from here.
    battleLoadStageTimeStamp = GetEngine().clock.RealTime();
    engine::Scene& scenes = GetEngine().scene;
    scenes.Load(NameOf(scene));
    // Runs beside the loop below, which sees its progress through pbValue.
    StartRoutine(PrepareMatch(options));

    const int* stage = std::begin(kMatchStages);
    for (float shown = 0; scenes.IsLoading() || shown <= kNearlyFull;) {
        SceneLoadValue(scenes.IsLoading() ? 0 : 100);
        // Below 100, at most one stage is reported per frame: if pbValue jumps from 0 to 65, 30 is
        // sent now and 60 in the next frame. From 100 on, stages not yet sent are dropped and only
        // the shown value catches up; the final 100 is sent after the loop.
        if (pbValue >= 100)
            shown = Approach(shown);
        else if (stage != std::end(kMatchStages) && pbValue >= float(*stage))
            ReportStage(options.mySide, *stage++);
        co_await engine::NextFrame();
    }
    EndProgress();
    ReportStage(options.mySide, 100);
}

engine::Routine LevelManager::PrepareMatch(LaunchOptions options)
{
    co_await engine::Until([this] { return !GetEngine().scene.IsLoading(); });
    // The atlases end at 46, the match's resources cover 47 to 65, and InitGame goes on from there
    // to 100.
    AtlasManager()->LoadSceneAtlas(SceneAtlas::EnterBattleLoad, 30, 46, kSceneProgress);
    co_await engine::Until([this] { return AtlasManager()->AtalsLoaded(); });
    const auto report = [this](float progress) { ExLoadResourceValue(progress); };
    co_await SceneBattleResManager()->LoadRes(47, 65, report);
    co_await GetEngine().scene.Find("Battle")->GetComponent<BattleScene>()->InitGame(options, report);
    if (!Launch::Instance()) co_return; // the match couldn't be created
    Util::CallMethod("Game", "EnterSceneBattle");
    GetEngine().resources.ClearUnused();
}

void LevelManager::ReportStage(int32_t side, int stage)
{
    const double now = GetEngine().clock.RealTime();
    // The exchange also starts the next stage's time, so each report covers only the time since
    // the one before. Reports at 10 s and 12.5 s give 2500 ms for the second.
    const double ms = (now - std::exchange(battleLoadStageTimeStamp, now)) * 1000;
    // Scripts expect five arguments, the fourth of which is always false.
    Util::CallMethod("Network", "CSMatchLoading", {side, stage, int64_t(ms), false, sendMessage});
}

void LevelManager::UnLoadScene(EScene scene, EScene next)
{
    if (scene == EScene::SceneMain) {
        UIManager()->ClosePanels(PanelType::SceneMian);
        Util::CallMethod("Game", "LeaveSceneMain");
        // The atlases to drop depend on where the user is going: a match gets a different set from
        // another menu scene.
        AtlasManager()->UnLoadAtlas(IsMatch(next) ? SceneAtlas::EnterBattleDel : SceneAtlas::Stay);
        PlayerModelManager()->ClearPool();
        GameManager()->UnloadStoryAsset();
        ResManager()->UnloadStoryBundles(true);
    } else if (IsMatch(scene)) {
        // Stops the match, which is destroyed with its scene. Its screen has to go before the templates that it uses.
        if (Launch* match = Launch::Instance()) match->SetEnabled(false);
        if (MatchPanelView* screen = MatchPanelView::Instance()) screen->Object().Destroy();
        SceneBattleResManager()->Clear();
        UIManager()->ClosePanels(PanelType::SceneBattle);
        Util::CallMethod("Game", "LeaveSceneBattle");
        AtlasManager()->UnLoadAtlas(SceneAtlas::EnterMainDel);
        // CheckVersion skips its turn during a match, so the comparison is made up for here.
        if (MainManager::Instance()->StartsInMenu())
            VersionManager()->CompareVersion([this] { CheckVersionCallBack(); });
    }
    Util::ClearMemory(); // first, because scripts may be the last to hold an asset
    GetEngine().resources.ClearUnused();
}

// Versions

void LevelManager::SetCheckVersion()
{
    // Every 900 seconds, which is a quarter of an hour.
    checkVersion = GetEngine().timers.Every(900, [this] { CheckVersion(); });
}

void LevelManager::CheckVersion()
{
    // Once an update has been found, the timer doesn't bring up the window again. LoadScene clears
    // the flag when the Empty scene's action runs.
    if (needHotFix || MatchSetting::Instance().IsGameing()) return;
    VersionManager()->CompareVersion([this] { CheckVersionCallBack(); });
}

void LevelManager::CheckVersionCallBack()
{
    // The answer comes through a callback, and a match may have begun since the comparison was
    // started.
    if (MatchSetting::Instance().IsGameing()) return; // checked again when the user leaves the match
    needHotFix = VersionManager()->DiffVersionType() == VersionDiffType::HotVersion;
    if (needHotFix) Util::CallMethod("Game", "ShowVersionUpdateWindow");
}

} // namespace drevan
