/*
 * Turns the aim and power of a kick into a launch direction and a strength, by mixing the kicker's
 * own aim with one that the game picks. BuildKick finds the kick point, both aims and the
 * receiver, lets AdjustAssistance set the share of each aim, adds the lead of a ball played into
 * space, and hands the mixed kick to Launch. Input and results share the caller's ActionTarget, so
 * its aim, power and assistance have to be filled in first. The other public functions work alone:
 * they slow down a pass, direct a shot, or test a line against the goal.
 */
#include "match/ai/Kicks.h"

#include "data/GameplayUtil.h"
#include "match/ai/Interception.h"
#include "match/ai/Receivers.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace AiEvaluator {

namespace {

/// The share of a kick's aim that comes from the game, from 0 to 1; the rest is the kicker's own aim.
struct Assistance {
    SFix direction, power;
};

/// Reduces the assistance the more the user's aim differs from the game's. Short distances get more help.
Assistance AdjustAssistance(Assistance wanted, IntVector3 automatic, IntVector3 own, PlayerAction action,
                            SpecialMove move, bool hasSuggestion)
{
    const bool fullDirection = wanted.direction == 1, fullPower = wanted.power == 1;
    const bool isLong = action == PlayerAction::HighPass || action == PlayerAction::CrossPass;
    const bool isGuided = move == SpecialMove::DiagonalHighPass || move == SpecialMove::CrossPass ||
                          move == SpecialMove::HighPassCounterAttack;
    // These cases skip the comparison of the aims, whatever assistance was wanted. Ground passes
    // still leave a tenth of the distance to the kicker's own power.
    if (isGuided || (fullDirection && fullPower) || (hasSuggestion && !isLong)) {
        const bool isGround = action == PlayerAction::ShortPass || action == PlayerAction::ThroughPass;
        return {1, isGround ? 0.9_fix : SFix::kOne};
    }

    // The aims agree fully at 0 m apart and not at all from 50 m on. At 12.5 m, `apart` is 0.25
    // and its power 0.125, so `agree` is 0.875.
    const SFix apart = FixMath::Unscaled(IntVector3::Distance(automatic, own)) / 50;
    const SFix agree = 1 - SFix::Pow(SFix::Clamp(apart, 0, 1), 1.5_fix);
    const SFix near = SFix::Sqrt(1 - FixMath::InverseLerpToSFix(automatic.Length(), 0, 120000));
    Assistance result = {1, 1};
    // A small exponent lifts the share for near targets: 0.5 becomes about 0.93 right at the ball,
    // but stays 0.5 from 12 m on.
    if (!fullDirection && action != PlayerAction::ShortPass && action != PlayerAction::ChipPass)
        result.direction = SFix::Pow(wanted.direction * agree, 1 - near * 9 / 10);
    if (!fullPower) result.power = SFix::Clamp(wanted.power * agree * (1 + near), 0, 1);
    return result;
}

/// Returns how far ahead of the receiver a through ball is aimed: as far as such a pass is still reasonably safe.
IntVector3 ThroughLead(const MatchPlayer& kicker, const MatchPlayer& receiver, IntVector3 aim, PlayerAction action)
{
    const int64_t end = kicker.GetTeam().AttackSide();
    if (action == PlayerAction::HighPass) return {end * 150000, 0, 0};

    const IntVector3 place = receiver.Position();
    // In his own half the receiver's distance to his own goal counts, so the lead shrinks towards
    // either goal.
    const int64_t nearEnd = place.x * end < 0 ? -end : end;
    const int64_t toGoal = IntVector3::Distance(place, {GameDefines::pitchHalfWL * nearEnd, 0, 0});
    const SFix share = 0.3_fix + FixMath::InverseLerpToSFix(toGoal, 100000, GameDefines::pitchHalfWL) / 3;
    const SFix drive = RoleAttackFactor(receiver.GetFormationEntry().role) + 0.25_fix;
    // Ten metres from the goal, `share` is 0.3 and a forward's `drive` is 1.25, so the lead is
    // 3.75 m plus 2 m. A central defender gets 0.75 m plus 2 m.
    int64_t lead = SFix::ToLong(share * toGoal * drive + FixMath::InverseLerpToSFix(toGoal, 50000, 100000) * 20000);
    // Long leads shrink by a fifteenth at a time, which limits the search below to about 15 safety
    // checks.
    int64_t step = lead >= 150000 ? lead / 15 : 10000;
    if (action == PlayerAction::ChipPass) {
        lead = 80000;
        step = 10000;
    }

    const Match& match = kicker.GetMatch();
    const RoleSpots opponents = match.PerceptionFrameAt(10).TeamRoleSpots(kicker.GetTeam().Opponent().TeamIndex());
    const auto safety = [&](int64_t ahead) {
        return PassLaneSafety(kicker, place, aim + IntVector3(ahead * end, 0, 0), PlayerAction::ThroughPass, opponents,
                              3);
    };
    // More risk is accepted once the aim is over 10 m into the opponents' half. If the safety
    // without a lead is 0.8, the limit is 0.56 elsewhere, but there 0.24, raised to 0.3.
    const SFix enough = SFix::Max(safety(0) * (aim.x * end > 100000 ? 0.3_fix : 0.7_fix), 0.3_fix);
    const int64_t least = std::min<int64_t>(20000, 4 * (GameDefines::pitchHalfWL - place.x * end) / 10);
    // Tries the longest lead first and stops at the first one that is safe enough. The last step
    // can go below `least`, hence the max after the loop.
    while (lead > least && safety(lead) <= enough)
        lead -= step;
    return {std::max(lead, least) * end, 0, 0};
}

/// How steeply a kick rises, and how its strength grows with the distance, up to full strength at `fullMetres`.
struct KickShape {
    // `rise` is the upward part added to a flat direction of length 1, so 1 means 45 degrees. An
    // exponent above 1 makes short kicks weaker than their share of the distance.
    SFix rise, scale, exponent;
    int64_t fullMetres;
};

KickShape ShapeOf(PlayerAction action, SpecialMove move, int64_t length)
{
    const auto upTo = [length](int64_t metres) { return FixMath::InverseLerpToSFix(length, 0, metres * 10000); };
    const SFix farSquare = upTo(35) * upTo(35);
    const SFix extra = 0.2_fix - farSquare * 0.4_fix;
    const SFix steep = 1 - upTo(20) * 0.5_fix;
    const SFix flat = 0.06_fix - upTo(25) * 0.05_fix;
    switch (action) {
    case PlayerAction::ShortPass: return {flat, 1.8_fix, 1.15_fix, 40};
    case PlayerAction::ThroughPass: return {flat, 1.8_fix * 0.7_fix, 1.15_fix, 40};
    case PlayerAction::ChipPass:
    case PlayerAction::ChipShot: return {steep, 0.6_fix, 1.3_fix, 30};
    case PlayerAction::HighPass:
        if (move == SpecialMove::DiagonalHighPass) return {0.35_fix, 0.6_fix, 0.8_fix, 70};
        return {0.65_fix - farSquare * 0.15_fix, 2.3_fix * (0.8_fix + extra), 1.8_fix, 70};
    case PlayerAction::CrossPass:
        if (move == SpecialMove::CrossGroudPass) return {0.1_fix, 0.9_fix, 0.7_fix, 30};
        return {steep, 1.25_fix * (0.9_fix + extra), 1.3_fix, 70};
    default: return {0.07_fix, 1.8_fix, 1.2_fix, 60};
    }
}

void Launch(ActionTarget& target, IntVector3 kick, PlayerAction action, SpecialMove move)
{
    const int64_t length = kick.Length();
    const KickShape shape = ShapeOf(action, move, length);
    target.launchDirection = (kick.NormalizedOr({}) + IntVector3(0, 0, FixMath::Scaled(shape.rise))).NormalizedOr({});
    // A short pass of 20 m is half of its 40 m: 0.5^1.15 is about 0.45, times 1.8 gives 0.81.
    target.kickStrength =
        SFix::Pow(FixMath::InverseLerpToSFix(length, 0, shape.fullMetres * 10000), shape.exponent) * shape.scale;
}

/// Returns where the ball will be when it's kicked.
IntVector3 KickPoint(const MatchPlayer& kicker, bool isSuggested)
{
    if (kicker.Humanoid().HasBallContact()) return kicker.Humanoid().ContactPosition().Flat();
    return isSuggested ? kicker.Position() : kicker.Position() + kicker.Velocity().NormalizedOr({}) / 5;
}

/// How far the ball goes by the kicker's own aim, in metres.
SFix Reach(const MatchPlayer& kicker, PlayerAction action, SFix power)
{
    const Match& match = kicker.GetMatch();
    const bool isHeader = match.IsOpenPlay() && match.ball.CurrentPos().z >= 15000 && !kicker.IsGoalkeeper();
    const int32_t full = action == PlayerAction::HighPass || action == PlayerAction::CrossPass ? 50 : 30;
    // Half power on a short pass gives 15 m, or 7.5 m with the head, and even no power gives 5 m.
    return SFix::Clamp(power * (isHeader ? full / 2 : full), 5, 100);
}

} // namespace

SFix RoleAttackFactor(PlayerRole role)
{
    switch (role) {
    case PlayerRole::GK:
    case PlayerRole::CB: return 0;
    case PlayerRole::LB:
    case PlayerRole::RB:
    case PlayerRole::DM: return 0.25_fix;
    case PlayerRole::AM: return 0.75_fix;
    case PlayerRole::LWF:
    case PlayerRole::RWF:
    case PlayerRole::CF:
    case PlayerRole::ST: return 1;
    default: return 0.5_fix;
    }
}

// Writes the receiver, the launch direction and the strength back to `target`; the aim in it
// changes only for chip shots and for users who give none. A call for a ball into space can start
// the receiver's run, so it isn't a way to just try out a kick.
IntVector3 BuildKick(const MatchPlayer& kicker, SpecialMove move, PlayerAction action, ActionTarget& target,
                     bool isUserKick, const MatchPlayer* suggestedReceiver)
{
    const Match& match = kicker.GetMatch();
    const MatchPlayer* receiver = suggestedReceiver == &kicker ? nullptr : suggestedReceiver;
    const bool isSuggested = receiver;
    const IntVector3 from = KickPoint(kicker, isSuggested);

    // The kicker's own aim
    const bool isChipShot = action == PlayerAction::ChipShot;
    const IntVector3 goal = {GameDefines::pitchHalfWL * kicker.GetTeam().AttackSide(), 0, 0};
    // A user who gives no direction kicks the way he runs. For other players the aim stays 0, and
    // `desired` is then the kick point itself.
    if (isChipShot)
        target.aimDirection = (goal - from).NormalizedOr({});
    else if (target.aimDirection == IntVector3() && kicker.UserSlotControlled())
        target.aimDirection = kicker.Velocity().NormalizedOr({});
    IntVector3 desired = from + target.aimDirection * Reach(kicker, action, target.kickPower);

    // The aim that the game would choose
    IntVector3 aim = isChipShot ? goal : desired;
    const bool isAlone = !NearestTeammate(kicker.GetTeam(), from, false, &kicker);
    const bool isUsersCorner = action == PlayerAction::HighPass && isUserKick && match.IsSetPieceRunning() &&
                               match.GetSetPieceType() == SetPieceType::Corner;
    if (isAlone) {
        receiver = &kicker;
    } else if (!isChipShot && !isUsersCorner) {
        // ChooseReceiver has to find someone here, as the result is used at once. A suggested
        // receiver is met on his way, a chosen one gets the ball where he stands.
        if (!isSuggested)
            receiver = ChooseReceiver(kicker, {action, move, from, desired, target.aimDirection, isUserKick});
        aim = isSuggested ? MeetingPoint(kicker, from, *receiver) : receiver->Position();
        desired.x = std::clamp(desired.x, -GameDefines::pitchHalfWL, GameDefines::pitchHalfWL);
    }
    target.receiver = IndexOf(receiver);

    // Both aims as vectors from the ball. The computer's players only use their own if they get no assistance.
    IntVector3 automatic = aim - match.ball.CurrentPos().Flat();
    const bool isUnaided = target.autoDirection == 0 && target.autoPower == 0;
    // With `own` equal to `automatic` the aims agree fully, so the computer's assistance isn't cut
    // for a difference.
    IntVector3 own = kicker.UserSlotControlled() || isUnaided ? desired - from : automatic;
    const Assistance wanted = isAlone ? Assistance{} : Assistance{target.autoDirection, target.autoPower};
    const Assistance help = AdjustAssistance(wanted, automatic, own, action, move, isSuggested);
    const bool isIntoRun = action == PlayerAction::ThroughPass || action == PlayerAction::ChipPass ||
                           (action == PlayerAction::HighPass && move == SpecialMove::DiagonalHighPass);
    // The lead is added after the assistance is set, and to both aims alike, so it has no
    // influence on how far AdjustAssistance finds them apart.
    if (isIntoRun && receiver && !isAlone && !isUnaided) {
        const IntVector3 lead = ThroughLead(kicker, *receiver, aim, action);
        automatic += lead;
        own += lead;
        receiver->GetTeam().GetTeamAi().StartForwardRun(match.PlayerByIndex(target.receiver));
    }

    // Direction and distance are mixed separately. With a power share of 0.9, 20 m by the game and
    // 30 m by the kicker give 21 m.
    const IntVector3 direction =
        automatic.NormalizedOr({}) * help.direction + own.NormalizedOr({}) * (1 - help.direction);
    const SFix distance =
        FixMath::Unscaled(automatic.Length()) * help.power + FixMath::Unscaled(own.Length()) * (1 - help.power);
    const IntVector3 kick = direction.NormalizedOr(kicker.FacingDirection()) * distance;
    Launch(target, kick, action, move);
    return from + kick;
}

// Compares how far the ball rolls until the receiver arrives with the distance to the target. For
// 10 m at 12 m/s and a run of 1200 ms, he is given about 1342 ms; the ball would roll 11.3 m, so
// its velocity is multiplied by 0.89. It never loses more than a fifth.
IntVector3 AdjustPassTarget(IntVector3 ballVelocity, IntVector3 target, const MatchPlayer& kicker,
                            const MatchPlayer* receiver)
{
    if (!receiver) return ballVelocity;
    const int64_t distance = IntVector3::Distance(target, kicker.Position());
    const uint32_t run =
        InterceptTime(receiver->Position(), receiver->Velocity(), target, receiver->TopSpeedInt(), true).controlMs;
    const SFix arrivalMs = (1 - FixMath::InverseLerpToSFix(distance, 30000, 150000)) * 100 + run + 100;
    // The ball loses some speed on its way.
    const SFix pace = 1 - FixMath::InverseLerpToSFix(distance, 0, 100000) * 0.3_fix;
    const int64_t roll = SFix::ToLong(pace * ballVelocity.Length() / 1000 * arrivalMs);
    return roll > distance ? ballVelocity * SFix::Clamp(SFix(distance) / roll, 0.8_fix, 1) : ballVelocity;
}

IntVector3 ResolveShotTarget(const MatchPlayer& shooter, const ActionCandidate& shot)
{
    const MatchTeam& team = shooter.GetTeam();
    const int64_t end = team.AttackSide();
    const IntVector3 from = shooter.PositionIn(120);
    const IntVector3 aim = shot.target.aimDirection;
    const auto toGoalLine = [&](int64_t y) {
        return (IntVector3(end * GameDefines::pitchHalfWL, y, 0) - from).NormalizedOr({});
    };

    // How far from the centre of the goal the shot is aimed; 1 is six times the angle to the post
    const IntVector3 toCentre = toGoalLine(0);
    const SFix turn = IntVector3::SignedAngleXY(toCentre, aim);
    // The factor `-end` turns the sign of the angle into a side of y, as left and right swap
    // between the ends.
    const IntVector3 toPost = toGoalLine(-end * FixMath::SignNonZero(turn) * GameDefines::goalHalfWidthL);
    SFix off = turn / (SFix::Abs(IntVector3::SignedAngleXY(toCentre, toPost)) * 6);

    // In a user's team, shots don't go wide, and good shooters don't shoot straight at the keeper.
    if (team.IsLocalTeam()) {
        const SFix skill = 1 - FixMath::InverseLerp(1 - shooter.GetStat(PlayerStat::TechShot), 0, 0.5_fix);
        const SFix least = SFix::Sqrt(skill) * 0.6_fix;
        off = off > 0 ? SFix::Clamp(off, least, 0.7_fix) : SFix::Clamp(off, -0.7_fix, -least);
    }
    const SFix share = SFix::Pow(SFix::Abs(off), 0.7_fix) * shooter.GetStat(PlayerStat::SpecialShotAngle);
    // Aiming right at the post makes `off` 1/6, whose power is about 0.29, so with a stat of 1 the
    // shot goes to about a quarter of the half width.
    const int64_t y = -end * FixMath::SignNonZero(off) * SFix::ToLong(share * GameDefines::goalHalfWidthL * 9 / 10);
    const SFix help = shot.target.autoDirection;
    return (aim * (1 - help) + toGoalLine(y) * help).NormalizedOr(aim);
}

bool BallHeadingToGoal(IntVector3 from, IntVector3 to, int32_t end)
{
    if (from.z >= GameDefines::goalHeightL) return false;
    // Where the ball's path crosses the goal line, seen from above and from the side
    const auto upright = [](IntVector3 point) { return IntVector3(point.x, point.z, 0); };
    const IntVector3 above = FixSegment(from.Flat(), to.Flat()).IntersectLines(GameplayUtil::GetPitchEdgeSegment(end));
    // In the side view z takes the place of y, so `beside.y` is the height at the goal line.
    const IntVector3 beside =
        FixSegment(upright(from), upright(to)).IntersectLines(GameplayUtil::GetGoalLineSegment(end));
    return std::abs(beside.y) < GameDefines::goalHeightL && std::abs(above.y) < GameDefines::goalHalfWidthL;
}

} // namespace AiEvaluator

} // namespace drevan
