#pragma once

#include "app/account/ChannelSdk.h"
#include "engine/Timers.h"
#include "services/Base.h"

#include <string>

namespace drevan {

/// Receives the answers of the channel and passes them on to the GameSDKManager or the MainManager.
class ChannelSdkListener : public Base {
public:
    void OnInitSuccess();
    /// Tries to start the channel again, after longer and longer pauses.
    void OnInitFailed(const std::string& message);
    void OnLoginSuccess(const SdkUser& user);
    void OnSwitchAccountSuccess(const SdkUser& user);
    void OnLoginFailed(const std::string& message);
    void OnLogoutSuccess();
    void OnSucceed(const std::string& /*text*/) {}
    void OnFailed(const std::string& text);
    void OnExitSuccess();

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    double delay = 1; ///< seconds until the next attempt to start the channel
    engine::Timer retry;
};

} // namespace drevan
