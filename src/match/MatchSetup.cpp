// Set pieces, restarts and what comes in from outside between two batches of ticks.

#include "data/MatchData.h"
#include "match/Match.h"
#include "math/FixMath.h"

namespace drevan {

void Match::BeginSetPiece(SetPieceType kind)
{
    state.SetPieceType = kind;
    state.IsSetPieceRunning = true;
    NotifyScripts(11);
    events.Dispatch({.trigger = SkillTrigger::SetPiece});
    if (kind == SetPieceType::Corner) outbox.Send(StickFixed{true});

    const IntVector3 spot = ball.CurrentPos();
    IntVector3 aim;
    if (kind == SetPieceType::FreeKick || kind == SetPieceType::Penalty) {
        aim = BallOwner()->Position().x < spot.x ? IntVector3::AxisX : IntVector3::NegAxisX;
    } else if (kind == SetPieceType::Corner) {
        const SVector3 inward{-5 * FixMath::SignNonZeroL(spot.x), -15 * FixMath::SignNonZeroL(spot.y), 0};
        aim = IntVector3::FromSVector3(inward.GetNormalized());
    }
    if (aim != IntVector3()) outbox.Send(FirstAim{BallOwner()->TeamIndex(), aim});
}

void Match::EndSetPiece()
{
    state.IsSetPieceRunning = false;
    state.LastRestartTime = state.SimTime;
    NotifyScripts(12);
    if (state.SetPieceType == SetPieceType::Corner) outbox.Send(StickFixed{false});
}

void Match::ResetSituation(IntVector3 ballPosition)
{
    state.ForcedBallOwner = state.AssistCandidate = state.GoalScorer = state.PreviousBallOwner = kNobody;
    state.IsGoalScored = state.GoalDetected = false;
    state.PerceptionsDropped = state.PerceptionCount;
    state.LastTouchTeamByIntent = {-1, -1, -1, -1};
    state.LastTouchTeamIndex = state.PossessingSide = state.AttackingSide = -1;
    state.TerritoryWindow.Clear();
    state.TerritorySum = state.PressureMeter = 0;
    state.LastRestartTime = 0;
    state.BallPosition = {};

    ball.ResetSituation(ballPosition);
    for (const auto& team : teams)
        team->ResetState(ballPosition);
    data.ResetSituation();
    events.ResetTickPhase();
    outbox.Send(ShotUnderWay{false});

    state.SaveCredit = {};
    state.TimeSinceGoal = 0;
    StopSlowMotion();
}

bool Match::IsStoppedExceptThrowIn() const
{
    return !IsOpenPlay() && referee.State().setPieceType != SetPieceType::ThrowIn;
}

bool Match::IsAwaitingRestart() const
{
    const RefereeState& restart = referee.State();
    const bool hasCard = restart.foul.level == 2 || restart.foul.level == 3;
    return !state.IsBallInPlay && restart.active && hasCard && restart.stopTime + 1000 < state.SimTime &&
           state.SimTime < restart.resumeTime;
}

void Match::AttachUserInputs()
{
    for (const auto& team : teams)
        team->ReleaseUserControl(true);
    if (isLockstep) {
        AttachInputDevice(0, 1);
        AttachInputDevice(1, 2);
    } else {
        AttachInputDevice(constants.userSide, 0);
    }
}

void Match::AttachInputDevice(int32_t side, int32_t device)
{
    teams[side]->AddUserControl(device, UserSlotColor::Blue);
}

bool Match::TryPauseAtHalfTime()
{
    constexpr int32_t kHalfTimePause = 3;
    if (state.PlayingTime >= GameDefines::kSecondHalfTime) return false;
    // Both are read, and in one order, so that two clients use up the same requests.
    const int32_t first = teams[0]->GetTeamData().GetPauseApplyCount();
    const int32_t second = teams[1]->GetTeamData().GetPauseApplyCount();
    if (first < 1 && second < 1) return false;
    wantsPause = true;
    outbox.Send(PauseShown{kHalfTimePause});
    NotifyScripts(1);
    return true;
}

void Match::CheckMatchEnd()
{
    const bool isDue = data.matchEndTimems != 0 && state.SimTime >= data.matchEndTimems;
    if (!isDue || data.matchEndType == MatchEndType::MatchEnd) return;
    data.matchEndTimems = 0;
    outbox.Send(MatchEnded{data.matchEndType});
}

void Match::GameOver(MatchEndType type)
{
    state.IsGameOver = true;
    uint64_t time = state.ShownClock;
    if (type == MatchEndType::MatchEnd) time = std::max(time, GameDefines::kSecondHalfTime); // a match lasts 90 minutes
    data.GameOver(constants.userSide, type, time);
}

} // namespace drevan
