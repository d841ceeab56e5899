#pragma once

#include "app/account/ChannelSdk.h"
#include "script/Value.h"
#include "services/Base.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

class PhoneActivity;

/// Connects the game with the phone: the sales channel and its accounts, the back key, and information on the device.
class GameSDKManager : public Manager {
public:
    // Start of the channel
    void SDKDoInit();
    /// Records that the channel has started.
    void ChannelSdkInited();
    /// Starts the channel again. Without `force`, the first call has no effect unless CheckSDKInitState came before it.
    void SDKReInit(bool force);
    /// Asks the phone whether the channel has started.
    void CheckSDKInitState();

    // Accounts
    void Login();
    void OnLogOut();
    void OnSDKLoginCallBack(const SdkUser& user);
    void OnSDKSwitchCallBack(const SdkUser& user);
    void OnSDKLogOutCallBack();
    /// Asks the login server for the list of game servers, if the account isn't the one that logged in last.
    void SDKLoginSuccess();
    /// Returns to the login, once the game server has logged the user out.
    void OnServerLogOutCallBack();
    // The account with the channel; empty before the first login
    const std::optional<std::string>& GetUid() const;
    const std::optional<std::string>& GetUsername() const;
    const std::optional<std::string>& GetToken() const { return token; }
    bool GetIsSwitch() const { return isSwitch; }

    // The user's role, described by a script's table
    void OnEnterGame(const script::Table& info);
    void OnCreateRole(const script::Table& info);
    void OnRoleLevelUp(const script::Table& info);

    // Leaving the game
    /// Handles the back key: ends text input, closes the topmost window, or lets the user leave the game.
    void OnExit();
    /// Opens the channel's own question whether to leave. A channel without one ends the program at once.
    void ChannelSdkExit();
    void ExitGame();
    void OnRestartAndroid();

    // The device
    /// Stores the phone's description of itself: model, maker and device id, separated by "|".
    void SendPhoneModel(const std::string& text);
    /// Returns the device's id. If it has none, a random one is created and stored.
    std::string GetDeviceID();
    /// Returns false on phones of the maker whose phones count as slow (AppConst::LowModelMaker).
    bool UseHighModel() const;
    /// Changes the program's icon on the phone.
    void ChangeIcon(const std::string& name);
    int GetChannelType();
    std::string GetChannelName();

    std::optional<std::string> packageParam; ///< only for scripts
    std::string PhoneInfo;                   ///< the text that SendPhoneModel has received
    std::string deviceModel = "是机型";      ///< a placeholder until SendPhoneModel is called
    std::string deviceType;                  ///< the device's maker, in capitals
    std::vector<std::string> PushTags;       ///< added by scripts; nothing reads them
    bool isSDKLogin = false;                 ///< the user is logged in to the channel
    bool showLogout = false;                 ///< always false; scripts may read it
    bool isFirstTimeShowLogin = true;        ///< the channel hasn't confirmed a login yet
    bool sdkInited = false;

protected:
    void OnCreate() override;

private:
    ChannelSdk& Channel() const;
    PhoneActivity& Phone() const;
    SdkRole RoleFrom(const script::Table& info) const;
    void SetAccount(const SdkUser& user);
    /// Logs the user out of the game server, after the channel's account has changed or logged out.
    void LeaveServer();
    void SetDeviceID(const std::string& id);

    std::optional<std::string> uid, username, token;
    std::string deviceID;
    int channelType = -1; ///< -1 until it is first needed
    std::string channelName;
    bool isSwitch = false;   ///< the last login was a change of the account
    bool onGame = false;     ///< the user has logged in; further logins are ignored until the logout
    bool callReInit = false; ///< SDKReInit works without `force`, too
};

} // namespace drevan
