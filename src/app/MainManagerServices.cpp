#include "app/account/GameSDKManager.h"
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "services/MatchDataManager.h"
#include "services/Util.h"

#include <filesystem>

namespace drevan {

// Login and connection

void MainManager::LoginSuccess(bool suc, const std::string& userName, const std::string& passWord)
{
    LoginSuc = suc;
    if (!suc) return;
    engine::Log::Info("登录成功");
    engine::Settings& settings = GetEngine().settings;
    settings.SetInt(AppConst::Settings_Logined, 1);
    MatchSetting::Instance().AddAgreementCount();
    if (userName.empty()) return;
    settings.SetString(AppConst::Settings_UserName, userName);
    settings.SetString(AppConst::Settings_UserPassWord, passWord);
}

void MainManager::ConnectGameServerSuccess(bool suc)
{
    ConnectGameServerSuc = suc;
    if (!suc) return;
    Util::CallMethod("MatchModule", "InitMatch", {0});
    MatchSetting::Instance().SetMatchTag(MatchTag::Normal);
    MatchDataManager()->InitMatchData();
    if (LevelManager()->CurrentScene != EScene::SceneMain) return GoToSceneMain();
    Util::CallMethod("Game", "SceneMainReconnect");
    Util::CallMethod("Game", "EnterSceneMain");
    Util::CallMethod("Game", "EventBrocast", {"Login_Close"});
}

void MainManager::ReconnectGameServerSuccess(bool suc)
{
    ConnectGameServerSuc = suc;
    MatchSetting& setting = MatchSetting::Instance();
    const bool isBusy = setting.IsGameing() && !setting.IsOnline; // his match needs no server
    if (!suc || isBusy) return;
    Util::CallMethod("MatchModule", "InitMatch", {0});
    setting.SetMatchTag(MatchTag::Normal);
    if (LevelManager()->CurrentScene != EScene::SceneMain) GoToSceneMain();
}

void MainManager::GoToSceneMain()
{
    drevan::LevelManager& levels = *LevelManager();
    levels.UnLoadScene(levels.CurrentScene, EScene::SceneMain);
    levels.SetWaitLoginMsg(true);
    levels.LoadScene(EScene::SceneMain);
}

void MainManager::ReLogin() { LevelManager()->ReLogin(); }

void MainManager::SetSDKInited()
{
    engine::Log::Info("MainManager sdk onInitSuccess");
    SDKInited = true;
}

void MainManager::OnRequestPermissionsResult(const std::string& /*text*/)
{
    requestPermissionsResult = 1;
    GetEngine().settings.SetInt(AppConst::SettingKey("AgreePermission"), 1);
}

void MainManager::FixRes()
{
    std::error_code error;
    std::filesystem::remove_all(Util::DataPath(), error);
    if (error) engine::Log::Error("{} can't be emptied: {}", Util::DataPath(), error.message());
    GameSDKManager()->ExitGame();
}

} // namespace drevan
