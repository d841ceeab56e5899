#include "app/account/ThisMachine.h"

#include "app/account/ChannelSdkListener.h"
#include "app/account/GameSDKManager.h"
#include "app/boot/ScreenAdaptation.h"
#include "app/MainManager.h"
#include "engine/Engine.h"
#include "stage/Graphics.h"

#include <sys/utsname.h>

#include <utility>

namespace drevan {

void LocalChannel::Tell(Answer answer)
{
    answers.push_back(std::move(answer));
    timer = engine.timers.After(0, [this] {
        for (const Answer& tell : std::exchange(answers, {}))
            if (listener) tell(*listener);
    });
}

void LocalChannel::Start() { Tell(&ChannelSdkListener::OnInitSuccess); }

void LocalChannel::Login()
{
    Tell([](ChannelSdkListener& told) {
        const std::string id = told.GameSDKManager()->GetDeviceID();
        told.OnLoginSuccess({.id = id, .name = id, .token = ""});
    });
}

void LocalChannel::Logout() { Tell(&ChannelSdkListener::OnLogoutSuccess); }
void LocalChannel::ExitGame() { engine.Quit(); }

void DesktopActivity::Call(std::string_view method, const script::Value& /*argument*/)
{
    if (method == "OnOpenGame") {
        utsname system;
        uname(&system);
        MainManager::Instance()->GameSDKManager()->SendPhoneModel(fmt::format("{} {}", system.sysname, system.machine));
    }
    if (method == "DoInit" || method == "SDKReInit") channel.Start();
    if (method == "finish") engine.Quit();
    if (method == "ScreenAdaptation" && ScreenAdaptation::Instance()) {
        const auto& graphics = engine.Get<stage::Graphics>();
        ScreenAdaptation::Instance()->ReceiveScreenParam(
            fmt::format("{}|{}|0", graphics.ScreenWidth(), graphics.ScreenHeight()));
    }
}

void DesktopActivity::Restart()
{
    MainManager::Instance()->restarts = true;
    engine.Quit();
}

} // namespace drevan
