// How a MatchRecorder lets its user play himself, and train.

#include "driver/Launch.h"
#include "match/Match.h"
#include "presentation/CameraFollow.h"
#include "tutorial/MatchRecorder.h"

namespace drevan {

void MatchRecorder::BeginFreePhase(const TutorialEvent& event)
{
    if (event.type == RecorderEventType::MoveTo) {
        constexpr float kMetre = 10000, kHeight = 0.2f;
        Show(&GuideLayer::ShowTargetArrow, engine::Vector3{event.target.x / kMetre, kHeight, event.target.y / kMetre},
             0.0f);
    }
    if (event.text.empty()) return;
    Show(&GuideLayer::ShowGuideTips, TextOf(event.text));
    guideTipsTime = Now();
    Hold(true);
}

void MatchRecorder::EndFreePhase()
{
    guideTipsTime = 0;
    Show(&GuideLayer::HideGuideTips);
    Show(&GuideLayer::HideTargetArrow);
}

void MatchRecorder::ProcessDefault(Match& match)
{
    const TutorialEvent* event = Event();
    if (!event || !event->IsFreePhase()) return;
    if (guideTipsTime != 0) { // it begins when he runs
        if (Now() <= guideTipsTime + 1 || match.LocalInput().direction == IntVector3()) return;
        guideTipsTime = 0;
        Show(&GuideLayer::HideGuideTips);
        return Hold(false);
    }
    const bool isWay = event->type == RecorderEventType::MoveTo;
    const bool hasArrived = isWay && HasArrived(*event, match);
    if (!hasArrived && !IsPhaseOver(*event, match)) return;
    EndFreePhase();
    if (isWay && !hasArrived) return StartPlay(match); // he tries again
    if (event->type == RecorderEventType::Goal && match.constants.isTraining) return UpdateTraining(match);
    UpdateNextEvent(match);
    GoOn(match);
}

bool MatchRecorder::HasArrived(const TutorialEvent& event, const Match& match)
{
    constexpr int64_t kNear = 15000;
    const MatchPlayer* owner = match.BallOwner();
    return owner && owner->TeamIndex() == match.UserSide() &&
           IntVector3::Distance(owner->Position(), event.target) < kNear;
}

/// His time is over, or he has lost the ball.
bool MatchRecorder::IsPhaseOver(const TutorialEvent& event, const Match& match) const
{
    constexpr SFix kJustTouched = SFix::FromRatio(1, 10);
    const uint64_t now = match.ShownClock();
    const bool isWay = event.type == RecorderEventType::MoveTo;
    const bool isBeyond = std::abs(match.ball.CurrentPos().x) > GameDefines::pitchHalfWL - GameDefines::boxHalfHL;
    if (isWay && (isBeyond || (preEventTime < nextEventTime && nextEventTime <= now))) return true;
    const int32_t last = match.LastTouchTeamIndex();
    const bool isLost = last >= 0 && last != match.UserSide() && match.LastTouchRecency(1000, false) < kJustTouched;
    return isLost || ToMatchTime(event.timeOut) <= now;
}

/// A restart is due; none is taken while he trains.
void MatchRecorder::PrepareTraining(Match& match)
{
    if (playback && match.ShownClock() == 0) return match.SetBallInPlay(); // the kick-off of a record
    EndFreePhase();
    const TutorialEvent* event = Event();
    if (event && event->type == RecorderEventType::MoveTo) return StartPlay(match); // he tries again
    const bool hasFailed = event && event->type == RecorderEventType::Goal && !success;
    GiveMatchToUser(match);
    if (!record || nextRecord.empty() || hasFailed) return UpdateTraining(match);
    UpdateNextEvent(match);
    GoOn(match);
}

void MatchRecorder::UpdateTraining(Match& match)
{
    BeginGuide(match);
    if (auto* camera = CameraFollow::Instance()) camera->SetStop(true);
    Show(&GuideLayer::ShowUIBg);
    After(0.5, &MatchRecorder::ShowPerformance);
}

/// How it went, if he has trained already.
void MatchRecorder::ShowPerformance(Match& match)
{
    match.ClearBallInPlay();
    if (success && lastExercise >= 0) doneExercises |= 1 << lastExercise;
    const std::string key = record ? record->performance[success ? 0 : 1] : "";
    if (key.empty()) return ShowChoice(match);
    Show(&GuideLayer::ShowGuideFinish, success, TextOf(key));
}

void MatchRecorder::ShowChoice(Match&) { Show(&GuideLayer::ShowGuideChoice, doneExercises, lastExercise); }

void MatchRecorder::Train(Match& match, int32_t exercise)
{
    const std::string& id = process->exercises[exercise].record;
    if (id == TutorialProcess::kLeave) return launch->EndMatch(MatchEndType::MatchEnd);
    lastExercise = exercise;
    record = process->Find(id);
    StartPlay(match);
}

} // namespace drevan
