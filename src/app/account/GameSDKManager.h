#pragma once

#include "app/account/ChannelSdk.h"
#include "script/Value.h"
#include "services/Base.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

class PhoneActivity;

/// Stands between the game and the phone: the channel with its accounts, the activity, the back key, and what the
/// device is.
class GameSDKManager : public Manager {
public:
    // The channel starts
    void SDKDoInit();
    /// The game takes note that it has.
    void ChannelSdkInited();
    /// Without `force` the first call only lets later ones through.
    void SDKReInit(bool force);
    void CheckSDKInitState();

    // Accounts
    void Login();
    void OnLogOut();
    void OnSDKLoginCallBack(const SdkUser& user);
    void OnSDKSwitchCallBack(const SdkUser& user);
    void OnSDKLogOutCallBack();
    /// Tells the server whose account it is, unless it knows.
    void SDKLoginSuccess();
    /// The game server has let the user go: back to the login.
    void OnServerLogOutCallBack();
    // Nothing before the first login
    const std::optional<std::string>& GetUid() const;
    const std::optional<std::string>& GetUsername() const;
    const std::optional<std::string>& GetToken() const { return token; }
    bool GetIsSwitch() const { return isSwitch; }

    // The user's role, from a table of the scripts
    void OnEnterGame(const script::Table& info);
    void OnCreateRole(const script::Table& info);
    void OnRoleLevelUp(const script::Table& info);

    // The way out
    /// The back key: ends what somebody types, closes what lies on top, or leaves the game.
    void OnExit();
    void ChannelSdkExit();
    void ExitGame();
    void OnRestartAndroid();

    // The device
    /// Takes model, maker and device id, with "|" between them.
    void SendPhoneModel(const std::string& text);
    /// Made up when the device has none, and kept.
    std::string GetDeviceID();
    bool UseHighModel() const;
    void ChangeIcon(const std::string& name);
    int GetChannelType();
    std::string GetChannelName();

    std::optional<std::string> packageParam; ///< of the scripts
    std::string PhoneInfo;                   ///< the last text that SendPhoneModel got
    std::string deviceModel = "是机型";
    std::string deviceType; ///< the maker
    std::vector<std::string> PushTags;
    bool isSDKLogin = false;
    bool showLogout = false;
    bool isFirstTimeShowLogin = true; ///< until the channel has answered a login
    bool sdkInited = false;

protected:
    void OnCreate() override;

private:
    ChannelSdk& Channel() const;
    PhoneActivity& Phone() const;
    SdkRole RoleFrom(const script::Table& info) const;
    void TakeAccount(const SdkUser& user);
    /// The channel's account has changed or gone, so the server lets the user go too.
    void LeaveServer();
    void SetDeviceID(const std::string& id);

    std::optional<std::string> uid, username, token;
    std::string deviceID;
    int channelType = -1; ///< until it is asked for
    std::string channelName;
    bool isSwitch = false;   ///< the last login came from a change of the account
    bool onGame = false;     ///< the user is in the game
    bool callReInit = false; ///< unforced requests go through
};

} // namespace drevan
