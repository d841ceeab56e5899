/*
 * Works out the rectangle in which a team lines up for a restart, along with the points it is
 * drawn to and how strongly. BlockFor picks one function per kind of restart, and each of them
 * derives its numbers from the ball, the team's own end and whose restart it is; nothing is kept
 * between calls. Along x, the blocks run from back to front: xMin is the edge nearer to the team's
 * own goal, so it is the greater number if that goal is at positive x. Along y, yMin is the
 * smaller number at either end.
 */
#include "match/teams/SetPieceBlocks.h"

#include "data/GameDefines.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

using AiEvaluator::FormationBlock;

// Half the length and half the width of the pitch, in 0.1 mm
int64_t HalfLength() { return GameDefines::pitchHalfWL; }
int64_t HalfWidth() { return GameDefines::pitchHalfHL; }

int64_t Share(int64_t length, SFix share) { return SFix::ToLong(SFix(length) * share); }
int64_t Within(int64_t x, int64_t limit) { return FixMath::Clamp(x, -limit, limit); }

// The team taking the kick stands from 60% of its own half to 10% into the other one. The other
// team's block reaches 30% into both halves.
FormationBlock GoalKick(const Restart& restart)
{
    const int64_t ownGoal = restart.ownGoalSide * HalfLength();
    return {
        .xMin = Share(ownGoal, restart.isOurs ? 0.6_fix : 0.3_fix),
        .xMax = Share(ownGoal, restart.isOurs ? -0.1_fix : -0.3_fix),
        .yMin = Share(-HalfWidth(), 0.7_fix),
        .yMax = Share(HalfWidth(), 0.7_fix),
    };
}

/// Returns a block that moves up and down the pitch with the ball.
FormationBlock FreeKick(const Restart& restart)
{
    // The sign of ownGoal carries the direction: positive shares of it lie in the team's own half,
    // negative ones in the opponents'.
    const int64_t ownGoal = restart.ownGoalSide * HalfLength();
    // 0 if the ball is on the team's own goal line, 1 if it is on the opponents'
    const SFix advance = SFix::Clamp(SFix(restart.ball.x * -restart.ownGoalSide) / HalfLength(), -1, 1) / 2 + 0.5_fix;
    FormationBlock block = {.yMin = -7 * HalfWidth() / 10,
                            .yMax = 7 * HalfWidth() / 10,
                            .microFocus = restart.ball,
                            .microStrength = 0.4_fix};
    if (restart.isOurs) {
        // The block keeps its depth of 0.8 half lengths while it moves. With advance 0 it runs
        // from 0.7 to -0.1 of ownGoal, and with advance 1 from 0 to -0.8.
        block.xMin = Within(Share(ownGoal, 0.7_fix - advance * 0.7_fix), HalfLength());
        block.xMax = Within(Share(ownGoal, -0.1_fix - advance * 0.7_fix), HalfLength());
        // 10 m in front of the ball, seen from the team taking the kick.
        block.focusX = Within(restart.ball.x - 100000 * restart.ownGoalSide, HalfLength());
        block.focusXStrength = 0.5_fix + advance * 2 / 10;
        block.focusY = restart.ball.y * 4 / 10;
        block.focusYStrength = 0.6_fix + advance * 2 / 10;
    } else {
        // The defending block runs from 1 to 0.5 of ownGoal with advance 0, and from 0.3 to -0.3
        // with advance 1, so it gets slightly deeper as it moves up.
        block.xMin = Within(Share(ownGoal, 1 - advance * 0.7_fix), HalfLength());
        block.xMax = Within(Share(ownGoal, 0.5_fix - advance * 0.8_fix), HalfLength());
        // 20 m from the ball towards the own goal, so that the defenders gather behind it.
        block.focusX = Within(restart.ball.x + 200000 * restart.ownGoalSide, HalfLength());
        block.focusXStrength = 0.6_fix - advance * 0.4_fix;
        block.focusY = restart.ball.y / 5;
        block.focusYStrength = 0.8_fix - advance * 0.4_fix;
    }
    return block;
}

/// Returns a block that fills the penalty area. The attackers' centre backs stay behind, and the defenders' centre
/// forwards wait for a counter-attack.
FormationBlock Corner(const Restart& restart, PlayerRole role)
{
    const bool isFullBack = role == PlayerRole::LB || role == PlayerRole::RB;
    const bool isDefender = isFullBack || role == PlayerRole::CB;
    const bool isWide =
        role == PlayerRole::LWF || role == PlayerRole::RWF || role == PlayerRole::LM || role == PlayerRole::RM;
    const int64_t ownGoal = restart.ownGoalSide * HalfLength();
    FormationBlock block = {
        .focusXStrength = 0.8_fix,
        .microFocus = {Share(restart.ball.x, 0.9_fix), Share(restart.ball.y, 0.5_fix), 0},
        .microStrength = 0.6_fix,
        .midfieldFocus = 0.8_fix,
    };
    if (restart.isOurs) {
        // Defenders spread over 70% of the width, while the others crowd into the middle 20%.
        const SFix breadth = isDefender ? 0.7_fix : 0.2_fix;
        // The minus sign turns to the opponents' end. Full-backs start from 60% of that half, the
        // others from just beyond the halfway line.
        block.xMin = Share(-ownGoal, isFullBack ? 0.6_fix : 0.1_fix);
        block.xMax = Share(-ownGoal, 0.93_fix);
        block.yMin = Share(-HalfWidth(), breadth);
        block.yMax = Share(HalfWidth(), breadth);
        block.focusX = Share(block.xMax, 0.9_fix);
        block.focusY = Share(-restart.ball.y, 0.1_fix);
        block.focusYStrength = 0.7_fix;
        block.midfieldFocusStrength = 0.5_fix;
    } else {
        // Wide players move towards the corner's side. With the ball at y = HalfWidth(), their
        // block runs from -0.3 to 0.5 of the half width instead of from -0.4 to 0.4.
        const SFix shift = isWide ? SFix(restart.ball.y) * 0.1_fix : 0;
        block.xMin = Share(ownGoal, 0.95_fix);
        // The front edge for centre forwards is further from the own goal, which makes their block
        // longer.
        block.xMax = Share(ownGoal, role == PlayerRole::CF ? 0.3_fix : 0.5_fix);
        block.yMin = SFix::ToLong(SFix(-HalfWidth()) * 0.4_fix + shift);
        block.yMax = SFix::ToLong(SFix(HalfWidth()) * 0.4_fix + shift);
        block.focusX = Share(block.xMin, 0.92_fix);
        block.focusY = Share(restart.ball.y, 0.2_fix);
        block.focusYStrength = 0.9_fix;
        block.midfieldFocusStrength = 0.7_fix;
    }
    return block;
}

/// Returns a block around the ball, moved back onto the pitch if it would reach beyond an end.
FormationBlock ThrowIn(const Restart& restart)
{
    const int32_t ownEnd = restart.ownGoalSide;
    const int64_t limit = Share(HalfLength(), 0.9_fix);
    const int64_t ballX = Within(restart.ball.x, Share(HalfLength(), 0.8_fix));
    // Gives the x at a distance from the ball, in half lengths; positive shares lead towards the
    // own goal.
    const auto fromBall = [&](SFix share) { return SFix::ToLong(SFix(ballX) + SFix(ownEnd * HalfLength()) * share); };
    // How far such a point lies beyond the limit, signed towards the own goal. As ballX stays
    // within 0.8, the front can only be cut off at the opponents' end and the back only at the own
    // end, so at most one of the two is not 0.
    const auto excess = [&](SFix share) { return std::max<int64_t>(std::abs(fromBall(share)) - limit, 0) * ownEnd; };
    const int64_t frontExcess = excess(-0.4_fix), backExcess = excess(0.6_fix);

    FormationBlock block = {
        .yMin = restart.ball.y * 25 / 100 - HalfWidth() * 60 / 100,
        .yMax = restart.ball.y * 25 / 100 + HalfWidth() * 60 / 100,
        .microFocus = {ballX, restart.ball.y, 0},
        .microStrength = 0.6_fix,
    };
    if (restart.isOurs) {
        block.xMin = Within(fromBall(0.6_fix), limit) + frontExcess * 5 / 10;
        // What is cut off at one edge is partly added at the other. With the ball at 0.8 towards
        // the own goal, the back edge is cut from 1.4 to 0.9, and the front edge moves from 0.4 to
        // 0.4 - 0.5 * 0.6 = 0.1.
        block.xMax = Within(fromBall(-0.4_fix), limit) - backExcess * 6 / 10;
        block.focusX = Within(ballX - 40000 * ownEnd, limit);
        block.focusXStrength = 0.6_fix;
        block.focusY = restart.ball.y * 92 / 100;
        block.focusYStrength = 0.7_fix;
        return block;
    }
    block.xMin = Within(fromBall(0.5_fix), limit);
    block.xMax = Within(fromBall(-0.3_fix), limit);
    block.focusX = Within(fromBall(0.3_fix), limit);
    block.focusXStrength = 0.5_fix;
    block.focusY = Share(restart.ball.y, 0.9_fix);
    block.focusYStrength = 0.6_fix;
    // Close to their opponents' end, defenders drop back. With the ball at -0.8, the block of -0.3
    // to -0.9 becomes 0.2 to -0.7: the back edge moves by the excess of 0.3 and another 0.2, the
    // front edge by 0.2 only.
    if (frontExcess != 0) {
        const SFix back = SFix(ownEnd * HalfLength()) * 0.2_fix;
        block.xMin = SFix::ToLong(SFix(block.xMin + frontExcess) + back);
        block.xMax = SFix::ToLong(SFix(block.xMax) + back);
        block.focusX = SFix::ToLong(SFix(block.focusX) + back);
    }
    if (backExcess != 0) {
        block.xMax -= backExcess * 5 / 10;
        block.focusY = Share(restart.ball.y, 0.2_fix);
    }
    return block;
}

// Relative to the ball, the kicker's team reaches 55 m back and 10 m forward, the other team 11 m
// back and 45 m forward.
FormationBlock Penalty(const Restart& restart)
{
    const int32_t ownEnd = restart.ownGoalSide;
    return {
        .xMin = Within(restart.ball.x + (restart.isOurs ? 550000 : 110000) * ownEnd, HalfLength()),
        .xMax = Within(restart.ball.x - (restart.isOurs ? 100000 : 450000) * ownEnd, HalfLength()),
        .yMin = -7 * HalfWidth() / 10,
        .yMax = 7 * HalfWidth() / 10,
        .focusX = restart.ball.x,
        .focusXStrength = restart.isOurs ? 0.6_fix : 1,
        .focusY = 0,
        .focusYStrength = 1,
    };
}

} // namespace

// The role only makes a difference at corners. Kinds without a case get a value-initialised block.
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
