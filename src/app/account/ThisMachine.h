#pragma once

#include "app/account/ChannelSdk.h"
#include "app/account/PhoneActivity.h"
#include "engine/Timers.h"

#include <functional>
#include <vector>

namespace drevan {

namespace engine {
class Engine;
}

/// Replaces the sales channel on machines that have none. Every login succeeds, with the device's id as the account.
class LocalChannel : public ChannelSdk {
public:
    explicit LocalChannel(engine::Engine& engine) : engine(engine) {}

    /// Reports to the listener that the channel has started.
    void Start();

    void SetListener(ChannelSdkListener* newListener) override { listener = newListener; }
    void Login() override;
    void Logout() override;
    void EnterGame(const SdkRole& /*role*/) override {}
    void CreateRole(const SdkRole& /*role*/) override {}
    void UpdateRole(const SdkRole& /*role*/) override {}
    void ExitGame() override;

    bool HasExitDialog() override { return false; }
    void OpenExitDialog() override { ExitGame(); }
    int ChannelType() override { return 0; }
    std::string ChannelName() override { return "Drevan"; }

private:
    using Answer = std::function<void(ChannelSdkListener&)>;
    /// Calls the listener in the next frame.
    void Notify(Answer answer);

    engine::Engine& engine;
    ChannelSdkListener* listener = nullptr;
    std::vector<Answer> answers; ///< calls to the listener that are due in the next frame
    engine::Timer timer;
};

/// Replaces the phone's activity on other machines. It can't install packages.
class DesktopActivity : public PhoneActivity {
public:
    DesktopActivity(engine::Engine& engine, LocalChannel& channel) : engine(engine), channel(channel) {}

    void Call(std::string_view method, const script::Value& argument) override;
    void Restart() override;
    bool HasInstallPermission() override { return false; }
    bool IsSignedLikeThis(const std::string& /*package*/) override { return false; }
    void InstallApk(const std::string& /*package*/) override {}

private:
    engine::Engine& engine;
    LocalChannel& channel;
};

} // namespace drevan
