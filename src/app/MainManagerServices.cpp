/*
 * Takes in what the login, the channel's SDK and the phone report to the root, and carries out the
 * repair that deletes the data folder. The handlers set flags on the root, and what must outlast
 * the program goes into the engine's settings.
 */
#include "app/account/GameSDKManager.h"
#include "app/MainManager.h"
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "services/Util.h"

#include <filesystem>

namespace drevan {

void MainManager::LoginSuccess(bool suc, const std::optional<std::string>& userName,
                               const std::optional<std::string>& passWord)
{
    LoginSuc = suc;
    if (!suc) return;
    engine::Log::Report("登录成功");
    engine::Settings& settings = GetEngine().settings;
    settings.SetInt(AppConst::Settings_Logined, 1);
    MatchSetting::Instance().AddAgreementCount();
    // A login without a name still counts as a success, but keeps the name and password saved
    // earlier.
    if (userName.value_or("").empty()) return;
    settings.SetString(AppConst::Settings_UserName, *userName);
    settings.SetString(AppConst::Settings_UserPassWord, passWord.value_or(""));
    settings.Save(); // a phone may end the program at any moment
}

void MainManager::SetSDKInited()
{
    engine::Log::Report("MainManager sdk onInitSuccess");
    SDKInited = true;
}

void MainManager::OnRequestPermissionsResult(const std::string& /*text*/)
{
    engine::Log::Report("OnRequestPermissionsResult =====");
    requestPermissionsResult = 1;
    GetEngine().settings.SetInt(AppConst::SettingKey("AgreePermission"), 1);
}

void MainManager::FixRes()
{
    std::error_code error;
    std::filesystem::remove_all(Util::DataPath(), error);
    // A failed deletion is logged and the program still ends.
    if (error) engine::Log::Error("{} can't be emptied: {}", Util::DataPath(), error.message());
    GameSDKManager()->ExitGame();
}

} // namespace drevan
