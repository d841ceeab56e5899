// The beginning and end of set pieces, and the state of a match at a restart.

#include "data/MatchData.h"
#include "match/Match.h"

namespace drevan {

// Records the kind and the running flag before it sends anything, so that readers of the state
// already find the set piece there. A free kick, penalty or corner needs a ball owner, because the
// first aim is addressed to his side.
void Match::BeginSetPiece(SetPieceType kind)
{
    state.setPieceType = kind;
    state.isSetPieceRunning = true;
    NotifyScripts(ScriptEvent::kSetPieceBegun);
    outbox.Send(SetPieceBegun{});
    if (kind == SetPieceType::Corner) outbox.Send(StickFixed{true});

    const IntVector3 spot = ball.CurrentPos();
    IntVector3 aim;
    if (kind == SetPieceType::FreeKick || kind == SetPieceType::Penalty) {
        // The minus sign turns the direction of the own goal into that of the goal under attack.
        // Multiplying before dividing keeps integer division from losing the fraction.
        const IntVector3 goal = BallOwner()->GetTeam().OwnGoalVector() * GameDefines::pitchHalfWL / -10000;
        aim = (goal - spot).Flat().NormalizedOr({});
    } else if (kind == SetPieceType::Corner) {
        // Points away from the corner where the ball lies, three times as far along y as along x:
        // for a spot with positive x and negative y it is (-5, 15, 0).
        const SVector3 inward{-5 * FixMath::SignNonZeroL(spot.x), -15 * FixMath::SignNonZeroL(spot.y), 0};
        aim = IntVector3::FromSVector3(inward.GetNormalized());
    }
    // A zero aim, as when the ball lies exactly at the goal's centre, has no direction and isn't
    // sent.
    if (aim != IntVector3()) outbox.Send(FirstAim{BallOwner()->TeamIndex(), aim});
    // The exchange clears the request, so one request records one set piece.
    if (std::exchange(inputs.recordsNextSetPiece, false)) outbox.Send(RecorderCalled{RecorderCalled::For::Recording});
}

void Match::EndSetPiece()
{
    state.isSetPieceRunning = false;
    state.lastRestartTime = state.simTime;
    NotifyScripts(ScriptEvent::kSetPieceOver);
    if (state.setPieceType == SetPieceType::Corner) outbox.Send(StickFixed{false});
}

void Match::ResetSituation(IntVector3 ballPosition)
{
    state.forcedBallOwner = state.assistCandidate = state.goalScorer = state.previousBallOwner = kNobody;
    state.isGoalScored = state.goalDetected = false;
    // Counts all perceptions up to now as dropped without touching the list itself.
    state.perceptionsDropped = state.perceptionCount;
    state.lastTouchTeamByIntent = {-1, -1, -1, -1};
    state.lastTouchTeamIndex = state.possessingSide = state.attackingSide = -1;
    state.territoryWindow.Clear();
    state.territorySum = state.pressureMeter = 0;
    state.lastRestartTime = 0;
    state.ballPosition = {};

    ball.ResetSituation(ballPosition);
    for (const auto& team : teams)
        team->ResetState(ballPosition);
    data.ResetSituation();
    events.ResetTickPhase();

    state.saveCredit = {};
    state.timeSinceGoal = 0;
    StopSlowMotion();
}

bool Match::IsStoppedExceptThrowIn() const
{
    return !IsOpenPlay() && referee.State().setPieceType != SetPieceType::ThrowIn;
}

bool Match::IsAwaitingRestart() const
{
    const RefereeState& restart = referee.State();
    const bool hasCard = restart.foul.level >= FoulRecord::Yellow;
    // Both limits are exclusive: with stopTime 5000 and resumeTime 9000, this holds from 6001 to
    // 8999.
    return !state.isBallInPlay && restart.active && hasCard && restart.stopTime + 1000 < state.simTime &&
           state.simTime < restart.resumeTime;
}

} // namespace drevan
