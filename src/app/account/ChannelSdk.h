#pragma once

#include <string>

namespace drevan {

class ChannelSdkListener;

/// A user as the channel knows him.
struct SdkUser {
    std::string id, name, token;
};

/// What the channel is told of the user's role.
struct SdkRole {
    std::string serverName, serverId, name, id, balance,
        vipLevel = "1", level, partyName = "1", createdTime, gender = "男", power, partyId = "1", professionId = "11",
        profession = "法师", partyRoleId = "1", partyRoleName = "帮主", friends = "无";
};

/// The channel through which the game is sold, with its accounts. What it answers comes to the listener, in a later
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
