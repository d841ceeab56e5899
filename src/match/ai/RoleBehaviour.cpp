/*
 * Moves one target point through fixed stages: formation slot, attacking position, spacing between
 * defenders, marking and the defensive line. Each stage works on the result of the one before, so
 * a later stage can override an earlier one. Of() supplies the tuning for the stages by role, and
 * ComputeMove() finally turns the point into a direction and a speed.
 */
#include "match/ai/RoleBehaviour.h"

#include "match/ai/AiController.h"
#include "match/ai/PlayersNear.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

constexpr RoleBehaviour kDefender = {
    .slotShare = 1,
    .runFrom = 0.2_fix,
    .runFull = 0.9_fix,
    .forwardRunFrom = 0.9_fix,
    .markUntil = 1.9_fix,
    .markExponent = 0.7_fix,
    .isDefender = true,
};
constexpr RoleBehaviour kMidfielder = {
    .slotShare = 0.9_fix,
    .runFrom = 0.1_fix,
    .runFull = 0.7_fix,
    .forwardRunFrom = 0.9_fix,
    .markUntil = 1.5_fix,
    .markExponent = 1.7_fix,
};
// Forwards pass their forwardRunFrom above a momentum of 0.95 (0.5 + 0.1 + 0.7 * 0.5), midfielders
// only above 1.14 (0.5 + 0.1 + 0.9 * 0.6).
constexpr RoleBehaviour kForward = {
    .slotShare = 0.8_fix,
    .runFrom = 0.1_fix,
    .runFull = 0.6_fix,
    .forwardRunFrom = 0.7_fix,
    .markUntil = 1.3_fix,
    .markExponent = 0.7_fix,
    .keepsLine = false,
};

} // namespace

const RoleBehaviour& RoleBehaviour::Of(PlayerRole role)
{
    // Compares by order, so PlayerRole has to list the defenders up to RB, then the midfielders up
    // to AM, then the forwards.
    return role <= PlayerRole::RB ? kDefender : role <= PlayerRole::AM ? kMidfielder : kForward;
}

Course RoleBehaviour::ComputeMove(const AiController& ai) const
{
    const MatchPlayer& player = ai.Player();
    const Match& match = player.GetMatch();
    const TeamAi& side = ai.Team().GetTeamAi();
    const IntVector3 place = player.Position();
    const auto blend = [](IntVector3 from, IntVector3 to, SFix share) { return from * (1 - share) + to * share; };

    // Near the ball, a player keeps to the formation slot that he covers now, elsewhere to his home slot.
    IntVector3 target = side.FormationTarget(player, false);
    if (player.GetFormationEntry().role != player.OwnFormationEntry().role) {
        const MatchPlayer* owner = match.BallOwner();
        const int64_t distance = owner ? IntVector3::Distance(place, owner->Position()) : INT32_MAX;
        const SFix far = FixMath::InverseLerpToSFix(distance, 150000, 200000);
        target = blend(side.FormationTarget(player, true), target, FixMath::SineEase(far * slotShare, 1));
    }

    // The better the team is doing, the more the player joins the attack.
    const SFix momentum = ai.Momentum();
    SFix attack = FixMath::InverseLerp(momentum - 0.5_fix, runFrom, runFull);
    if (isDefender) {
        attack += player.GetStat(PlayerStat::SpecialAtkBias);
        if (attack > 1) attack -= 1; // starts again from 0, so he stays back while his team is fully on top
    }
    if (attack > 0) {
        // IsCrossRunning() stands for a forward run, HeaderRunUntil() for a run into the box for a cross.
        const auto run = attack > forwardRunFrom && player.IsCrossRunning() ? AiController::Run::Forward
                         : match.SimTime() < player.HeaderRunUntil()        ? AiController::Run::Cross
                                                                            : AiController::Run::None;
        target = blend(target, ai.PositionTarget(target, run), attack);
    }
    if (isDefender) {
        const MatchPlayer* mate = AiEvaluator::NearestTeammate(ai.Team(), target, false, &player);
        // Within 3 m of a team-mate, the target shifts 3 m sideways, away from the mate's
        // formation slot rather than from where he happens to stand.
        if (mate && IntVector3::Distance(mate->Position(), target) < 30000)
            target.y += side.FormationTarget(*mate, false).y < target.y ? 30000 : -30000;
    }
    // At a momentum of 0.9 and an attack factor of 0, a defender gets 1, a midfielder 0.6 and a
    // forward 0.4. The exponents turn these into 1, about 0.42 and about 0.53, as an exponent
    // above 1 weakens partial marking.
    const SFix mark = SFix::Clamp(markUntil - ai.AttackFactor() - momentum, 0, 1);
    ai.PullTowardMark(target, SFix::Pow(mark, markExponent));
    if (keepsLine) side.LimitToDefensiveLine(target);

    constexpr int64_t kNear = 30000;
    const IntVector3 toTarget = target - place;
    if (!ai.IsWorthARun(toTarget, kNear)) return {toTarget.NormalizedOr(player.FacingDirection()), 0};
    // The speed follows the distance that is left, so the player slows down as he arrives.
    const int64_t speed = SFix::ToLong(GameDefines::kDistanceToVelocityMultiplier * toTarget.Length());
    return {toTarget.NormalizedOr(player.FacingDirection()),
            std::clamp<int64_t>(ai.RunSpeed(speed), 0, GameDefines::kSprintVelocityL)};
}

} // namespace drevan
