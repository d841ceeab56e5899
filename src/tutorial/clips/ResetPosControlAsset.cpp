/*
 * Checks the match while the clip runs, and either lets the timeline go on or restarts the step.
 * OnStart gathers the settings into a Task, OnFrame queues Task::Check with Launch, and Check ends
 * in success, in RestartStep or in waiting for a later check. The Task is shared because a queued
 * check can still run after the clip has stopped.
 */
#include "tutorial/clips/ResetPosControlAsset.h"

#include "driver/Launch.h"
#include "match/Match.h"
#include "tutorial/clips/FindOptional.h"
#include "tutorial/clips/MatchFade.h"
#include "tutorial/TutorialTimeline.h"

namespace drevan {

struct ResetPosControlAsset::Task {
    void Check(Match& match);
    void RestartStep();

    int32_t frame;
    TutorialPlacement checkType;
    engine::Handle<stage::Director> director;
    engine::Handle<MatchFade> fade;
    bool isDone = false;
    bool isWaiting = false; ///< a check is due at the next hand-over
};

namespace {

// The bounds are inclusive and differ along x: a ball at x = 400000 is inside, one at x = -300001
// is outside.
bool IsInPracticeArea(IntVector3 ball) { return ball.x >= -300000 && ball.x <= 400000 && std::abs(ball.y) <= 300000; }

/// Returns the action that the user has to play.
PlayerAction ActionOf(TutorialPlacement checkType)
{
    switch (checkType) {
    case TutorialPlacement::ShortPass: return PlayerAction::ShortPass;
    case TutorialPlacement::LongPass: return PlayerAction::ThroughPass;
    case TutorialPlacement::HighPass: return PlayerAction::HighPass;
    case TutorialPlacement::Shoot: return PlayerAction::Shot;
    default: return PlayerAction::None;
    }
}

TutorialTimeline* TutorialOf(const engine::Handle<stage::Director>& director)
{
    return director ? director->Object().GetComponent<TutorialTimeline>() : nullptr;
}

} // namespace

void ResetPosControlAsset::OnStart(const Moment& now)
{
    engine::SceneObject* fading = FindOptional(now.director, fadeTrans);
    task = std::make_shared<Task>(
        Task{frame, checkType, FindDirector(now.director, pd), fading ? fading->GetComponent<MatchFade>() : nullptr});
    // Clears what an earlier success or a MatchFade has left set, so that PauseControlAsset can
    // stop the timeline again.
    if (auto* tutorial = TutorialOf(task->director)) tutorial->disablePauseForOnce = false;
}

void ResetPosControlAsset::OnFrame(const Moment&)
{
    Launch* launch = Launch::Instance();
    // The exchange comes last, so the flag is raised only if a check is really queued, and no
    // second one is queued before the first has run.
    if (!launch || frame == kDoNothing || task->isDone || std::exchange(task->isWaiting, true)) return;
    launch->Do([task = task](Match& match) {
        task->isWaiting = false;
        // OnStop may have set isDone since this check was queued.
        if (!task->isDone) task->Check(match);
    });
}

void ResetPosControlAsset::OnStop(const Moment&) { task->isDone = true; }

void ResetPosControlAsset::Task::Check(Match& match)
{
    // This path doesn't set isDone, so the placing is repeated until the clip stops.
    if (frame == kPlaceAlways) return match.referee.PlaceForTutorial(checkType);
    if (fade && fade->IsFading()) return; // the step is already being restarted
    if (checkType == TutorialPlacement::Position) {
        if (!IsInPracticeArea(match.ball.CurrentPos())) RestartStep();
        return;
    }
    const MatchPlayer* owner = match.BallOwner();
    const PlayerAction action = owner ? owner->CurrentAction() : PlayerAction::None;
    if (action == PlayerAction::Movement || action == PlayerAction::BallControl) return; // the user hasn't kicked yet
    // A ball without an owner counts as None and restarts the step. With LongPass, for example,
    // Movement waits, ThroughPass succeeds and HighPass restarts.
    if (action == PlayerAction::None || action != ActionOf(checkType)) return RestartStep();
    isDone = true;
    if (director) director->speed = 1;
    if (auto* tutorial = TutorialOf(director)) tutorial->disablePauseForOnce = true;
}

void ResetPosControlAsset::Task::RestartStep()
{
    // If either is missing, nothing happens and a later frame checks again.
    if (fade && director) fade->StartFade(*director, frame, checkType);
}

} // namespace drevan
