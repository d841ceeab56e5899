// Part of MatchRecorder: tasks for the user, and the slow motion in which they are explained.

#include "driver/Launch.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "math/FixMath.h"
#include "presentation/CameraFollow.h"
#include "presentation/MatchView.h"
#include "services/SceneBattleResManager.h"
#include "tutorial/DisableNotifier.h"
#include "tutorial/MatchRecorder.h"

namespace drevan {

/// Stops the record until the user has done what the current event asks for.
void MatchRecorder::Pause(Match& match)
{
    SetState(match, RecorderState::Paused);
    if (slowUntil == 0) Hold(true);
    continueCheck = false;
    if (Event()->player == 0 || !ShowCloseUp(match)) ShowTask(match);
}

/// Shows the player from the front until the close-up camera switches itself off. Returns false if that isn't possible.
bool MatchRecorder::ShowCloseUp(const Match& match)
{
    constexpr float kMetre = 10000;
    constexpr double kSeconds = 3; // as in the camera's prefab
    const MatchPlayer* player = match.UserTeam().PlayerByDatabaseId(Event()->player);
    if (!player) player = match.OtherTeam().PlayerByDatabaseId(Event()->player);
    if (!player) engine::Log::Error("The tutorial can't show player {}: neither team has him", Event()->player);
    MatchPanelView* view = MatchPanelView::Instance();
    const auto* resources = SceneBattleResManager::inst;
    const auto rig = resources ? resources->GetObj<stage::Prefab>("CloseUp.prefab", resources->SceneFirstMatchPath)
                               : engine::Asset<stage::Prefab>();
    if (!player || !view || !view->GetMatchView() || !rig) return false;
    if (!rig->Original().GetComponent<DisableNotifier>()) return false; // the end of the close-up would go unnoticed
    engine::SceneObject& camera = rig->Instantiate(&Object());
    const IntVector3 place = player->Position(), facing = player->FacingDirection(); // the drawn player may lag behind
    camera.transform.SetPosition({place.x / kMetre, 0, place.y / kMetre});
    camera.transform.SetRotation(engine::Quaternion::LookRotation({facing.x / kMetre, 0, facing.y / kMetre}));
    camera.GetComponent<DisableNotifier>()->Subscribe([this, &camera] {
        camera.Destroy();
        Do([this](Match& match) {
            if (state == RecorderState::Paused) ShowTask(match);
        });
    });
    view->HideFor(kSeconds);
    return true;
}

/// Tells the user what to do. From now on, ProcessPaused checks whether they have done it.
void MatchRecorder::ShowTask(Match& match)
{
    using enum RecorderEventType;
    const TutorialEvent& event = *Event();
    if (event.type == ShowPlayerInfo) return Continue(match);
    continueCheck = true;
    device = &launch->userInput.Device();
    view = launch->userInput.view.kind;
    swipeDirection = SwipeDirection::None;
    launch->WaitFor(event.button ? event.button->function : e_ButtonFunction_Size);
    if (event.type == ClickScreen) {
        tapTime = Now() + 1;
        return CallScreen(&GuideLayer::ShowSkip);
    }
    const GuideGesture gesture = event.type == SwipeUp      ? GuideGesture::SwipeUp
                                 : event.type == SwipeDown  ? GuideGesture::SwipeDown
                                 : event.type == HoldButton ? GuideGesture::Hold
                                                            : GuideGesture::Press;
    CallScreen(&GuideLayer::ShowGuideInfo, gesture, event.button ? event.button->control : -1, event.direction,
               record->isCoached);
}

void MatchRecorder::ProcessPaused(Match& match)
{
    if (slowUntil != 0 && match.SimTime() >= slowUntil) Hold(true);
    if (!continueCheck) return;
    // The prompts name the keys for this device and this view of the pitch.
    if (device != &launch->userInput.Device() || view != launch->userInput.view.kind) return ShowTask(match);
    const TutorialEvent& event = *Event();
    const InputState& input = match.LocalInput();
    if (CheckDirection(event, input) && HasDone(event, input)) return Continue(match);
    swipeDirection = input.swipe;
}

/// True if the stick is used as the event requires. Only Joystick events check its direction; the others just need it
/// to be moved, and ClickButton not even that. Reminds the user if they don't touch the stick.
bool MatchRecorder::CheckDirection(const TutorialEvent& event, const InputState& input) const
{
    if (event.direction < 0) return true;
    if (!launch->userInput.IsStickMoved()) {
        CallScreen(&GuideLayer::ShowGuideJoystick);
        return event.type == RecorderEventType::ClickButton;
    }
    CallScreen(&GuideLayer::HideGuideJoystick);
    if (event.type != RecorderEventType::Joystick) return true;
    const SFix angle = input.direction.RotatedXY(-SFix(event.direction) * SFix::kPiOver2).Heading();
    return SFix::Abs(FixMath::WrapSFix(-SFix::kPi, SFix::kPi, angle)) < SFix::kPiOver2 / 3;
}

bool MatchRecorder::IsReleased(const InputState& input, ButtonFunction button)
{
    return input.WasPressed(button) && !input.Pressed(button);
}

/// True if the user has just done what the event asks for.
bool MatchRecorder::HasDone(const TutorialEvent& event, const InputState& input) const
{
    using enum RecorderEventType;
    const ButtonFunction button = event.button ? event.button->function : e_ButtonFunction_Size;
    switch (event.type) {
    case Joystick: return true;
    case ClickButton: return IsReleased(input, button);
    case HoldButton: return input.holdMs[button] > 500;
    // Keyboards and controllers have separate buttons for some swipes.
    case SwipeUp:
        return (IsReleased(input, button) && swipeDirection == SwipeDirection::Up) ||
               (button == e_ButtonFunction_ShortPass && IsReleased(input, e_ButtonFunction_HighPass)) ||
               (button == e_ButtonFunction_Sprint && IsReleased(input, e_ButtonFunction_Skill));
    case SwipeDown: return IsReleased(input, button) && swipeDirection == SwipeDirection::Down;
    default: return false;
    }
}

/// Resumes the record once the user has done the task.
void MatchRecorder::Continue(Match& match)
{
    StopSlowMotion(match);
    CallScreen(&GuideLayer::HideGuideInfo);
    CallScreen(&GuideLayer::HideSkip);
    launch->userInput.AwaitButton(e_ButtonFunction_Size);
    SetState(match, RecorderState::Playing);
    Hold(false);
    UpdateNextEvent(match);
}

// Slow motion

void MatchRecorder::StartSlowMotion(const TutorialEvent& event, Match& match)
{
    const uint64_t end = ToMatchTime(event.endTime);
    if (end <= match.PlayingTime()) return UpdateNextEvent(match);
    StopSlowMotion(match);
    match.StopSlowMotion(); // an ability may have started it
    slowUntil = match.SimTime() + end - match.PlayingTime();
    match.StartSlowMotion(slowUntil, event.playRate, false);
    if (auto* camera = CameraFollow::Instance()) {
        usualFOVChangeSpeed = std::exchange(camera->FOVChangeSpeed, 0.3f);
        camera->FOVOffset = -4;
    }
    tipsToCome = event.tips;
    if (tipsToCome.empty()) UpdateNextEvent(match);
}

/// Shows the next text when it is due. After the last one, the next event follows.
void MatchRecorder::UpdateTips(const Match& match)
{
    const TutorialEvent::Tip& tip = tipsToCome.front();
    if (tip.target != 0) {
        const MatchPlayer* target = match.UserTeam().PlayerByDatabaseId(tip.target);
        targetPlayer = IndexOf(target);
    }
    if (match.ShownClock() < ToMatchTime(tip.time)) return;
    if (tip.target != 0 && targetPlayer == kNobody)
        engine::Log::Error("The tutorial can't point at player {}: the user's team doesn't have him", tip.target);
    std::array<std::string, 5> texts;
    std::ranges::transform(tip.texts, texts.begin(), TextOf);
    int32_t button = tip.texts[2].empty() ? 0 : tip.button.control;
    if (!tip.texts[4].empty()) { // the text is about a restart
        const bool isOwn = match.referee.State().side == match.UserSide();
        button = isOwn ? GuideControl::Through : GuideControl::Pressure;
    }
    CallScreen(&GuideLayer::ShowTips, texts, button, record->isCoached);
    tipsToCome = tipsToCome.subspan(1);
    if (tipsToCome.empty()) UpdateNextEvent(match);
}

void MatchRecorder::StopSlowMotion(Match& match)
{
    if (std::exchange(slowUntil, 0) == 0) return;
    match.StopSlowMotion();
    if (auto* camera = CameraFollow::Instance()) {
        camera->FOVChangeSpeed = usualFOVChangeSpeed;
        camera->FOVOffset = 0;
    }
    targetPlayer = kNobody;
    CallScreen(&GuideLayer::HideTargetArrow);
    CallScreen(&GuideLayer::HideTips);
}

} // namespace drevan
