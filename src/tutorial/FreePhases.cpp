// Part of MatchRecorder: phases in which the user plays freely, and training sessions.

#include "data/MatchData.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "match/Match.h"
#include "presentation/CameraFollow.h"
#include "tutorial/MatchRecorder.h"

namespace drevan {

void MatchRecorder::BeginFreePhase(const TutorialEvent& event, const Match& match)
{
    if (event.type == RecorderEventType::MoveTo) {
        constexpr float kMetre = 10000, kHeight = 0.2f;
        CallScreen(&GuideLayer::ShowTargetArrow,
                   engine::Vector3{event.target.x / kMetre, kHeight, event.target.y / kMetre}, 0.0f);
    }
    const MatchPlayer* owner = match.BallOwner();
    if (event.type == RecorderEventType::FreeControl) success = owner && owner->TeamIndex() == match.UserSide();
    if (!event.text.empty() || event.type != RecorderEventType::Goal) {
        CallScreen(&GuideLayer::ShowGuideTips, TextOf(event.text));
        guideTipsTime = Now();
        Hold(true);
    }
    needsButton = event.button.has_value();
    ShowKeys(event);
}

/// Shows which keys to use, by their names on the user's device.
void MatchRecorder::ShowKeys(const TutorialEvent& event)
{
    device = &launch->userInput.Device();
    if (needsButton) CallScreen(&GuideLayer::ShowNeededButton, event.button->control);
    if (guideTipsTime != 0) CallScreen(&GuideLayer::ShowGuideJoystick);
}

void MatchRecorder::EndFreePhase()
{
    HideGuideTips();
    CallScreen(&GuideLayer::HideTips);
    CallScreen(&GuideLayer::HideTargetArrow);
}

void MatchRecorder::HideGuideTips()
{
    guideTipsTime = 0;
    CallScreen(&GuideLayer::HideGuideTips);
    CallScreen(&GuideLayer::HideGuideJoystick);
}

/// Handles a phase in which the user plays freely: waits for the first input, and then until the task is done or has
/// failed.
void MatchRecorder::ProcessDefault(Match& match)
{
    const TutorialEvent* event = Event();
    if (!event || !event->IsFreePhase()) return;
    if (device != &launch->userInput.Device()) ShowKeys(*event);
    const InputState& input = match.LocalInput();
    const ButtonFunction button = event->button ? event->button->function : e_ButtonFunction_Size;
    if (guideTipsTime != 0) { // play begins when the user does something
        if (Now() <= guideTipsTime + 1 || (!launch->userInput.IsStickMoved() && !input.Pressed(button))) return;
        HideGuideTips();
        return Hold(false);
    }
    if (IsReleased(input, button)) {
        needsButton = false;
        CallScreen(&GuideLayer::HideTips);
    }
    const bool isMoveTo = event->type == RecorderEventType::MoveTo;
    const bool hasWonBall = event->type == RecorderEventType::FreeControl && !success && HasWonBall(match);
    const bool isDone = hasWonBall || (isMoveTo && HasArrived(*event, match));
    if (!isDone && !IsPhaseOver(*event, match)) return;
    success |= hasWonBall;
    EndFreePhase();
    if (isMoveTo && !isDone) return RepeatRecord(match);
    if (event->type == RecorderEventType::Goal && match.constants.isTraining) return UpdateTraining(match);
    UpdateNextEvent(match);
    BeginNext(match);
}

void MatchRecorder::RepeatRecord(Match& match)
{
    nextRecord = record->id;
    UpdateNextRecord(match);
}

/// True once the user's team has kept the ball for a second.
bool MatchRecorder::HasWonBall(const Match& match)
{
    constexpr int32_t kSafeMs = 1000;
    return match.data.State().roundPossessionMs[match.UserSide()] > kSafeMs;
}

bool MatchRecorder::HasArrived(const TutorialEvent& event, const Match& match)
{
    constexpr int64_t kNear = 15000; // 1.5 m
    const MatchPlayer* owner = match.BallOwner();
    return owner && owner->TeamIndex() == match.UserSide() &&
           IntVector3::Distance(owner->Position(), event.target) < kNear;
}

/// True if the time is up, or the user's team has lost the ball or, in a MoveTo event, brought it too close to a goal
/// line.
bool MatchRecorder::IsPhaseOver(const TutorialEvent& event, const Match& match) const
{
    // The recency falls from 1 to 0 in the second after a touch. So the ball counts as lost 0.9 s after the opponents'
    // last touch, unless the user's team has won it back by then.
    constexpr SFix kMaxRecency = SFix::FromRatio(1, 10);
    const uint64_t now = match.ShownClock();
    const bool isMoveTo = event.type == RecorderEventType::MoveTo;
    const bool isBeyond = std::abs(match.ball.CurrentPos().x) > GameDefines::pitchHalfWL - GameDefines::boxHalfHL;
    if (isMoveTo && (isBeyond || (preEventTime < nextEventTime && nextEventTime <= now))) return true;
    const int32_t last = match.LastTouchTeamIndex();
    const bool hadBall = success || event.type != RecorderEventType::FreeControl;
    const bool isLost =
        hadBall && last >= 0 && last != match.UserSide() && match.LastTouchRecency(1000, false) < kMaxRecency;
    return isLost || ToMatchTime(event.phaseEnd) <= now;
}

/// Called in a training session instead of a restart. Repeats the record, continues with the next event or record, or
/// shows how the exercise went.
void MatchRecorder::PrepareTraining(Match& match)
{
    if (playback && match.ShownClock() == 0) return match.SetBallInPlay(); // the kick-off with which a record begins
    EndFreePhase();
    const TutorialEvent* event = Event();
    if (event && event->type == RecorderEventType::MoveTo) return RepeatRecord(match);
    const bool hasFailed = event && event->type == RecorderEventType::Goal && !success;
    GiveMatchToUser(match);
    if (!record || nextRecord.empty() || hasFailed) return UpdateTraining(match);
    UpdateNextEvent(match);
    BeginNext(match);
}

void MatchRecorder::UpdateTraining(Match& match)
{
    BeginGuide(match);
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(true);
    CallScreen(&GuideLayer::ShowUIBg);
    After(0.5, &MatchRecorder::ShowPerformance);
}

/// Shows how the last exercise went, or the choice of exercises if there is nothing to say.
void MatchRecorder::ShowPerformance(Match& match)
{
    match.ClearBallInPlay();
    if (success && lastExercise >= 0) doneExercises |= 1 << lastExercise;
    const std::string key = record ? record->performance[success ? 0 : 1] : "";
    if (key.empty()) return ShowChoice(match);
    CallScreen(&GuideLayer::ShowGuideFinish, success, TextOf(key));
}

/// Shows the choice of exercises. Selects the last one, or the next if the last one has been completed.
void MatchRecorder::ShowChoice(Match&)
{
    const bool isDone = lastExercise >= 0 && doneExercises >> lastExercise & 1;
    CallScreen(&GuideLayer::ShowGuideChoice, doneExercises, lastExercise + isDone);
}

void MatchRecorder::Train(Match& match, int32_t exercise)
{
    const std::string& id = process->exercises[exercise].record;
    if (id == TutorialProcess::kLeave) return GetEngine().facade->SendMessageCommand("MatchEndWithoutResult");
    lastExercise = exercise;
    record = process->Find(id);
    StartPlay(match);
}

} // namespace drevan
