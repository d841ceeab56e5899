/*
 * Carries logins, roles, the back key and device data between the channel, the phone and the
 * game's scripts. Requests go out through Channel() and Phone(); the channel's answers come back
 * to the OnSDK...CallBack methods, which update the account's state and, where needed, lead the
 * user back to the login. The flags onGame, isSwitch and isSDKLogin record where the user stands
 * between these calls. The channel must have started before Login can reach it; until then, Login
 * asks for a new start instead.
 */
#include "app/account/GameSDKManager.h"

#include "app/account/PhoneActivity.h"
#include "app/boot/LoadResource.h"
#include "app/MainManager.h"
#include "app/scenes/LevelManager.h"
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "driver/NetworkManager.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/TextField.h"
#include "ui/panels/CmWaitView.h"
#include "ui/panels/NoticePanelView.h"
#include "ui/UIManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

namespace drevan {

GameSDKManager* Base::GameSDKManager() const { return facade().GetManager<drevan::GameSDKManager>("GameSDKManager"); }

namespace {

/// Returns a random UUID, such as "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string NewGuid()
{
    std::random_device dice;
    std::string guid;
    // The groups make 32 digits with four dashes between them, so the version digit is at index 8
    // + 1 + 4 + 1 = 14 and the variant digit at 14 + 4 + 1 = 19.
    for (const int digits : {8, 4, 4, 4, 12}) {
        if (!guid.empty()) guid += '-';
        for (int i = 0; i < digits; ++i)
            guid += "0123456789abcdef"[dice() % 16];
    }
    guid[14] = '4'; // the version of random UUIDs
    // The variant digit begins with the bits 10, which leaves 8, 9, a and b.
    guid[19] = "89ab"[dice() % 4];
    return guid;
}

template <class... Args>
void Note(fmt::format_string<Args...> format, Args&&... args)
{
    engine::Log::Info("GameSDKManager =>>>>>>>{}", fmt::format(format, std::forward<Args>(args)...));
}

} // namespace

void GameSDKManager::OnCreate()
{
    AppConst::Is_CHANNEL_SDK_Module = true;
    // Passes on the placeholder for now; SendPhoneModel replaces it.
    MatchSetting::Instance().links.deviceModel = deviceModel;
}

// The channel and the phone are looked up in the MainManager at each use, so it must exist
// whenever these two are called.
ChannelSdk& GameSDKManager::Channel() const { return *MainManager::Instance()->channel; }
PhoneActivity& GameSDKManager::Phone() const { return *MainManager::Instance()->phone; }

// Start of the channel

void GameSDKManager::SDKDoInit()
{
    Phone().Call("OnOpenGame");
    Phone().Call("DoInit");
}

void GameSDKManager::ChannelSdkInited()
{
    sdkInited = true;
    Phone().Call("onEventRegisterAttribution", true);
}

void GameSDKManager::SDKReInit(bool force)
{
    if (callReInit || force) Phone().Call("SDKReInit");
    // Set even if nothing was sent, so that a second call without `force` gets through.
    callReInit = true;
}

void GameSDKManager::CheckSDKInitState()
{
    Phone().Call("CheckSDKInitState");
    callReInit = true;
}

// Accounts

void GameSDKManager::Login()
{
    // The MainManager can know of the start before this manager does, so either flag will do.
    if (!sdkInited && !MainManager::Instance()->SDKInited) {
        engine::Log::Error("SDK no init");
        SDKReInit(true);
        facade().SendMessageCommand("ShowWait", std::string("waitSDKInit"));
        return;
    }
    // Brings this manager's own flag up to date and reports the start to the phone before the
    // login.
    if (!sdkInited) ChannelSdkInited();
    Channel().Login();
    facade().SendMessageCommand("CloseQuitGame");
}

void GameSDKManager::OnLogOut()
{
    Note("OnLogOut");
    Channel().Logout();
}

void GameSDKManager::SetAccount(const SdkUser& user)
{
    uid = user.id;
    username = user.name;
    token = user.token;
    isSDKLogin = true;
    // Needs uid to be set, as it compares that with the account stored by the last login.
    SDKLoginSuccess();
    Phone().Call("setUserUniqueIDAttribution", user.id);
}

void GameSDKManager::OnSDKLoginCallBack(const SdkUser& user)
{
    isFirstTimeShowLogin = false;
    // The first login sets onGame; another one is dropped here, before it can replace the account
    // or ask for the servers again.
    if (std::exchange(onGame, true)) return;
    isSwitch = false;
    Note("OnSDKLoginCallBack 登录成功");
    SetAccount(user);
}

void GameSDKManager::SDKLoginSuccess()
{
    MatchSetting& setting = MatchSetting::Instance();
    const std::string id = GetUid().value_or("");
    if (setting.GetLoginUID() == id) return;
    // Stored along with the request, so the same account logging in again doesn't send a second
    // one.
    setting.SetLoginUID(id);
    Util::CallMethod("Network", "OnCSServerInfo", {GetChannelType()});
}

void GameSDKManager::OnSDKSwitchCallBack(const SdkUser& user)
{
    // Lets a later OnSDKLoginCallBack through, which would be ignored while onGame is set.
    onGame = false;
    isSwitch = true;
    SetAccount(user);
    // Comes after SetAccount, so the new account is in place when the game returns to the login.
    LeaveServer();
    Note("OnSDKSwitchCallBack 切换帐号成功");
}

void GameSDKManager::OnSDKLogOutCallBack()
{
    Note("OnSDKLogOutCallBack");
    // The uid, name and token stay as they were; the flags alone show the logout.
    onGame = isSDKLogin = false;
    Phone().Call("setUserUniqueIDAttribution", "");
    LeaveServer();
}

void GameSDKManager::LeaveServer()
{
    if (!MainManager::Instance()->LoadEnd) return; // the start-up ends at the login anyway
    const NetworkManager* network = NetManager();  // null while an update is being installed
    // Unless Logout is set, the scripts are first asked to log out from the server, and the return
    // to the login is left to OnServerLogOutCallBack.
    if (network && !network->Logout) {
        Util::CallMethod("Network", "OnCSLogout");
        return;
    }
    // With no network manager, or with Logout already set, the return is direct, except from the
    // Empty and Loading scenes.
    const EScene scene = LevelManager()->CurrentScene;
    if (scene != EScene::Empty && scene != EScene::Loading) OnServerLogOutCallBack();
}

void GameSDKManager::OnServerLogOutCallBack()
{
    UIManager()->hooks.closeGuide();
    Util::CallMethod("Game", "PauseMatchLoading");
    Util::CallMethod("Game", "DestroyConversation");
    LevelManager()->ToLogin();
}

const std::optional<std::string>& GameSDKManager::GetUid() const
{
    Note("uid ======{}", uid.value_or(""));
    return uid;
}

const std::optional<std::string>& GameSDKManager::GetUsername() const
{
    Note("username ======{}", username.value_or(""));
    return username;
}

// The user's role

SdkRole GameSDKManager::RoleFrom(const script::Table& info) const
{
    const auto text = [&](const char* key) { return info.Get<script::Value>(key).As<std::string>(); };
    // Fields that aren't filled below, such as vipLevel, keep the defaults of SdkRole.
    SdkRole role;
    role.serverName = MainManager::Instance()->ServerName;
    role.serverId = std::to_string(MainManager::Instance()->ServerID);
    role.name = text("nickname");
    role.id = text("userID");
    role.balance = text("balanceOne");
    role.level = text("level");
    role.createdTime = text("accountCreatedTime");
    role.power = text("physicalPower");
    return role;
}

void GameSDKManager::OnEnterGame(const script::Table& info)
{
    const SdkRole role = RoleFrom(info);
    isSwitch = false;
    // A login answer that arrives after this is ignored until the account logs out or changes.
    onGame = true;
    Channel().EnterGame(role);
}

void GameSDKManager::OnCreateRole(const script::Table& info)
{
    const SdkRole role = RoleFrom(info);
    Channel().CreateRole(role);
    Phone().Call("onEventCreateGameRoleAttribution", role.id);
}

void GameSDKManager::OnRoleLevelUp(const script::Table& info)
{
    const SdkRole role = RoleFrom(info);
    Channel().UpdateRole(role);
    int level = 0;
    // The channel takes the level as text, the phone as a number.
    engine::ParseNumber(role.level, level);
    Phone().Call("onEventUpdateLevelAttribution", level);
}

// Leaving the game

void GameSDKManager::OnExit()
{
    // One key press does one thing: a case that applies returns, so open input and windows are
    // dealt with before the question whether to leave.
    auto& pointer = GetEngine().Get<stage::Pointer>();
    const auto* field = pointer.Selected() ? pointer.Selected()->GetComponent<stage::TextField>() : nullptr;
    if (field && field->IsWriting()) return pointer.Select(nullptr);
    if (LoadResource::Instance() && LoadResource::Instance()->TryCloseWindow() == 1) return;
    if (NoticePanelView* notices = NoticePanelView::Instance()) return notices->CloseView();
    using Mode = CmWaitView::Mode;
    CmWaitView* windows = CmWaitView::Instance();
    if (windows && (windows->Shown() == Mode::Tips || windows->Shown() == Mode::Confirm)) return windows->CloseTips();

    constexpr int kNotHandled = -1;
    // The scripts come next. An empty answer or -1 means that they haven't handled the key.
    const std::vector<script::Value> answer = Util::CallMethod("Game", "OneKeyReturn");
    if (!answer.empty() && answer[0].As<int>(kNotHandled) != kNotHandled) return;
    if (Channel().HasExitDialog()) return ChannelSdkExit();
    if (!windows) return;
    // Asks in the game's own window, since ChannelSdkExit ends the program at once on a channel
    // without a dialog.
    windows->OpenWindow(LTLocalization::GetText("Tips"), LTLocalization::GetText("LoginTips"),
                        LTLocalization::GetText("Confirm"), [this] { ChannelSdkExit(); }, "", {});
}

void GameSDKManager::ChannelSdkExit() { Channel().OpenExitDialog(); }
void GameSDKManager::ExitGame() { Channel().ExitGame(); }
void GameSDKManager::OnRestartAndroid() { Phone().Restart(); }

// The device

void GameSDKManager::SendPhoneModel(const std::string& text)
{
    PhoneInfo = text;
    Note("SendPhoneModel: {}", text);
    // For example, "x5|maker|77" gives the model "x5", the type "MAKER" and the id "77".
    engine::TextFields parts(text, '|');
    std::string_view model, maker, id;
    parts.Next(model);
    if (parts.Next(maker)) deviceType = maker;
    parts.Next(id);
    deviceModel = model;
    MatchSetting::Instance().links.deviceModel = deviceModel;
    // Comes before the change to capitals, so an unknown maker ends up as "NONE".
    if (deviceType.empty()) deviceType = "None";
    // Lets UseHighModel compare the maker whatever case the phone reports. Characters outside a to
    // z stay as they are.
    std::ranges::transform(deviceType, deviceType.begin(),
                           [](char c) { return c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c; });
    SetDeviceID(std::string(id));
}

void GameSDKManager::SetDeviceID(const std::string& id)
{
    engine::Settings& settings = GetEngine().settings;
    // The phone's id takes precedence over the stored one, and a random one is the last resort.
    // Whichever is used is written back, so the next start can find it.
    deviceID = id.empty() ? settings.GetString(AppConst::Settings_DeviceID) : id;
    if (deviceID.empty()) deviceID = NewGuid();
    settings.SetString(AppConst::Settings_DeviceID, deviceID);
}

std::string GameSDKManager::GetDeviceID()
{
    if (deviceID.empty()) SetDeviceID("");
    return deviceID;
}

bool GameSDKManager::UseHighModel() const
{
    const std::string& low = AppConst::LowModelMaker;
    // A part of the maker's name is enough for a match. As deviceType is in capitals,
    // LowModelMaker has to be, too. Until the phone has described itself, deviceType is empty and
    // the result is true.
    return low.empty() || deviceType.find(low) == std::string::npos;
}

void GameSDKManager::ChangeIcon(const std::string& name)
{
    engine::Log::Report("ICON=====》{}", name);
    constexpr std::string_view kIcons = "icon_2_";
    // The names from "icon_2_1" to "icon_2_5" are shortened: "icon_2_3" is sent as "3", while
    // "icon_2_6" and "icon_2_12" are sent whole.
    const bool isNumbered =
        name.size() == kIcons.size() + 1 && name.starts_with(kIcons) && name.back() >= '1' && name.back() <= '5';
    Phone().Call("ChangeIcon", isNumbered ? name.substr(kIcons.size()) : name);
    engine::Log::Report("ICON=====ICON");
}

int GameSDKManager::GetChannelType()
{
    // Keeps the channel's answer for later calls; an answer of -1 would be asked for again.
    if (channelType == -1) channelType = Channel().ChannelType();
    return channelType;
}

std::string GameSDKManager::GetChannelName()
{
    if (channelName.empty()) channelName = Channel().ChannelName();
    return channelName;
}

} // namespace drevan
