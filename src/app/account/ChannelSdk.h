#pragma once

#include <string>

namespace drevan {

class ChannelSdkListener;

/// A user's account with the channel.
struct SdkUser {
    std::string id, name, token;
};

/// The user's role in the game, as it is reported to the channel. The game has no genders, professions, guilds and the
/// like, so the fields for them keep the values given here.
struct SdkRole {
    std::string serverName, serverId, name, id, balance,
        vipLevel = "1", level, partyName = "1", createdTime, gender = "男", power, partyId = "1", professionId = "11",
        profession = "法师", partyRoleId = "1", partyRoleName = "帮主", friends = "无";
};

/// The sales channel of the game, which also keeps the users' accounts. Its answers reach the listener in a later
/// frame.
class ChannelSdk {
public:
    virtual ~ChannelSdk() = default;

    virtual void SetListener(ChannelSdkListener* listener) = 0;
    virtual void Login() = 0;
    virtual void Logout() = 0;
    virtual void EnterGame(const SdkRole& role) = 0;
    virtual void CreateRole(const SdkRole& role) = 0;
    virtual void UpdateRole(const SdkRole& role) = 0;
    virtual void ExitGame() = 0;

    virtual bool HasExitDialog() = 0;
    virtual void OpenExitDialog() = 0;
    virtual int ChannelType() = 0;
    virtual std::string ChannelName() = 0;
};

} // namespace drevan
