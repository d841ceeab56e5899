/*
 * Stands in for the sales channel and the phone's activity on machines without them. Calls by
 * method name arrive in DesktopActivity, which answers them itself or passes them to LocalChannel.
 * The channel queues its answers and delivers them to the listener from a timer, after the
 * requesting call has returned.
 */
#include "app/account/ThisMachine.h"

#include "app/account/ChannelSdkListener.h"
#include "app/account/GameSDKManager.h"
#include "app/boot/ScreenAdaptation.h"
#include "app/MainManager.h"
#include "engine/Engine.h"
#include "stage/Graphics.h"

#include <fmt/core.h>
#include <sys/utsname.h>

#include <utility>

namespace drevan {

// The answers wait in a list, so whichever timer fires delivers all pending ones in order.
void LocalChannel::Notify(Answer answer)
{
    answers.push_back(std::move(answer));
    timer = engine.timers.After(0, [this] {
        // The list is emptied before the calls, as a listener may ask for something else and
        // thereby append to it.
        for (const Answer& answer : std::exchange(answers, {}))
            if (listener) answer(*listener);
    });
}

void LocalChannel::Start() { Notify(&ChannelSdkListener::OnInitSuccess); }

void LocalChannel::Login()
{
    Notify([](ChannelSdkListener& target) {
        const std::string id = target.GameSDKManager()->GetDeviceID();
        target.OnLoginSuccess({.id = id, .name = id, .token = ""});
    });
}

void LocalChannel::Logout() { Notify(&ChannelSdkListener::OnLogoutSuccess); }
void LocalChannel::ExitGame() { engine.Quit(); }

// Method names other than those below are ignored.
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
    // This flag is what tells a restart from "finish", which merely quits.
    MainManager::Instance()->restarts = true;
    engine.Quit();
}

} // namespace drevan
