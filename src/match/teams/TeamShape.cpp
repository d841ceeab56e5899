// The block that a team forms around the ball, and the line behind which its defence doesn't drop.

#include "data/PitchAreaMgr.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

using enum TeamTacticParam;

/// Returns how far up the pitch the ball is, from 0 at `reach` behind the halfway line to 1 at `reach` beyond it.
/// `reach` is a share of half the pitch's length.
SFix Advance(int64_t ballX, int32_t attackSide, SFix reach)
{
    return FixMath::InverseLerp(SFix(ballX) / GameDefines::pitchHalfWL * attackSide, -reach, reach);
}

} // namespace

/// How one player of the team plays now.
struct TeamAi::Stance {
    SFix attack; ///< how much the player joins in attacking, from 0 to 1
    TacticValues tactic;

    SFix Of(TeamTacticParam param) const { return tactic[static_cast<size_t>(param)]; }
    SFix Blend(SFix offense, SFix defense) const { return offense * attack + defense * (1 - attack); }
    SFix Blend(TeamTacticParam offense, TeamTacticParam defense) const { return Blend(Of(offense), Of(defense)); }
};

// Positions in the formation

IntVector3 TeamAi::FormationTarget(const MatchPlayer& player, bool useCoveredSlot) const
{
    const IntVector3 ball = BallReference(player);
    const Stance stance = {AttackWeight(player, ball.x), TacticOf(player, useCoveredSlot)};

    int64_t middle = BlockMiddle(stance, ball.x);
    const PlayerRole role = player.GetFormationEntry().role;
    const bool isFullBack = role == PlayerRole::LB || role == PlayerRole::RB;
    const bool isOnBallSide = FixMath::SignNonZeroL(player.Position().y) == FixMath::SignNonZeroL(ball.y);
    if (isFullBack && isOnBallSide && stance.attack > 0.7_fix) middle += team.AttackSide() * 200000;

    AiEvaluator::FormationBlock block = BlockAround(stance, middle, ball.y);
    block.useCoveredSlot = useCoveredSlot;
    DrawTowardBall(block, stance, ball.x);
    const SFix advance = Advance(ball.x, team.AttackSide(), 0.8_fix);
    block.midfieldFocus = stance.Blend(stance.Of(OffenseMidfieldFocus), 1 - stance.Of(DefenseMidfieldFocus)) * 0.7_fix +
                          advance * 0.3_fix;
    // Defenders use their micro focus strength here, too. DefenseMidfieldFocusStrength has no effect.
    block.midfieldFocusStrength = stance.Blend(OffenseMidfieldFocusStrength, DefenseMicroFocusStrength);

    const IntVector3 target = AiEvaluator::MapFormationSlot(player, block);
    const int64_t halfLength = GameDefines::pitchHalfWL, halfWidth = GameDefines::pitchHalfHL;
    return {FixMath::Clamp(target.x, -halfLength, halfLength), FixMath::Clamp(target.y, -halfWidth, halfWidth),
            target.z};
}

int64_t TeamAi::BlockMiddle(const Stance& stance, int64_t ballX) const
{
    // The block lies between the ball and the end towards which play has been pushed, shifted as the tactic wants.
    const int64_t halfLength = GameDefines::pitchHalfWL;
    const int32_t forward = team.AttackSide();
    const SFix territory = 0.2_fix * (stance.attack * 2 - 1) * forward * halfLength +
                           (1 - 0.2_fix) * -match.TerritoryAverage() * halfLength;
    const SFix push = SFix(-forward * halfLength) *
                      stance.Blend(stance.Of(OffenseOwnHalfFactor) * 2 - 1, stance.Of(DefenseOwnHalfFactor) * 2 - 1);
    const SFix toTerritory = stance.Blend(OffenseSideFocusStrength, DefenseSideFocusStrength);
    const SFix x =
        SFix(ballX) * (1 - toTerritory) + SFix(SFix::ToLong(territory)) * toTerritory + SFix(SFix::ToLong(push));
    return FixMath::Clamp(SFix::ToLong(x), -halfLength, halfLength);
}

AiEvaluator::FormationBlock TeamAi::BlockAround(const Stance& stance, int64_t middle, int64_t ballY) const
{
    const int64_t halfLength = GameDefines::pitchHalfWL, halfWidth = GameDefines::pitchHalfHL;
    const SFix depthScale = match.constants.IsOnSmallPitch() ? 0.8_fix : 0.45_fix;
    const SFix depth = depthScale * stance.Blend(OffenseDepthFactor, DefenseDepthFactor);
    const SFix breadth = 0.95_fix * stance.Blend(OffenseWidthFactor, DefenseWidthFactor);

    // The larger the block is, the less it follows the ball.
    const int64_t x = SFix::ToLong(SFix(middle) * ((1 - depth) * 0.95_fix + (1 - 0.95_fix)));
    int64_t y = SFix::ToLong(SFix(FixMath::Clamp(ballY, -halfWidth, halfWidth)) *
                             ((1 - breadth) * 0.9_fix / 10 + (1 - 0.9_fix)));
    y = SFix::ToLong(SFix::Clamp(y, SFix(-halfWidth) * 0.3_fix, SFix(halfWidth) * 0.3_fix));

    const SFix forward = depth * halfLength * team.AttackSide(), across = breadth * halfWidth;
    return {
        .xMin = SFix::ToLong(SFix(x) - forward),
        .xMax = SFix::ToLong(SFix(x) + forward),
        .yMin = SFix::ToLong(SFix(y) - across),
        .yMax = SFix::ToLong(SFix(y) + across),
        .focusY = ballY,
        .focusYStrength = stance.Blend(0.5_fix, 0.2_fix),
    };
}

void TeamAi::DrawTowardBall(AiEvaluator::FormationBlock& block, const Stance& stance, int64_t ballX) const
{
    // Attackers go ahead of the ball, defenders stay goal-side of it.
    const int64_t halfLength = GameDefines::pitchHalfWL;
    const int32_t forward = team.AttackSide();
    const IntVector3 focus = FocusPoint(stance.attack);
    const int64_t y = focus.y * 9 / 10;
    const int64_t ahead = FixMath::Clamp(focus.x + forward * 10000, -halfLength, halfLength);
    const int64_t behind = -forward * FixMath::Clamp(-forward * focus.x + 20000, -halfLength, -forward * block.xMin);
    block.microFocus = IntVector3{ahead, y, 0} * stance.attack + IntVector3{behind, y, 0} * (1 - stance.attack);

    // The pull is strongest up front while attacking, and at the back while defending.
    const SFix advance = Advance(ballX, forward, 0.7_fix) * 0.7_fix + 0.3_fix;
    const SFix urgency = stance.Blend(SFix::Pow(advance, 0.8_fix), SFix::Pow(1 - advance, 0.6_fix));
    block.microStrength =
        stance.Blend(OffenseMicroFocusStrength, DefenseMicroFocusStrength) * (0.2_fix + 0.8_fix * urgency);
}

IntVector3 TeamAi::BallReference(const MatchPlayer& player) const
{
    // The nearer a player is to the ball, the less it matters to him where it was some seconds ago.
    constexpr SFix kLongWindow = 3500, kWideWindow = 4000;
    const int64_t distance = IntVector3::Distance(match.BallOwner()->Position(), player.Position());
    const SFix closeness = 1 - FixMath::InverseLerpToSFix(distance, 20000, 300000);
    const auto average = [&](SFix window, int32_t tenths) {
        return match.ball.GetAveragePosition(SFix::ToUInt(window * (1 - closeness * tenths / 10)));
    };

    IntVector3 ball;
    if (const IntVector3* landing = match.ball.NextLanding())
        ball = *landing;
    else if (match.ball.GetMovementL().z > 30000 || match.ball.CurrentPos().z > 50000)
        ball = match.ball.PredictL(3000);
    else
        ball = {average(kLongWindow, 7).x, average(kWideWindow, 5).y, 0};
    if (match.ForcedBallOwner()) ball.x = SFix::ToLong(SFix(ball.x) * 0.8_fix);
    return ball;
}

SFix TeamAi::AttackWeight(const MatchPlayer& player, int64_t ballX) const
{
    // Centre backs and holding midfielders join an attack later than the others.
    const PlayerRole role = player.OwnFormationEntry().role;
    const bool isHolding = role == PlayerRole::CB || role == PlayerRole::DM;
    const SFix advantage = state.momentum - 0.5_fix;
    const SFix strength =
        isHolding ? FixMath::InverseLerp(advantage, 0.6_fix, 1) : FixMath::InverseLerp(advantage, 0.3_fix, 0.7_fix);
    // If the momentum is undecided, the position of the ball counts as well.
    const SFix doubt = (1 - SFix::Abs(strength * 2 - 1)) * 0.4_fix;
    const SFix advance = Advance(ballX, team.AttackSide(), 0.7_fix);
    const SFix mood = (state.teamMood - 0.5_fix) * 0.3_fix;
    return SFix::Clamp(strength * (1 - doubt) + advance * doubt + mood, 0, 1);
}

IntVector3 TeamAi::FocusPoint(SFix attack) const
{
    if (const IntVector3* landing = match.ball.NextLanding()) return *landing;
    const IntVector3 defended = match.ball.GetAveragePosition(2000).Flat() / 2 + match.BallOwner()->Position() / 2;
    return match.ball.GetAveragePosition(3000).Flat() * attack + defended * (1 - attack);
}

TacticValues TeamAi::TacticOf(const MatchPlayer& player, bool useCoveredSlot) const
{
    const PlayerRole role = (useCoveredSlot ? player.OwnFormationEntry() : player.GetFormationEntry()).role;
    TacticValues tactic = state.tactic;
    for (size_t i = 0; i < tactic.size(); ++i)
        tactic[i] += roleOffsets[static_cast<size_t>(role)][i];
    const auto value = [&](TeamTacticParam param) -> SFix& { return tactic[static_cast<size_t>(param)]; };
    const auto change = [&](TeamTacticParam param, SFix by) { value(param) = SFix::Clamp(value(param) + by, 0, 1); };

    // At low difficulty, the computer's defence is loose.
    const SFix difficulty = match.GetDifficulty();
    if (difficulty > 0 && difficulty < 0.8_fix && !team.IsLocalTeam()) {
        const SFix least = 0.9_fix - 0.5_fix * difficulty;
        value(DefenseMicroFocusStrength) = SFix::Clamp(value(DefenseMicroFocusStrength), 0, 0.6_fix * difficulty);
        value(DefenseDepthFactor) = SFix::Clamp(value(DefenseDepthFactor), least, 1);
        value(DefenseWidthFactor) = SFix::Clamp(value(DefenseWidthFactor), least, 1);
    }

    constexpr TeamTacticFocus kStyleOfLane[] = {TeamTacticFocus::left, TeamTacticFocus::center, TeamTacticFocus::right};
    const int32_t lane = PitchAreaMgr::GetLane(FixMath::Unscaled(player.Position().y), team.AttackSide());
    if (team.TacticStyle() == TeamTacticFocus::counter) {
        change(OffenseMicroFocusStrength, -0.2_fix);
        change(DefenseMicroFocusStrength, 0.2_fix);
        change(OffenseDepthFactor, 0.1_fix);
        change(DefenseDepthFactor, -0.1_fix);
    } else if (team.TacticStyle() == kStyleOfLane[lane]) {
        change(OffenseMicroFocusStrength, 0.2_fix);
        change(DefenseMicroFocusStrength, 0.2_fix);
    }

    if (match.constants.IsOnSmallPitch()) value(OffenseMicroFocusStrength) = value(DefenseMicroFocusStrength) = 0.5_fix;
    return tactic;
}

// The defensive line

void TeamAi::UpdateDefensiveLine()
{
    // All values are depths: distances from the halfway line towards the team's own goal.
    const int32_t end = team.OwnGoalSide();
    const int64_t goalLine = GameDefines::pitchHalfWL;
    constexpr int64_t kMargin = 40000;

    // Behind the ball, by less the nearer the ball is to the goal, and never too far up the pitch.
    const int64_t range = SFix::ToLong((30 + 20 * state.teamMood) * 10000);
    const int64_t gap = SFix::ToLong((20 + 10 * (1 - state.teamMood)) * 10000);
    const int64_t ball = end * match.ball.CurrentPos().x;
    const SFix danger = FixMath::InverseLerpToSFix(ball, goalLine - (gap + range), goalLine - 60000);
    int64_t line = std::max(SFix::ToLong(SFix(ball) + SFix(gap) * (1 - danger)), goalLine - range);
    line = std::max(line, end * match.ball.PredictL(700).x);

    // Behind the player who leads the opponents' attack.
    const MatchPlayer& attacker = team.Opponent().ActivePlayer();
    const int64_t speed = end * attacker.Velocity().x;
    const int64_t attackerDepth = end * attacker.Position().x + kMargin;
    if (attackerDepth + speed * 15 / 100 > line) line = attackerDepth + speed / 10;

    const int64_t offside =
        end * AiEvaluator::OffsideLine(match, match.PerceptionFrameAt(0), team.TeamIndex(), 0) - kMargin;
    state.defensiveLine = end * std::max(line, offside);
}

void TeamAi::LimitToDefensiveLine(IntVector3& target) const
{
    // Targets from 2 m in front of the line to 2 m behind it are squeezed into the 2 m in front.
    constexpr int64_t kBand = 20000;
    const int32_t end = team.OwnGoalSide();
    const int64_t front = end * state.defensiveLine - kBand;
    const int64_t excess = end * target.x - front;
    if (excess <= 0) return;
    target.x = end * SFix::ToLong(SFix(front) + SFix(kBand) * SFix::Clamp(SFix(excess) / (SFix(kBand) * 2), 0, 1));
}

} // namespace drevan
