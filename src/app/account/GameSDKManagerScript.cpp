/*
 * Makes a GameSDKManager usable from scripts: methods become functions and public data becomes
 * fields, some of them read-only. Methods that take an SdkUser go through lambdas, which build it
 * from a script's table with ReadUser; the others are bound directly. Some names have no method of
 * the manager behind them: they write to the log, add push tags or do nothing.
 */
#include "app/account/GameSDKManager.h"
#include "engine/Log.h"
#include "script/Class.h"

namespace drevan {

namespace {

// Scripts must use the keys id, name and token. The values are assigned by position, so their
// order here has to follow the members of SdkUser.
SdkUser ReadUser(const script::Table& user)
{
    return {user.Get<std::string>("id"), user.Get<std::string>("name"), user.Get<std::string>("token")};
}

} // namespace

void RegisterGameSDKManager(script::State& state)
{
    using Manager = GameSDKManager;
    // Kept in a variable because the loop at the end adds more functions after the chain.
    script::Class<Manager> manager(state, "GameSDKManager");
    // Manager stands for GameSDKManager in this function, so the base class needs its qualified
    // name. OnEnterGame_ChannelSdk is a second name for OnEnterGame. Scripts can write
    // packageParam, PhoneInfo and isFirstTimeShowLogin, while the device's and the login's state
    // can only be read. The functions added by the loop take a list of values and drop it, so
    // scripts that call them need no change.
    manager.Base<drevan::Manager>()
        .Function("SDKDoInit", &Manager::SDKDoInit)
        .Function("ChannelSdkInited", &Manager::ChannelSdkInited)
        .Function("SDKReInit", &Manager::SDKReInit)
        .Function("CheckSDKInitState", &Manager::CheckSDKInitState)
        .Function("Login", &Manager::Login)
        .Function("OnSDKLoginCallBack",
                  [](Manager& self, const script::Table& user) { self.OnSDKLoginCallBack(ReadUser(user)); })
        .Function("SDKLoginSuccess", &Manager::SDKLoginSuccess)
        .Function("OnSDKSwitchCallBack",
                  [](Manager& self, const script::Table& user) { self.OnSDKSwitchCallBack(ReadUser(user)); })
        .Function("OnLogOut", &Manager::OnLogOut)
        .Function("OnSDKLogOutCallBack", &Manager::OnSDKLogOutCallBack)
        .Function("OnServerLogOutCallBack", &Manager::OnServerLogOutCallBack)
        .Function("OnEnterGame", &Manager::OnEnterGame)
        .Function("OnEnterGame_ChannelSdk", &Manager::OnEnterGame)
        .Function("OnCreateRole", &Manager::OnCreateRole)
        .Function("OnRoleLevelUp", &Manager::OnRoleLevelUp)
        .Function("ExitGame", &Manager::ExitGame)
        .Function("ChannelSdkExit", &Manager::ChannelSdkExit)
        .Function("OnExit", &Manager::OnExit)
        .Function("OnRestartAndroid", &Manager::OnRestartAndroid)
        .Function("SendPhoneModel", &Manager::SendPhoneModel)
        .Function("GetDeviceID", &Manager::GetDeviceID)
        .Function("GetUid", &Manager::GetUid)
        .Function("GetUsername", &Manager::GetUsername)
        .Function("GetToken", &Manager::GetToken)
        .Function("GetChannelType", &Manager::GetChannelType)
        .Function("GetChannelName", &Manager::GetChannelName)
        .Function("GetIsSwitch", &Manager::GetIsSwitch)
        .Function("UseHighModel", &Manager::UseHighModel)
        .Function("ChangeIcon", &Manager::ChangeIcon)
        .Function("Awake_Push",
                  [](Manager& self) {
                      // Appends without looking for the tags first, so two calls leave four
                      // entries.
                      self.PushTags.insert(self.PushTags.end(), {"NoneTag", "Sponsor"});
                  })
        .Function("onSucceed", [](Manager&, const std::string& text) { engine::Log::Info("onSucceed{}", text); })
        .Function("onFailed", [](Manager&, const std::string& text) { engine::Log::Info("onFailedmsg: {}", text); })
        .Field("packageParam", &Manager::packageParam)
        .Field("PhoneInfo", &Manager::PhoneInfo)
        .Field("isFirstTimeShowLogin", &Manager::isFirstTimeShowLogin)
        .ReadOnlyField("deviceModel", &Manager::deviceModel)
        .ReadOnlyField("deviceType", &Manager::deviceType)
        .ReadOnlyField("isSDKLogin", &Manager::isSDKLogin)
        .ReadOnlyField("showLogout", &Manager::showLogout)
        .ReadOnlyField("sdkInited", &Manager::sdkInited);
    // Statistics that aren't collected; scripts may still report them
    for (const char* report : {"EnterGame_Push", "OnUpdateGame", "OnUserGuide", "OnAwardButtonClick", "OnIntoGame",
                               "OnRecordServerState", "OnAfterSDKLoginPage", "OnGameFirstPage"})
        manager.Function(report, [](Manager&, const std::vector<script::Value>&) {});
}

} // namespace drevan
