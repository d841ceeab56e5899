#include "app/MainManager.h"

#include "app/ConfigManager.h"
#include "app/GameManager.h"
#include "app/LuaManager.h"
#include "app/scenes/LevelManager.h"
#include "app/SystemLanguage.h"
#include "app/ThreadManager.h"
#include "app/update/VersionManager.h"
#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/MatchSetting.h"
#include "data/PitchAreaMgr.h"
#include "driver/NetMessageCommand.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "hud/MatchPanelView.h"
#include "presentation/CameraFollow.h"
#include "presentation/ObjectPoolManager.h"
#include "presentation/PlayerModelManager.h"
#include "script/State.h"
#include "stage/Lettering.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/sound/AudioSource.h"
#include "ui/AtlasManager.h"
#include "ui/LTLocalization.h"
#include "ui/MatchDataManager.h"
#include "ui/PanelManager.h"
#include "ui/panels/CmWaitView.h"
#include "ui/ResourceManager.h"
#include "ui/SceneBattleResManager.h"
#include "ui/SoundManager.h"
#include "ui/UIManager.h"
#include "ui/Util.h"

#include <algorithm>

namespace drevan {

namespace {

void HideMatch()
{
    if (auto* screen = MatchPanelView::Instance()) screen->isHidden = true;
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(true);
}

} // namespace

MainManager& MainManager::CreateScene(engine::Scene& scene)
{
    scene.Create("DontDestoryRoot");
    PanelManager::CreateScreen(scene);
    engine::SceneObject& root = scene.Create("GameManager");
    root.AddComponent<stage::AudioSource>();
    return root.AddComponent<MainManager>();
}

void MainManager::OnCreate()
{
    mInstance = this;
    engine::Settings& settings = GetEngine().settings;
    settings.KeepSecret(AppConst::Settings_UserPassWord);
    requestPermissionsResult = settings.GetInt(AppConst::SettingKey("AgreePermission"));
    if (settings.GetInt(AppConst::SettingKey("BackSound"), 1) == 0) SetAudio(false);
}

void MainManager::OnStart()
{
    const engine::Scene& scene = Object().GetScene();
    DontDestoryRoot = scene.Find("DontDestoryRoot");
    engine::SceneObject* gui = scene.FindByTag("GuiCamera");
    for (engine::SceneObject* object : {&Object(), DontDestoryRoot, gui})
        if (object) object->SurviveLoads();

    AppConst::InitConfig();
    GetEngine().Get<stage::Lettering>().defaultFont = "UiRegular";
    facade().RegisterCommand<NetMessageCommand>("DispatchMessage");
    facade().AddManager<drevan::ConfigManager>("ConfigManager");
    StartRoutine(Start());
}

void MainManager::OnDestroy()
{
    LTLocalization::Clear();
    mInstance = nullptr;
}

engine::Routine MainManager::Start()
{
    try {
        co_await Init();
    } catch (...) {
        engine::Log::Exception("The start");
        LoadEnd = false;
    }
    if (!LoadEnd && LuaManager()) LuaManager()->Close(); // scripts that don't run can't be called
    co_await engine::EndOfFrame();
    if (whenStarted) whenStarted(LoadEnd);
}

engine::Routine MainManager::Init()
{
    co_await engine::NextFrame();
    MakeManagers();
    co_await engine::NextFrame();
    co_await GameManager()->BringUpToDate();
    co_await LoadGame();
    if (LoadEnd) ShowLoginPanel();
}

void MainManager::MakeManagers()
{
    auto& sounds = GetEngine().Get<stage::ScreenSounds>();
    sounds.click = GetEngine().resources.Load<stage::Sound>("Audio/UI/button_select");
    sounds.clickVolume = 0.7f;
    SetUpMgrs();
    LinkMatchSetting();
}

/// A manager may use those before it as soon as it is made.
void MainManager::SetUpMgrs()
{
    facade().AddManager<drevan::PanelManager>("PanelManager");
    facade().AddManager<drevan::VersionManager>("VersionManager");
    facade().AddManager<drevan::LuaManager>("LuaManager");
    facade().AddManager<NetworkManager>("NetworkManager").hooks.netAvailable = [] { return Util::NetAvailable(); };
    facade().AddManager<drevan::MatchDataManager>("MatchDataManager");
    facade().AddManager<drevan::LevelManager>("LevelManager");
    facade().AddManager<drevan::SoundManager>("SoundManager");
    facade().AddManager<ResourceManager>("ResourceManager");
    facade().AddManager<drevan::ThreadManager>("ThreadManager");
    facade().AddManager<ObjectPoolManager>("ObjectPoolManager");
    facade().AddManager<drevan::GameManager>("GameManager");
    facade().AddManager<drevan::UIManager>("UIManager").hooks.hideMatch = HideMatch;
    facade().AddManager<drevan::PlayerModelManager>("PlayerModelManager");
    facade().AddManager<drevan::AtlasManager>("AtalsManager");
    facade().AddManager<drevan::SceneBattleResManager>("SceneBattleResManager");
    AtlasManager()->onProgress = [this](int, float progress) { LevelManager()->ExLoadResourceValue(progress); };
}

/// Reads what all the others need and starts the scripts.
engine::Routine MainManager::LoadGame()
{
    ConfigMgr& config = ConfigMgr::Instance();
    ConfigManager()->LoadAsset();
    co_await engine::Until([&] { return config.Initdone() || config.Failed(); });
    if (!config.Initdone()) co_return;

    InitLocalLanguage();
    const bool hasTexts = LTLocalization::Init();
    PitchAreaMgr::Init(*config.Table());
    PlayerModelManager()->LoadTeamLogoAndShirtAB();
    co_await engine::Until([&] { return PlayerModelManager()->teamLogoAndShirtABLoaded; });
    LoadEnd = hasTexts && LuaManager()->InitStart();
}

/// From here on the scripts lead.
void MainManager::ShowLoginPanel()
{
    MatchSetting::Instance().Init();
    UIManager()->Creat<CmWaitView>(UiPanelKind::CmWait);
    LoadEnd = LuaManager()->GetState()->Call("Game.ShowLoginPanel");
    firstTimeOpen = false;
}

void MainManager::LinkMatchSetting()
{
    MatchSetting::Links& links = MatchSetting::Instance().links;
    links.getText = LTLocalization::GetText;
    links.setMusicVolume = [](float volume) {
        if (mInstance && mInstance->SoundManager()) mInstance->SoundManager()->SetVolume(volume);
    };
    links.recorderDefine = [] { return mInstance ? mInstance->recorderDefine : 0; };
    links.tutorialDebug = [] { return mInstance && mInstance->tutorialDebug; };
    links.practiceDifficulty = [] { return mInstance ? mInstance->practiceDifficulty : 0; };
}

void MainManager::InitLocalLanguage()
{
    AppConst::systemLanguage = ChosenLanguage();
    const auto& rows = ConfigMgr::Instance().Table()->StartLocalization;
    const auto find = [&] {
        return std::ranges::find(rows, AppConst::systemLanguage, &Config::StartLocalizationDefine::LanguageCode);
    };
    if (find() == rows.end()) AppConst::systemLanguage = "zh-CN";
    if (const auto row = find(); row != rows.end()) AppConst::systemLanguageIndex = row->List;
}

void MainManager::LoadSceneBattle(int32_t side, int32_t difficulty, bool otherSideAuto, uint32_t seed)
{
    constexpr std::array kScenes = {EScene::SceneBattle_2v2, EScene::SceneBattle_3v3, EScene::SceneBattle_5v5};
    const int32_t ground = MatchSetting::Instance().GroundType;
    const EScene scene = ground >= 2 && ground <= 4 ? kScenes[ground - 2] : EScene::SceneBattle_new;
    drevan::LevelManager& levels = *LevelManager();
    levels.UnLoadScene(levels.CurrentScene, scene);
    levels.LoadScene(scene, {.mySide = side == 1,
                             .difficulty = difficulty,
                             .otherSideAuto = otherSideAuto,
                             .seed = seed != 0 ? seed : Util::Random(1, INT32_MAX),
                             .isWatched = isWatched});
}

void MainManager::EnterSceneBattle()
{
    if (Launch* launch = Launch::Instance()) launch->GameStart();
}

void MainManager::BackToSceneMain()
{
    MatchSetting::Instance().SetMatchTag(MatchTag::QuiteBattle);
    Util::CallMethod("Network", "OnCSGetTeamData"); // the answer comes to DispatchTeamData
}

void MainManager::LeaveMatch()
{
    if (IsForPeople()) return BackToSceneMain();
    GetEngine().Quit();
}

void MainManager::DispatchTeamData(const script::Table& team, bool isNew)
{
    const MatchTag tag = MatchSetting::Instance().GetMatchTag();
    if (tag == MatchTag::Normal || isNew) {
        MatchDataManager()->ChangeTeamData(team);
    } else if (tag == MatchTag::Result) {
        Util::CallMethod("Game", "CalcTeamExpChange", {team});
        Util::CallMethod("Event", "Brocast", {"MatchResultDataReady"});
    } else if (tag == MatchTag::QuiteBattle) {
        LevelManager()->StartRoutine(LeaveSceneBattle(team)); // another change of the scene ends it
    }
}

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

void MainManager::SetDelayMode(int32_t /*side*/, int32_t level, uint64_t /*actualMs*/, int32_t wait)
{
    if (Launch* launch = Launch::Instance()) launch->SetDelayMode(level, wait);
}

void MainManager::SetAudio(bool enable)
{
    if (auto* audio = Object().GetComponent<stage::AudioSource>()) audio->SetEnabled(enable);
}

void MainManager::OnApplicationPause(bool paused)
{
    engine::Log::Error("{}", paused ? "Application is paused" : "Application is not paused");
}

} // namespace drevan
