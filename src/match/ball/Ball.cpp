/*
 * Moves the ball tick by tick and keeps a prediction of its path. As long as the ball follows that
 * path, Fly only shifts the prediction and adds one step at the end; a touch, a placement or a
 * bounce off an obstacle makes it compute the path anew. In the prediction, index 0 is the start
 * of the tick and index 1 the position after it. Process then records the new position for the
 * running averages, which SetPosition restarts.
 */
#include "match/ball/Ball.h"

#include "data/MatchData.h"
#include "match/ai/Kicks.h"
#include "match/Match.h"
#include "math/FixMath.h"

namespace drevan {

using BallFlight::kStepMs;

void Ball::Process()
{
    const bool isHeld = match.ForcedBallOwner();
    // Shots are judged only in ticks where the ball has followed its prediction. A held ball
    // doesn't fly at all.
    if (!isHeld && Fly(false)) DetectShotOnGoal();
    RecordPosition(state.now.position);
    ExpireTouchRights();
}

/// Moves the ball by one step. Returns whether it has followed the earlier prediction.
bool Ball::Fly(bool needsNewPrediction)
{
    if (state.now.position == state.predictedPositions[0])
        needsNewPrediction = true; // it has been placed there, or is at rest
    state.predictedPositions[0] = state.now.position;

    BallFlight::Obstacles obstacles{.isGoal = match.State().goalDetected};
    BallFlight::Step(state.now, &obstacles);
    state.rotation = BallFlight::Turned(state.rotation, state.now.spin);
    state.touchesNet = obstacles.touchedNet;
    state.predictedPositions[1] = state.now.position;

    // PredictPath steps without obstacles, so a bounce off one makes the old path wrong.
    if (needsNewPrediction || obstacles.hasBounced) {
        PredictPath();
        return false;
    }
    ExtendPrediction();
    return true;
}

void Ball::PredictPath()
{
    state.landings.clear();
    state.endsHigh = false;
    state.end = state.now;
    RecordLanding(1);
    BallMotion last, beforeLast;
    auto& positions = state.predictedPositions;
    for (int32_t i = 2; i < BallState::kSteps; ++i) {
        beforeLast = std::exchange(last, state.end);
        BallFlight::Step(state.end);
        positions[i] = state.end.position;
        RecordLanding(i);
        if (state.end != beforeLast) continue;
        // A ball at rest alternates between the same two states.
        for (int32_t rest = i + 1; rest < BallState::kSteps; ++rest)
            positions[rest] = positions[rest - 2];
        // `end` must match the last index, 299. If the rest is found at i = 10, index 299 has the
        // other parity, so the state before it is the right one; at i = 11, `end` already fits.
        if ((BallState::kSteps - i) % 2 == 0) state.end = last;
        break;
    }
}

void Ball::ExtendPrediction()
{
    auto& positions = state.predictedPositions;
    // Fly has already set indices 0 and 1, so the shift starts at index 2.
    std::copy(positions.begin() + 3, positions.end(), positions.begin() + 2);
    for (BallState::Landing& landing : state.landings)
        landing.ms -= kStepMs;
    if (!state.landings.empty() && state.landings.front().ms <= 0) state.landings.erase(state.landings.begin());

    BallFlight::Step(state.end);
    positions.back() = state.end.position;
    RecordLanding(BallState::kSteps - 1);
}

/// Records a landing, but only if the ball comes down from a height of more than 3 m.
void Ball::RecordLanding(int32_t step)
{
    const IntVector3 position = state.end.position;
    if (position.z > 30000) {
        state.endsHigh = true;
    } else if (state.endsHigh && position.z < BallFlight::kGroundHeight) {
        // The ball must rise above 3 m again before another landing counts, so rolling on adds
        // none.
        state.endsHigh = false;
        state.landings.push_back({position.Flat(), step * kStepMs});
        state.wasHigh = true;
    }
}

void Ball::DetectShotOnGoal()
{
    const int32_t goal = match.LastTouchTeam().AttackSide();
    const auto& positions = state.predictedPositions;
    if (!match.IsBallInPlay() || positions[0].x * goal <= GameDefines::pitchHalfWL - GameDefines::boxWidthL) return;
    const int64_t behindLine = GameDefines::pitchHalfWL + GameDefines::kGoalLineOffset;
    const auto crossesLine = [behindLine](IntVector3 from, IntVector3 to) {
        return std::abs(from.x) < behindLine && std::abs(to.x) > behindLine;
    };
    // The search ends before the last position, so "not found" is end() - 1 here, not end().
    if (std::adjacent_find(positions.begin() + 1, positions.end() - 1, crossesLine) == positions.end() - 1) return;
    if (!AiEvaluator::BallHeadingToGoal(positions[0], state.now.position, goal)) return;

    MatchPlayer* shooter = match.LastToucher();
    if (!shooter || !match.data.ShotForGoalJudge(shooter->TeamIndex(), true)) return;
    shooter->RecordShotOnGoal();
    match.StartSaveCredit(*shooter);
}

void Ball::RecordPosition(IntVector3 position)
{
    auto& past = state.pastPositions;
    for (size_t i = 0; i < BallState::kWindows.size(); ++i) {
        const uint32_t window = BallState::kWindows[i];
        // The oldest position must be subtracted before the new one is stored. For the window of
        // 400, the size of the buffer, both use the same slot.
        if (state.pastCount >= window) state.pastSums[i] -= past[(state.pastCount - window) % past.size()];
        state.pastSums[i] += position;
    }
    past[state.pastCount++ % past.size()] = position;
}

IntVector3 Ball::GetAveragePosition(uint32_t ms) const
{
    const auto& windows = BallState::kWindows;
    // 700 ms picks the window of 100 ticks, or 1 s. Anything above 4 s falls back to the last
    // window.
    const size_t i = std::lower_bound(windows.begin(), windows.end() - 1, ms,
                                      [](uint32_t window, uint32_t wanted) { return window * kStepMs < wanted; }) -
                     windows.begin();
    // Soon after a placement there are fewer positions than the window, so the sum is divided by
    // the actual count.
    return state.pastSums[i] / std::min(state.pastCount, windows[i]);
}

void Ball::Touch(IntVector3 velocity, PlayerAction action, MatchPlayer* player)
{
    // This comes before Fly because it clears wasHigh, which the new prediction may set again.
    OnTouch(action, player);
    state.now.position = CurrentPos(); // the touch replaces the step of this tick
    state.now.velocity = velocity;
    Fly(true);
}

void Ball::Hold(IntVector3 position, PlayerAction action, MatchPlayer& player)
{
    OnTouch(action, &player);
    // The spin must be reset first, since SetPosition copies the whole motion into `end`.
    state.now.spin = IntQuaternion::Identity;
    SetPosition(position);
}

void Ball::OnTouch(PlayerAction action, MatchPlayer* player)
{
    state.lastTouchAction = action;
    state.wasHigh = false;
    if (action != PlayerAction::Shot) state.isFK = false;
    for (int32_t side = 0; side < 2; ++side)
        match.TeamAt(side).DamageToKeeper().OnTouch(IndexOf(player));
    // The match must still name the previous toucher at this point, or a change of player would go
    // unnoticed.
    if (MatchPlayer* last = match.LastToucher(); last && last != player)
        match.data.ShotForGoalJudge(last->TeamIndex(), false);
    for (int32_t side = 0; side < 2; ++side) {
        match.TeamAt(side).SetPassReceiver(nullptr);
        match.TeamAt(side).SetShortPassTarget(nullptr);
    }
    ResetModelPower();
    ClearAddSkill();
}

void Ball::SetRotation(SFix x, SFix y, SFix z, SFix weight)
{
    using BallFlight::SpinAbout;
    // One tick is a hundredth of a second, so 5 rad/s become a turn of 0.05 rad per tick.
    const IntQuaternion target = SpinAbout(SVector3::SVm100, x / 100) * SpinAbout(SVector3::SV010, y / 100) *
                                 SpinAbout(SVector3::SV001, z / 100);
    state.now.spin = state.now.spin.Slerp(target, weight);
}

void Ball::SetPosition(IntVector3 position)
{
    state.now.position = position;
    state.now.velocity = {};
    state.end = state.now;
    // With index 0 equal to the current position, the next Fly predicts the path anew.
    state.predictedPositions.fill(position);
    state.landings.clear();
    state.endsHigh = false;

    state.pastPositions[0] = position;
    // The history restarts with this one position, so averages don't mix in places from before the
    // move.
    state.pastCount = 1;
    state.pastSums.fill(position);
}

void Ball::ResetSituation(IntVector3 groundPoint)
{
    // Clearing comes first, as it would wipe out the position set below.
    state = {};
    SetPosition(groundPoint + IntVector3(0, 0, BallFlight::kGroundHeight));
}

} // namespace drevan
