// How soon a footballer can play the ball.

#include "match/ai/Interception.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

void MatchPlayer::UpdateBallReach()
{
    state.previousBallReachTime = state.ballReachTime;
    SetReachTimes(RoughReachTime());
    ScanBallReach();
    if (IsAnimTouchPending()) {
        const uint64_t untilTouch = CurrentPlan().speedChangeTime - match.SimTime();
        SetReachTimes(std::min<uint64_t>(state.ballReachTime, untilTouch));
    }
    constexpr uint32_t kCloseMs = 80;
    if (state.ballReachTime < kCloseMs) {
        const int64_t distance = IntVector3::Distance(PositionIn(kCloseMs), match.ball.PredictL(kCloseMs).Flat());
        SetReachTimes(SFix::ToUInt(FixMath::InverseLerpToSFix(distance, 0, 6000) * kCloseMs));
    }
    UpdateReachFlags();
}

void MatchPlayer::SetReachTimes(uint32_t ms) { state.ballReachTime = state.ballAtReachTime = state.arrivalTime = ms; }

/// Estimates the time for a ball that the player can't reach within the 3 s for which its flight is predicted.
uint32_t MatchPlayer::RoughReachTime() const
{
    const int64_t distance = IntVector3::Distance(match.ball.PredictL(2990).Flat(), PositionIn(200));
    const int64_t ms = (WrapInt(distance) * 1000 / (3 * TopSpeedInt() / 4)).value; // abilities can lower the speed to 0
    return static_cast<uint32_t>(std::max<int64_t>(3000, ms));
}

/// Returns how long the player needs at least before he can go for the ball, in ms.
uint32_t MatchPlayer::ReactionToBall() const
{
    if (IsKick(CurrentAction()) && !IsAnimTouchPending()) return 300;
    const MatchPlayer* toucher = match.LastToucher();
    if (!toucher || &toucher->team == &team || team.IsLocalTeam()) return 0;
    return SFix::ToUInt(200 + SFix::Clamp(1 - match.GetDifficulty(), 0, 1) * 500);
}

/// Searches for the time at which the player reaches the ball: first in large steps, then in small ones from the last
/// time at which he would be late.
void MatchPlayer::ScanBallReach()
{
    constexpr uint32_t kFineStep = 10;
    const IntVector3 position = Position(), velocity = Velocity();
    const int64_t topSpeed = TopSpeedInt();
    const int64_t headHeight = SFix::ToLong(data.Height / 100 * 10000);
    const bool isActivePlayer = &team.ActivePlayer() == this;
    const auto coarseStep = [](int64_t distance) {
        const int32_t step = SFix::ToInt(SFix::Round(SFix(distance + 2000) / 500000 * 1000));
        return std::clamp(step, 10, 500) / 10 * 10;
    };

    // Skips the costly InterceptTime() while the player would be 0.4 s late even at full speed. If that function ever
    // allows people more time than this, the margin has to grow.
    constexpr int64_t kTouchRadius = 9000, kMarginMs = 400;
    const int64_t fastest = std::max(topSpeed, velocity.Length());

    int64_t distance = 0;
    uint32_t lastMiss = 0;
    bool isFine = false;
    for (uint32_t ms = ReactionToBall(); ms < 3000; ms = lastMiss + (isFine ? kFineStep : coarseStep(distance))) {
        const IntVector3 ball = match.ball.PredictL(ms);
        distance = IntVector3::Distance(position, ball.Flat());
        if (ball.z >= headHeight || distance > kTouchRadius + fastest * (ms + kMarginMs) / 1000) {
            lastMiss = ms;
            continue;
        }
        const AiEvaluator::InterceptTimes times =
            AiEvaluator::InterceptTime(position, velocity, ball.Flat(), topSpeed, isActivePlayer, ms);
        if (times.challengeMs <= ms) state.ballAtReachTime = std::min(state.ballAtReachTime, ms);
        if (times.controlMs > ms) {
            lastMiss = ms;
        } else if (!isFine) {
            isFine = true;
        } else {
            state.arrivalTime = times.controlMs;
            state.ballReachTime = ms;
            if (IsCaughtOut()) state.ballReachTime += 600;
            return;
        }
    }
}

/// Returns whether the player is slow to chase a ball that his team has lost, because defending isn't his job.
bool MatchPlayer::IsCaughtOut() const
{
    return !team.HasBallInReach() && team.Momentum() < 0.6_fix && GetFormationEntry().role > PlayerRole::DM;
}

void MatchPlayer::UpdateReachFlags()
{
    const bool hasKicked = IsKick(CurrentAction()) && !IsAnimTouchPending();
    const MatchTeam& opponents = team.Opponent();
    state.hasBallInReach = !hasKicked && AiEvaluator::BallInReach(match.ball, *this);
    state.isFasterThanOpponents =
        state.hasBallInReach && state.ballReachTime < static_cast<uint32_t>(opponents.BestBallReachTime());
    state.hasSoleBallReach = state.hasBallInReach && !opponents.HasBallInReach();

    const MatchPlayer* holder = match.ForcedBallOwner();
    if (!holder) return;
    state.hasBallInReach = state.isFasterThanOpponents = state.hasSoleBallReach = holder == this;
    if (holder == this) state.ballReachTime = state.ballAtReachTime = state.reachLock = 1;
}

int64_t MatchPlayer::EffectiveBallReachTime() const
{
    return FixMath::Clamp(state.reachLock, state.ballReachTime, 1000000);
}

bool MatchPlayer::IsHighBallAtReach() const
{
    return &team.ActivePlayer() == this &&
           match.ball.PredictL(state.ballReachTime).z > (data.Height - 20) * 10000 / 100;
}

bool MatchPlayer::IsLateForBall(bool useTeamRatio) const
{
    if (useTeamRatio && team.BallReachRatio() < 1) return true;
    return SFix(state.ballAtReachTime) * 1.7_fix + 800 < state.ballReachTime;
}

void MatchPlayer::RegisterTouch(const AnimationPlan* plan, TouchIntent intent)
{
    state.lastTouchTime = match.SimTime();
    state.lastTouchIntent = intent;
    state.lastTouchAction = plan ? plan->action : PlayerAction::None;
    // A ball in the hands is touched in every tick, so only its first contact counts.
    if (!plan || (match.ForcedBallOwner() == this && plan->frame != plan->contactFrame)) return;
    switch (plan->action) {
    case PlayerAction::CrossPass:
    case PlayerAction::ThroughPass:
    case PlayerAction::HighPass:
    case PlayerAction::ShortPass: RecordPass(); break;
    case PlayerAction::BallControl:
    case PlayerAction::Trap: state.lastControlTime = match.SimTime(); break;
    default: break;
    }
}

void MatchPlayer::StartBallPerceptionOffset(IntVector3 offset)
{
    state.ballPerceptionOffset = offset;
    state.reactionDelay = ai.ReactionDelayMs();
}

} // namespace drevan
