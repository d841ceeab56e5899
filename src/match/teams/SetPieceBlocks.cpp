#include "match/teams/SetPieceBlocks.h"

#include "data/GameDefines.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

using AiEvaluator::FormationBlock;

constexpr SFix Tenths(int32_t n) { return SFix::FromRatio(n, 10); }
constexpr SFix Percent(int32_t n) { return SFix::FromRatio(n, 100); }

/// Half the pitch, and shares of it and of other lengths.
int64_t Length() { return GameDefines::pitchHalfWL; }
int64_t Width() { return GameDefines::pitchHalfHL; }
int64_t Share(int64_t length, SFix share) { return SFix::ToLong(SFix(length) * share); }
int64_t Within(int64_t x, int64_t limit) { return FixMath::Clamp(x, -limit, limit); }

FormationBlock GoalKick(const Restart& restart)
{
    const int64_t ownGoal = restart.ownGoalSide * Length();
    return {
        .xMin = Share(ownGoal, restart.isOurs ? SFix::kDotSix : SFix::kDotThree),
        .xMax = Share(ownGoal, restart.isOurs ? -SFix::kDotOne : -SFix::kDotThree),
        .yMin = Share(-Width(), SFix::kDotSeven),
        .yMax = Share(Width(), SFix::kDotSeven),
    };
}

/// Slides up and down the pitch with the ball.
FormationBlock FreeKick(const Restart& restart)
{
    const int64_t ownGoal = restart.ownGoalSide * Length();
    // 0 with the ball on the own goal line, 1 on the other one
    const SFix advance = SFix::Clamp(SFix(restart.ball.x * -restart.ownGoalSide) / Length(), -1, 1) / 2 + SFix::kHalf;
    FormationBlock block = {
        .yMin = -7 * Width() / 10, .yMax = 7 * Width() / 10, .microFocus = restart.ball, .microStrength = Tenths(4)};
    if (restart.isOurs) {
        block.xMin = Within(Share(ownGoal, Tenths(7) - advance * Tenths(7)), Length());
        block.xMax = Within(Share(ownGoal, -Tenths(1) - advance * Tenths(7)), Length());
        block.focusX = Within(restart.ball.x - 100000 * restart.ownGoalSide, Length());
        block.focusXStrength = SFix::kHalf + advance * 2 / 10;
        block.focusY = restart.ball.y * 4 / 10;
        block.focusYStrength = Tenths(6) + advance * 2 / 10;
    } else {
        block.xMin = Within(Share(ownGoal, 1 - advance * Tenths(7)), Length());
        block.xMax = Within(Share(ownGoal, SFix::kHalf - advance * Tenths(8)), Length());
        block.focusX = Within(restart.ball.x + 200000 * restart.ownGoalSide, Length());
        block.focusXStrength = Tenths(6) - advance * Tenths(4);
        block.focusY = restart.ball.y / 5;
        block.focusYStrength = Tenths(8) - advance * Tenths(4);
    }
    return block;
}

/// Fills the penalty area. The full backs stay behind, and one of the defending forwards waits for the counter-attack.
FormationBlock Corner(const Restart& restart, PlayerRole role)
{
    const bool isFullBack = role == PlayerRole::LB || role == PlayerRole::RB;
    const bool isDefender = isFullBack || role == PlayerRole::CB;
    const bool isWide =
        role == PlayerRole::LWF || role == PlayerRole::RWF || role == PlayerRole::LM || role == PlayerRole::RM;
    const int64_t ownGoal = restart.ownGoalSide * Length();
    FormationBlock block = {
        .focusXStrength = SFix::kDotEight,
        .microFocus = {Share(restart.ball.x, SFix::kDotNine), Share(restart.ball.y, SFix::kDotFive), 0},
        .microStrength = SFix::kDotSix,
        .midfieldFocus = SFix::kDotEight,
    };
    if (restart.isOurs) {
        const SFix breadth = isDefender ? SFix::kDotSeven : SFix::kDotTwo;
        block.xMin = Share(-ownGoal, isFullBack ? SFix::kDotSix : SFix::kDotOne);
        block.xMax = Share(-ownGoal, Percent(93));
        block.yMin = Share(-Width(), breadth);
        block.yMax = Share(Width(), breadth);
        block.focusX = Share(block.xMax, Percent(90));
        block.focusY = Share(-restart.ball.y, SFix::kDotOne);
        block.focusYStrength = SFix::kDotSeven;
        block.midfieldFocusStrength = SFix::kDotFive;
    } else {
        const SFix shift = isWide ? SFix(restart.ball.y) * SFix::kDotOne : 0;
        block.xMin = Share(ownGoal, Percent(95));
        block.xMax = Share(ownGoal, role == PlayerRole::CF ? SFix::kDotThree : SFix::kDotFive);
        block.yMin = SFix::ToLong(SFix(-Width()) * SFix::kDotFour + shift);
        block.yMax = SFix::ToLong(SFix(Width()) * SFix::kDotFour + shift);
        block.focusX = Share(block.xMin, Percent(92));
        block.focusY = Share(restart.ball.y, SFix::kDotTwo);
        block.focusYStrength = SFix::kDotNine;
        block.midfieldFocusStrength = SFix::kDotSeven;
    }
    return block;
}

/// Lies around the ball, moved back onto the pitch where it would reach beyond an end.
FormationBlock ThrowIn(const Restart& restart)
{
    const int32_t side = restart.ownGoalSide;
    const int64_t limit = Share(Length(), SFix::kDotNine);
    const int64_t ballX = Within(restart.ball.x, Share(Length(), SFix::kDotEight));
    const auto fromBall = [&](SFix share) { return SFix::ToLong(SFix(ballX) + SFix(side * Length()) * share); };
    const auto excess = [&](SFix share) { return std::max<int64_t>(std::abs(fromBall(share)) - limit, 0) * side; };
    const int64_t frontExcess = excess(-SFix::kDotFour), backExcess = excess(SFix::kDotSix);

    FormationBlock block = {
        .yMin = restart.ball.y * 25 / 100 - Width() * 60 / 100,
        .yMax = restart.ball.y * 25 / 100 + Width() * 60 / 100,
        .microFocus = {ballX, restart.ball.y, 0},
        .microStrength = SFix::kDotSix,
    };
    if (restart.isOurs) {
        block.xMin = Within(fromBall(SFix::kDotSix), limit) + frontExcess * 5 / 10;
        block.xMax = Within(fromBall(-SFix::kDotFour), limit) - backExcess * 6 / 10;
        block.focusX = Within(ballX - 40000 * side, limit);
        block.focusXStrength = SFix::kDotSix;
        block.focusY = restart.ball.y * 92 / 100;
        block.focusYStrength = SFix::kDotSeven;
        return block;
    }
    block.xMin = Within(fromBall(SFix::kDotFive), limit);
    block.xMax = Within(fromBall(-SFix::kDotThree), limit);
    block.focusX = Within(fromBall(SFix::kDotThree), limit);
    block.focusXStrength = SFix::kDotFive;
    block.focusY = Share(restart.ball.y, SFix::kDotNine);
    block.focusYStrength = SFix::kDotSix;
    if (frontExcess != 0) {
        const SFix back = SFix(side * Length()) * SFix::kDotTwo;
        block.xMin = SFix::ToLong(SFix(block.xMin + frontExcess) + back);
        block.xMax = SFix::ToLong(SFix(block.xMax) + back);
        block.focusX = SFix::ToLong(SFix(block.focusX) + back);
    }
    if (backExcess != 0) {
        block.xMax -= backExcess * 5 / 10;
        block.focusY = Share(restart.ball.y, SFix::kDotTwo);
    }
    return block;
}

FormationBlock Penalty(const Restart& restart)
{
    const int32_t side = restart.ownGoalSide;
    return {
        .xMin = Within(restart.ball.x + (restart.isOurs ? 550000 : 110000) * side, Length()),
        .xMax = Within(restart.ball.x - (restart.isOurs ? 100000 : 450000) * side, Length()),
        .yMin = -7 * Width() / 10,
        .yMax = 7 * Width() / 10,
        .focusX = restart.ball.x,
        .focusXStrength = restart.isOurs ? SFix::kDotSix : 1,
        .focusY = 0,
        .focusYStrength = 1,
    };
}

} // namespace

FormationBlock Restart::BlockFor(PlayerRole role) const
{
    switch (kind) {
    case SetPieceType::GoalKick: return GoalKick(*this);
    case SetPieceType::FreeKick: return FreeKick(*this);
    case SetPieceType::Corner: return Corner(*this, role);
    case SetPieceType::ThrowIn: return ThrowIn(*this);
    case SetPieceType::Penalty: return Penalty(*this);
    default: return {};
    }
}

} // namespace drevan
