/*
 * Drives the controls of a replay. The constructor connects the buttons and the slider to the
 * launch, the camera and the match view. MatchReplayEvent resets the pause and decides whether the
 * replay may end by itself. OnFrame then passes the pause on to the match view and copies the
 * replay's progress and the current camera back to the controls. Closing with a rival puts up a
 * waiting sign, which goes once OnHandOver sees the pause end or the rival's window appears.
 */
#include "hud/ReplayPage.h"

#include "data/ConfigMgr.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "match/Match.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "stage/Label.h"
#include "ui/ScreenParts.h"
#include "ui/UIManager.h"

#include <utility>

namespace drevan {

namespace {

constexpr const char* kWaitReason = "MatchReplay";

void StopWaiting()
{
    if (UIManager* panels = UIManager::Instance()) panels->CloseWait(kWaitReason);
}

} // namespace

ReplayPage::ReplayPage(MatchPanelView& view) : MatchRegion(view, MatchRoot::Replay, "ui://Match/ReplayPage")
{
    Get<stage::Label>("Title/n1").text = LTLocalization::GetText("Ui_1924"); // "Replay"
    Get<stage::Button>("Bar/n3").onClick = [this] { OnCloseReplay(); };
    Get<stage::Button>("Bar/n4").onClick = [this] { PauseReplay(!isBtnPause); };
    constexpr const char* kNames[] = {"Replay_Stand", "Replay_Follow", "Replay_Behind"};
    for (size_t i = 0; i < replayCamer.size(); ++i) {
        replayCamer[i]->title = LTLocalization::GetText(kNames[i]);
        replayCamer[i]->isToggle = true;
        // Captures i by value, since the loop variable is gone by the time of a click.
        replayCamer[i]->onClick = [i] { CameraFollow::Instance()->ExchangeViewByType(cameraMoveType[i], false); };
    }
    replaySlider.onChange = [&view](float percent) { view.GetMatchView()->GoToInReplay(percent / 100); };
    On<ReplayRequested>([this](const ReplayRequested&, Match& match) { MatchReplayEvent(match); });
    On<int>("ShowWaitRival", [](int seconds) {
        if (seconds >= 1) StopWaiting(); // a window that names the rival replaces the waiting sign
    });
    Watch();
}

void ReplayPage::MatchReplayEvent(const Match& match)
{
    PauseReplay(false);
    // Online matches without lockstep sometimes cut a replay short.
    const auto [least, most] = ConfigMgr::Instance().Table()->Variables.AICommitLoseRandomTime;
    skipValue = match.constants.isOnline && !match.constants.isLockstep ? Util::Random(least, most) : -1;
}

void ReplayPage::PauseReplay(bool on)
{
    // Only stores the flag, which OnFrame hands to the match view. The icon shows what the next
    // click does.
    isBtnPause = on;
    SetPicture(pauseSign, on ? "ui://Common/icon-play" : "ui://Common/icon-pause");
}

/// With a rival, the match resumes once both users have closed the replay.
void ReplayPage::OnCloseReplay()
{
    launch->LeavePause();
    if (launch->HasRival() && UIManager::Instance()) UIManager::Instance()->ShowWait(kWaitReason);
}

void ReplayPage::OnHandOver(Match& match)
{
    const bool isPaused = match.IsPaused() && !launch->IsInSharedTimeout(); // a time-out may follow at once
    // Acts only on the change from paused to running, because wasPaused takes the new state in the
    // same step.
    if (std::exchange(wasPaused, isPaused) && !isPaused) StopWaiting();
}

void ReplayPage::OnFrame()
{
    MatchView* matchView = view.GetMatchView();
    if (!matchView || !matchView->IsReplaying()) return;
    // Holding the slider pauses too, so the next line can't overwrite the position the user is
    // dragging to.
    matchView->isReplayPaused = isBtnPause || replaySlider.IsHeld() || launch->IsHeld();
    if (!matchView->isReplayPaused) replaySlider.value = matchView->Replay().Share() * 100;
    for (size_t i = 0; i < replayCamer.size(); ++i)
        replayCamer[i]->isOn = CameraFollow::Instance()->CameraMoveType() == cameraMoveType[i];

    constexpr int kChance = 50;
    if (skipValue <= 0 || matchView->Replay().FramesShown() < static_cast<float>(skipValue)) return;
    // Cleared before the draw, so there is one draw per replay and not one in each later frame.
    skipValue = -1;
    if (Util::Random(0, 100) <= kChance) OnCloseReplay();
}

} // namespace drevan
