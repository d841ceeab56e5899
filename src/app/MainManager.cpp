/*
 * Starts the program and connects its managers. OnCreate sets up what needs no manager, then
 * OnStart launches Init, which creates the managers, asks for consent, starts the channel and ends
 * in StartGame. That brings the data up to date, reads the configuration, loads texts, scripts and
 * pictures and has the scripts open the first screen. LoadEnd carries the outcome: RunStart takes
 * false as a failure, closes the scripts and, if it can ask the user, goes back to the packaged
 * files. The hooks let the network, the panels and the match settings reach the managers through
 * plain functions.
 */
#include "app/MainManager.h"

#include "app/account/ChannelSdkListener.h"
#include "app/account/GameSDKManager.h"
#include "app/account/ThisMachine.h"
#include "app/boot/LoadResource.h"
#include "app/boot/LoadTipsView.h"
#include "app/boot/ScreenAdaptation.h"
#include "app/ConfigManager.h"
#include "app/GameManager.h"
#include "app/scenes/LevelManager.h"
#include "app/scripts/LuaManager.h"
#include "app/SystemLanguage.h"
#include "app/telemetry/HandleLog.h"
#include "app/telemetry/Telemetry.h"
#include "app/update/PackagedFiles.h"
#include "app/update/VersionManager.h"
#include "app/worker/ThreadManager.h"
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
#include "services/AtlasManager.h"
#include "services/LoadingTexts.h"
#include "services/LTLocalization.h"
#include "services/MatchDataManager.h"
#include "services/ResourceManager.h"
#include "services/SceneBattleResManager.h"
#include "services/SoundManager.h"
#include "services/Util.h"
#include "stage/Lettering.h"
#include "stage/screen/ScreenSounds.h"
#include "stage/sound/AudioSource.h"
#include "tutorial/GuideManager.h"
#include "tutorial/TutorialNames.h"
#include "ui/PanelManager.h"
#include "ui/panels/CmWaitView.h"
#include "ui/UIManager.h"

#include <algorithm>

namespace drevan {

namespace {

// Used as a hook of the UIManager. Either object may be missing, as panels also open outside a
// match.
void ShowMatch(bool on)
{
    if (auto* screen = MatchPanelView::Instance()) screen->isCovered = !on;
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(!on);
}

} // namespace

// The names matter, since OnStart finds DontDestoryRoot by its name. The audio source is added
// before MainManager because OnCreate may already switch it off, and SetAudio does nothing without
// one.
MainManager& MainManager::CreateScene(engine::Scene& scene)
{
    scene.Create("DontDestoryRoot");
    PanelManager::CreateScreen(scene);
    scene.Create("ScreenAdaptation").AddComponent<ScreenAdaptation>();
    engine::SceneObject& root = scene.Create("GameManager");
    root.AddComponent<stage::AudioSource>();
    return root.AddComponent<MainManager>();
}

MainManager::MainManager() = default;
MainManager::~MainManager()
{
    // If another MainManager has taken over the pointer, it stays as it is.
    if (mInstance == this) mInstance = nullptr; // not in OnDestroy, as the scripts' last calls still need it
}

void MainManager::OnCreate()
{
    // Set first, so that the components added below can already reach the manager.
    mInstance = this;
    AddTutorialNames(GetEngine());
    serverTime.emplace(GetEngine());
    // DesktopActivity gets a reference to the channel before ownership moves to the member. Moving
    // the pointer leaves the object where it is, so the reference stays valid.
    auto localChannel = std::make_unique<LocalChannel>(GetEngine());
    phone = std::make_unique<DesktopActivity>(GetEngine(), *localChannel);
    channel = std::move(localChannel);
    engine::SceneObject& listener = Object().GetScene().Create("ChannelSdkListener");
    listener.SurviveLoads();
    listener.AddComponent<ChannelSdkListener>();
    telemetry = &Object().AddComponent<Telemetry>();
    Object().AddComponent<HandleLog>();

    engine::Settings& settings = GetEngine().settings;
    settings.KeepSecret(AppConst::Settings_UserPassWord);
    requestPermissionsResult = settings.GetInt(AppConst::SettingKey("AgreePermission"));
    // A missing setting counts as 1, so the music is off only if a 0 has been stored.
    if (settings.GetInt(AppConst::SettingKey("BackSound"), 1) == 0) SetAudio(false);
}

void MainManager::OnStart()
{
    const engine::Scene& scene = Object().GetScene();
    DontDestoryRoot = scene.Find("DontDestoryRoot");
    engine::SceneObject* gui = scene.FindByTag("GuiCamera");
    // The root and the GUI camera may be missing, so null is skipped.
    for (engine::SceneObject* object : {&Object(), DontDestoryRoot, gui})
        if (object) object->SurviveLoads();

    AppConst::InitConfig();
    GetEngine().Get<stage::Lettering>().defaultFont = "UiRegular";
    facade().RegisterCommand<NetMessageCommand>("DispatchMessage");
    // Added here and not in SetUpMgrs, so it exists before the first step of Init.
    facade().AddManager<drevan::ConfigManager>("ConfigManager");
    StartRoutine(RunStart(Init()));
}

void MainManager::OnDestroy() { LTLocalization::Clear(); }

// Wraps the whole start-up, so that an exception from any step ends here. LoadEnd can also be
// false without one: when texts or scripts don't load, or when the scripts can't open the first
// screen. In each case onStarted is told the result at the end.
engine::Routine MainManager::RunStart(engine::Routine steps)
{
    try {
        co_await std::move(steps);
    } catch (...) {
        engine::Log::Exception("The start-up failed");
        LoadEnd = false;
    }
    if (!LoadEnd && LuaManager()) LuaManager()->Close(); // so that nobody calls half-started scripts
    // Needs the box for messages, as the user is asked before the restart. It stands outside the
    // handler above, where co_await isn't allowed.
    if (!LoadEnd && LoadTipsView::Instance()) co_await RestartWithPackagedFiles();
    co_await engine::EndOfFrame();
    if (onStarted) onStarted(LoadEnd);
}

/// Restarts the program with the packaged files. If the packaged files themselves don't start, it only tells the user.
engine::Routine MainManager::RestartWithPackagedFiles()
{
    // Read once at the start, so that the message and the restart below follow the same answer
    // even after OnStartFailed.
    const bool usesPackagedFiles = PackagedFiles::AreInUse();
    if (!usesPackagedFiles) VersionManager()->OnStartFailed(); // at once, as the user may end the program instead
    co_await LoadTipsView::Ask(LoadingTexts::Get(usesPackagedFiles ? "FilesBroken" : "StartFailed"));
    if (!usesPackagedFiles) phone->Restart();
}

// The managers come first because the later steps use them. Consent comes before StartChannel, so
// the channel's SDK isn't started until the user has agreed.
engine::Routine MainManager::Init()
{
    co_await engine::NextFrame();
    MakeManagers();
    co_await engine::NextFrame();
    co_await AskConsent();
    co_await StartChannel();
    co_await StartGame();
}

// Holds the steps that can be repeated without asking for consent again. LoadEnd stays false until
// LoadGame has got through.
engine::Routine MainManager::StartGame()
{
    LoadEnd = false;
    // Installing an update removes these managers, so they may have to be created again.
    facade().AddManager<drevan::LuaManager>("LuaManager");
    ConnectNetwork();
    facade().AddManager<drevan::ThreadManager>("ThreadManager");
    co_await LoadData();
    // Gives the data one second chance. OnStartFailed has to come before LoadData, whose
    // BringUpToDate asks the VersionManager whether to extract the packaged files. Clearing the
    // resources drops what was loaded from the rejected data. If the configuration still can't be
    // read, the exception below goes to RunStart.
    if (!ConfigMgr::Instance().Initdone() && !PackagedFiles::AreInUse()) { // go back to the packaged files
        VersionManager()->OnStartFailed();
        ResManager()->Clear();
        co_await LoadData();
    }
    if (!ConfigMgr::Instance().Initdone()) throw std::runtime_error("config/configdata.bin can't be read");
    co_await LoadGame();
    if (LoadEnd) co_await ShowLoginPanel();
}

void MainManager::MakeManagers()
{
    auto& sounds = GetEngine().Get<stage::ScreenSounds>();
    sounds.click = GetEngine().resources.Load<stage::Sound>("Audio/UI/button_select");
    sounds.clickVolume = 0.7f;
    SetUpMgrs();
    // Needs the SoundManager, so it can't move above SetUpMgrs. The volume is either full or zero
    // here.
    sounds.volume = SoundManager()->CanPlaySoundEffect() ? 1.0f : 0.0f;
    LinkMatchSetting();
}

/// The order matters: while a manager is being created, it may use those before it.
void MainManager::SetUpMgrs()
{
    facade().AddManager<drevan::GameSDKManager>("GameSDKManager");
    facade().AddManager<drevan::PanelManager>("PanelManager");
    facade().AddManager<drevan::VersionManager>("VersionManager");
    facade().AddManager<drevan::LuaManager>("LuaManager");
    ConnectNetwork();
    facade().AddManager<drevan::MatchDataManager>("MatchDataManager");
    facade().AddManager<drevan::LevelManager>("LevelManager");
    facade().AddManager<drevan::SoundManager>("SoundManager");
    facade().AddManager<ResourceManager>("ResourceManager");
    facade().AddManager<drevan::ThreadManager>("ThreadManager");
    facade().AddManager<ObjectPoolManager>("ObjectPoolManager");
    facade().AddManager<drevan::GameManager>("GameManager");
    facade().AddManager<drevan::UIManager>("UIManager").hooks.showMatch = ShowMatch;
    facade().AddManager<drevan::GuideManager>("GuideManager");
    facade().AddManager<drevan::PlayerModelManager>("PlayerModelManager");
    facade().AddManager<drevan::AtlasManager>("AtalsManager");
    facade().AddManager<drevan::SceneBattleResManager>("SceneBattleResManager");
    // Needs the UIManager, whose hooks it fills, so it follows the creation of the managers.
    LinkPanels();
    AtlasManager()->onProgress = [this](int type, float progress) {
        if (type == 1) // the boot screen's loading bar, otherwise that of the scripts
            LoadResource::TryCall(&LoadResource::InitResProgress, progress);
        else
            LevelManager()->ExLoadResourceValue(progress);
    };
}

// Each page is shown once the one before it has been accepted. Without a boot screen there is
// nothing to ask with, and the step is left out.
engine::Routine MainManager::AskConsent()
{
    LoadResource* screen = LoadResource::Instance();
    if (!screen) co_return;
    screen->CheckPrivateShow();
    co_await engine::Until([=] { return screen->acceptAgreement; });
    screen->CheckPermissionShow();
    co_await engine::Until([=] { return screen->acceptPermission; });
}

engine::Routine MainManager::StartChannel()
{
    LoadResource* screen = LoadResource::Instance();
    if (!screen) co_return;
    GameSDKManager()->SDKDoInit();
    screen->ShowLogo();
    // The boot screen decides when the logo is over by setting resStarted.
    co_await engine::Until([=] { return screen->resStarted; });
}

engine::Routine MainManager::LoadData()
{
    co_await GameManager()->CompareVersions();
    co_await GameManager()->BringUpToDate();
    LoadResource::TryCall(&LoadResource::InitResProgress, 45.0f);
    ConfigMgr& config = ConfigMgr::Instance();
    // Without this, the wait below would see the earlier success and end before the new file is
    // read.
    config.Clear(); // an earlier start-up may have filled it
    ConfigManager()->LoadAsset();
    // Ends on failure as well, so the caller has to check Initdone.
    co_await engine::Until([&] { return config.Initdone() || config.Failed(); });
}

/// Loads the texts, the scripts and the first pictures.
engine::Routine MainManager::LoadGame()
{
    const auto report = [](float percent) { LoadResource::TryCall(&LoadResource::InitResProgress, percent); };
    // Comes before LTLocalization::Init, so that the language is settled when the texts are
    // loaded.
    InitLocalLanguage();
    report(80);
    const bool hasTexts = LTLocalization::Init();
    report(90);
    // Dereferences the table, so LoadGame may run only after Initdone has been checked, as
    // StartGame does.
    PitchAreaMgr::Init(*ConfigMgr::Instance().Table());
    report(95);
    // Only starts the loading; LoadPictures waits for it, and the scripts are initialized in the
    // meantime.
    if (hasGraphics) PlayerModelManager()->LoadTeamLogoAndShirtAB();
    // Leaves LoadEnd false, which makes StartGame skip the first screen and RunStart treat the
    // start-up as failed.
    if (!hasTexts || !LuaManager()->InitStart()) co_return;
    if (hasGraphics) co_await LoadPictures();
    LoadEnd = true;
}

engine::Routine MainManager::LoadPictures()
{
    // The method of the same name hides the class here, hence drevan::. In front of :: functions
    // are not considered, so the next line does without it.
    drevan::AtlasManager& atlases = *AtlasManager();
    atlases.LoadSceneAtlas(AtlasManager::SceneAtlas::EnterLoginLoad, 70, 95, 1);
    co_await engine::Until([&] { return atlases.AtalsLoaded() && PlayerModelManager()->teamLogoAndShirtABLoaded; });
    LoadResource::TryCall(&LoadResource::InitResProgress, 100.0f);
    const LoadResource* screen = LoadResource::Instance();
    // Lets the bar on the boot screen finish; without that screen the condition holds at once.
    co_await engine::Until([=] { return !screen || screen->InitResFinished; });
}

/// Has the scripts open the first screen.
engine::Routine MainManager::ShowLoginPanel()
{
    MatchSetting::Instance().Init();
    // Created before the scripts open a screen, as the network's hooks look for this view.
    if (hasGraphics) UIManager()->Creat<CmWaitView>(UiPanelKind::CmWait);
    if (LoadResource::Instance()) { // the user has agreed and seen the film by now
        for (const char* seen : {"AgreePermission", "PlayVideo"})
            GetEngine().settings.SetInt(AppConst::SettingKey(seen), 1);
        GetEngine().settings.Save();
        // firstTimeOpen is cleared below, so a repeated StartGame doesn't report another start.
        if (firstTimeOpen) telemetry->OnGameStart();
    }
    co_await engine::EndOfFrame();
    if (StartsInMenu() && !Object().GetComponent<stage::AudioSource>()->sound) // unless scripts have chosen other music
        SoundManager()->SwitchBacksound("Audio/UI/main_screen");
    // Replaces the earlier true with the result of the call, so a script that fails here counts as
    // a failed start-up in RunStart.
    LoadEnd = LuaManager()->GetState()->Call("Game.ShowLoginPanel");
    firstTimeOpen = false;
    if (LoadEnd && StartsInMenu()) LevelManager()->SetCheckVersion();
}

// Called for the first set-up and again by StartGame, because a network manager that was created
// anew has no hooks yet. Some hooks keep this, so MainManager must outlive their use. The views
// are looked up at each call and may be missing.
void MainManager::ConnectNetwork()
{
    NetworkHooks& hooks = facade().AddManager<NetworkManager>("NetworkManager").hooks;
    hooks.netAvailable = [] { return Util::NetAvailable(); };
    hooks.onDisconnected = [this] { OnDisconnected(); };
    hooks.stopHeartBeat = [this] { serverTime->StopHeartBeat(); };
    hooks.showTips = [](const std::string& text) {
        if (LoadTipsView* box = LoadTipsView::Instance()) box->ShowTips(text);
    };
    hooks.closeWait = [] {
        if (CmWaitView* view = CmWaitView::Instance()) view->CloseWait();
    };
    hooks.showNothing = [] {
        // A match that needs no server has nothing to wait for, so the view is closed instead.
        if (CmWaitView* view = CmWaitView::Instance())
            MatchSetting::Instance().NeedsServer() ? view->ShowNothing() : view->CloseWait();
    };
}

// The hooks ask for their manager when they are called, so they still work after one has been
// replaced.
void MainManager::LinkPanels()
{
    PanelHooks& hooks = UIManager()->hooks;
    hooks.reLogin = [this] { LevelManager()->ToLogin(); };
    hooks.logOut = [this] { GameSDKManager()->OnLogOut(); };
    // Stays unset unless the program ends with the match.
    if (EndsWithMatch()) hooks.leaveMatch = [this] { LevelManager()->LeaveMatch(); };
    hooks.closeMatch = [] {
        if (MatchPanelView* screen = MatchPanelView::Instance()) screen->Object().Destroy();
    };
    hooks.firstLogin = [this] {
        // Logs in by itself for the first showing of the login only, and not before the SDK is
        // ready.
        if (SDKInited && GameSDKManager()->isFirstTimeShowLogin) GameSDKManager()->Login();
    };
    hooks.channelType = [this] { return GameSDKManager()->GetChannelType(); };
    hooks.closeGuide = [this] { GuideManager()->CloseGuide(); };
    // With false as the last argument, LoadStoryAsset drops the progress reports, so the loading
    // bar isn't moved.
    hooks.loadStoryAssets = [this] { GameManager()->LoadStoryAsset(30, 100, false); };
}

void MainManager::HideResLoadView() { LoadResource::TryCall(&LoadResource::Hide); }

// MatchSetting is shared and may be used when no MainManager exists. The links therefore go
// through mInstance instead of keeping this, and fall back to 0, false or doing nothing.
void MainManager::LinkMatchSetting()
{
    MatchSetting::Links& links = MatchSetting::Instance().links;
    links.getText = LTLocalization::GetText;
    links.setMusicVolume = [](float volume) {
        if (mInstance && mInstance->SoundManager()) mInstance->SoundManager()->SetVolume(volume);
    };
    links.setSoundVolume = [](float volume) {
        if (mInstance) mInstance->GetEngine().Get<stage::ScreenSounds>().volume = volume;
    };
    links.recorderDefine = [] { return mInstance ? mInstance->recorderDefine : 0; };
    links.tutorialDebug = [] { return mInstance && mInstance->tutorialDebug; };
    links.practiceDifficulty = [] { return mInstance ? mInstance->practiceDifficulty : 0; };
}

void MainManager::InitLocalLanguage()
{
    engine::Engine& engine = GetEngine();
    // Only scripts use this setting and the switch of the same name, which is off after each start.
    const std::string key = AppConst::SettingKey("ShowLanguageKey");
    // Stores 1 if the setting was 1 and 0 for anything else, so the setting exists afterwards.
    engine.settings.SetInt(key, engine.settings.GetInt(key) == 1);
    AppConst::ShowLanguageKey = false;

    AppConst::systemLanguage = ChosenLanguage();
    // Holding the table keeps the rows valid, which are only a reference into it.
    const auto table = ConfigMgr::Instance().Table();
    const auto& rows = table->StartLocalization;
    const auto find = [&] {
        return std::ranges::find(rows, AppConst::systemLanguage, &Config::StartLocalizationDefine::LanguageCode);
    };
    // The search runs twice, as the language may change in between: a code without a row becomes
    // zh-CN, and the next line looks for the row of that. If there is none either,
    // systemLanguageIndex keeps its value.
    if (find() == rows.end()) AppConst::systemLanguage = "zh-CN";
    if (const auto row = find(); row != rows.end()) AppConst::systemLanguageIndex = row->List;
    for (const char* name : {"UiRegular", "TitleF"}) {
        // For zh-CN this gives Fonts/zh-CN/UiRegular and Fonts/zh-CN/TitleF. A font that isn't
        // there is skipped, and nothing is registered under its name.
        const std::string file = fmt::format("Fonts/{}/{}", AppConst::systemLanguage, name);
        if (const auto font = engine.resources.Load<stage::Font>(file)) engine.Get<stage::Lettering>().Use(name, font);
    }
}

// Switches the source on this object, which plays the music. The clicks have their own volume in
// ScreenSounds.
void MainManager::SetAudio(bool enable)
{
    if (auto* audio = Object().GetComponent<stage::AudioSource>()) audio->SetEnabled(enable);
}

void MainManager::OnApplicationPause(bool paused)
{
    // Writes to the log only; the match and the network aren't paused from here.
    engine::Log::Report("{}", paused ? "Application is paused" : "Application is not paused");
}

} // namespace drevan
