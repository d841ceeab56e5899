/*
 * Passes the channel's answers on: those about accounts go to the GameSDKManager, the start and
 * the exit to the MainManager. A failed start is tried again through a timer. The listener
 * registers itself with the channel when it starts and takes itself off when it is destroyed.
 */
#include "app/account/ChannelSdkListener.h"

#include "app/account/GameSDKManager.h"
#include "app/MainManager.h"
#include "engine/Engine.h"
#include "engine/Log.h"

#include <algorithm>

namespace drevan {

void ChannelSdkListener::OnStart()
{
    engine::Log::Info("ChannelSdkListener start");
    MainManager::Instance()->channel->SetListener(this);
}

void ChannelSdkListener::OnDestroy()
{
    // The MainManager may be gone before the listener.
    if (const auto* root = MainManager::Instance()) root->channel->SetListener(nullptr);
}

void ChannelSdkListener::OnInitSuccess()
{
    engine::Log::Report("sdk onInitSuccess");
    // A later failure starts again with the shortest pause.
    delay = 1;
    MainManager::Instance()->SetSDKInited();
}

void ChannelSdkListener::OnInitFailed(const std::string& message)
{
    constexpr double kLongestDelay = 30;
    engine::Log::Error("onInitFailed  msg: {}", message);
    // Without a GameSDKManager there is nothing to call for another attempt, so the MainManager is
    // told at once.
    if (!GameSDKManager()) return MainManager::Instance()->SDKInitedFail();
    retry = GetEngine().timers.After(delay, [this] { GameSDKManager()->SDKReInit(true); });
    // Failures in a row wait 1, 2, 4, 8, 16 and then 30 seconds: twice 16 is 32, which the limit
    // cuts.
    delay = std::min(2 * delay, kLongestDelay);
}

void ChannelSdkListener::OnLoginSuccess(const SdkUser& user) { GameSDKManager()->OnSDKLoginCallBack(user); }
void ChannelSdkListener::OnSwitchAccountSuccess(const SdkUser& user) { GameSDKManager()->OnSDKSwitchCallBack(user); }
void ChannelSdkListener::OnLogoutSuccess() { GameSDKManager()->OnSDKLogOutCallBack(); }
void ChannelSdkListener::OnExitSuccess() { MainManager::Instance()->channel->ExitGame(); }

void ChannelSdkListener::OnLoginFailed(const std::string& message)
{
    engine::Log::Error("onLoginFailed  msg: {}", message);
}

void ChannelSdkListener::OnFailed(const std::string& text) { engine::Log::Error("onFailed  msg: {}", text); }

} // namespace drevan
