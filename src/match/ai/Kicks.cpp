#include "match/ai/Kicks.h"

#include "data/GameplayUtil.h"
#include "match/ai/Interception.h"
#include "match/ai/Receivers.h"
#include "match/Match.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

namespace AiEvaluator {

namespace {

/// How far the game aims by itself, from 0 to 1: by the way of the user's own aim.
struct Assistance {
    SFix direction, power;
};

/// The further the user aims from where the game would, the less it helps; with short passes it helps more.
Assistance AdjustAssistance(Assistance wanted, IntVector3 automatic, IntVector3 users, PlayerAction action,
                            SpecialMove move, bool hasSuggestion)
{
    const bool fullDirection = wanted.direction == 1, fullPower = wanted.power == 1;
    const bool isLong = action == PlayerAction::HighPass || action == PlayerAction::CrossPass;
    const bool isLed = move == SpecialMove::DiagonalHighPass || move == SpecialMove::CrossPass ||
                       move == SpecialMove::HighPassCounterAttack;
    if (isLed || (fullDirection && fullPower) || (hasSuggestion && !isLong)) {
        const bool isGround = action == PlayerAction::ShortPass || action == PlayerAction::ThroughPass;
        return {1, isGround ? SFix::kDotNine : SFix::kOne};
    }

    const SFix apart = FixMath::Unscaled(IntVector3::Distance(automatic, users)) / 50;
    const SFix agree = 1 - SFix::Pow(SFix::Clamp(apart, 0, 1), SFix::kOneAndHalf);
    const SFix near = SFix::Sqrt(1 - FixMath::InverseLerpToSFix(automatic.Length(), 0, 120000));
    Assistance result = {1, 1};
    if (!fullDirection && action != PlayerAction::ShortPass && action != PlayerAction::ChipPass)
        result.direction = SFix::Pow(wanted.direction * agree, 1 - near * 9 / 10);
    if (!fullPower) result.power = SFix::Clamp(wanted.power * agree * (1 + near), 0, 1);
    return result;
}

/// How far ahead of a receiver a ball is played that he runs after: as far as it stays as safe as one to his feet.
IntVector3 ThroughLead(const MatchPlayer& kicker, const MatchPlayer& receiver, IntVector3 aim, PlayerAction action)
{
    const int64_t side = kicker.GetTeam().AttackSide();
    if (action == PlayerAction::HighPass) return {side * 150000, 0, 0};

    const IntVector3 place = receiver.Position();
    const int64_t goalSide = place.x * side < 0 ? -side : side;
    const int64_t toGoal = IntVector3::Distance(place, {GameDefines::pitchHalfWL * goalSide, 0, 0});
    const SFix share = SFix::kDotThree + FixMath::InverseLerpToSFix(toGoal, 100000, GameDefines::pitchHalfWL) / 3;
    const SFix drive = RoleAttackFactor(receiver.GetFormationEntry().role) + SFix::kOneFourth;
    int64_t lead = SFix::ToLong(share * toGoal * drive + FixMath::InverseLerpToSFix(toGoal, 50000, 100000) * 20000);
    int64_t step = lead >= 150000 ? lead / 15 : 10000;
    if (action == PlayerAction::ChipPass) {
        lead = 80000;
        step = 10000;
    }

    const Match& match = kicker.GetMatch();
    const RoleSpots opponents = match.PerceptionFrameAt(10).TeamRoleSpots(kicker.GetTeam().Opponent().TeamIndex());
    const auto safety = [&](int64_t ahead) {
        return PassLaneSafety(kicker, place, aim + IntVector3(ahead * side, 0, 0), PlayerAction::ThroughPass, opponents,
                              3);
    };
    const SFix enough =
        SFix::Max(safety(0) * (aim.x * side > 100000 ? SFix::kDotThree : SFix::kDotSeven), SFix::kDotThree);
    const int64_t least = std::min<int64_t>(20000, 4 * (GameDefines::pitchHalfWL - place.x * side) / 10);
    while (lead > least && safety(lead) <= enough)
        lead -= step;
    return {std::max(lead, least) * side, 0, 0};
}

/// How a kick rises, and how its strength grows with the way up to the full one.
struct KickShape {
    SFix rise, scale, exponent;
    int64_t fullMetres;
};

KickShape ShapeOf(PlayerAction action, SpecialMove move, int64_t length)
{
    const auto upTo = [length](int64_t metres) { return FixMath::InverseLerpToSFix(length, 0, metres * 10000); };
    const auto percent = [](int32_t n) { return SFix::FromRatio(n, 100); };
    const SFix farSquare = upTo(35) * upTo(35);
    const SFix extra = SFix::kDotTwo - farSquare * SFix::kDotFour;
    const SFix steep = 1 - upTo(20) * SFix::kHalf;
    const SFix flat = percent(6) - upTo(25) * percent(5);
    switch (action) {
    case PlayerAction::ShortPass: return {flat, percent(180), percent(115), 40};
    case PlayerAction::ThroughPass: return {flat, percent(180) * SFix::kDotSeven, percent(115), 40};
    case PlayerAction::ChipPass:
    case PlayerAction::ChipShot: return {steep, SFix::kDotSix, percent(130), 30};
    case PlayerAction::HighPass:
        if (move == SpecialMove::DiagonalHighPass) return {percent(35), SFix::kDotSix, SFix::kDotEight, 70};
        return {percent(65) - farSquare * percent(15), percent(230) * (SFix::kDotEight + extra), percent(180), 70};
    case PlayerAction::CrossPass:
        if (move == SpecialMove::CrossGroudPass) return {SFix::kDotOne, SFix::kDotNine, SFix::kDotSeven, 30};
        return {steep, percent(125) * (SFix::kDotNine + extra), percent(130), 70};
    default: return {percent(7), percent(180), percent(120), 60};
    }
}

} // namespace

SFix RoleAttackFactor(PlayerRole role)
{
    switch (role) {
    case PlayerRole::GK:
    case PlayerRole::CB: return 0;
    case PlayerRole::LB:
    case PlayerRole::RB:
    case PlayerRole::DM: return SFix::kOneFourth;
    case PlayerRole::AM: return SFix::FromRatio(75, 100);
    case PlayerRole::LWF:
    case PlayerRole::RWF:
    case PlayerRole::CF:
    case PlayerRole::ST: return 1;
    default: return SFix::kHalf;
    }
}

IntVector3 BuildKick(MatchPlayer& kicker, SpecialMove move, PlayerAction action, ActionTarget& target, bool isUserKick,
                     const MatchPlayer* suggestedReceiver)
{
    const Match& match = kicker.GetMatch();
    const IntVector3 ball = match.ball.CurrentPos().Flat();
    const IntVector3 running = kicker.Velocity().NormalizedOr({});
    const bool isShot = action == PlayerAction::ChipShot;
    const MatchPlayer* receiver = suggestedReceiver == &kicker ? nullptr : suggestedReceiver;
    const bool isSuggested = receiver;

    IntVector3 from = kicker.Position();
    if (kicker.Humanoid().HasBallContact())
        from = kicker.Humanoid().ContactPosition().Flat();
    else if (!isSuggested)
        from += running / 5;

    // Where the kicker wants it
    const IntVector3 goal = {GameDefines::pitchHalfWL * kicker.GetTeam().AttackSide(), 0, 0};
    if (isShot)
        target.aimDirection = (goal - from).NormalizedOr({});
    else if (target.aimDirection == IntVector3() && kicker.UserSlotControlled())
        target.aimDirection = running;
    int32_t reach = action == PlayerAction::HighPass || action == PlayerAction::CrossPass ? 50 : 30;
    if (match.IsOpenPlay() && match.ball.CurrentPos().z >= 15000 && !kicker.IsGoalkeeper()) reach /= 2;
    IntVector3 wished = from + target.aimDirection * SFix::Clamp(target.kickPower * reach, 5, 100);

    // Where the game would kick it
    IntVector3 aim = isShot ? goal : wished;
    const bool isAlone = !NearestTeammate(kicker.GetTeam(), from, false, &kicker);
    const bool isUsersCorner = action == PlayerAction::HighPass && isUserKick && match.IsSetPieceRunning() &&
                               match.GetSetPieceType() == SetPieceType::Corner;
    if (isAlone) {
        receiver = &kicker;
    } else if (!isShot && !isUsersCorner) {
        if (!isSuggested)
            receiver = ChooseReceiver(kicker, {action, move, from, wished, target.aimDirection, isUserKick});
        aim = isSuggested ? MeetingPoint(kicker, from, *receiver) : receiver->Position();
        wished.x = std::clamp(wished.x, -GameDefines::pitchHalfWL, GameDefines::pitchHalfWL);
    }
    target.receiver = receiver ? receiver->GetPlayerIndex() : kNobody;

    // Both are ways from the ball; whoever asked for no help gets his own.
    IntVector3 automatic = aim - ball;
    const bool isUnaided = target.autoDirection == 0 && target.autoPower == 0;
    IntVector3 own = kicker.UserSlotControlled() || isUnaided ? wished - from : automatic;
    const Assistance wanted = isAlone ? Assistance{} : Assistance{target.autoDirection, target.autoPower};
    const Assistance assistance = AdjustAssistance(wanted, automatic, own, action, move, isSuggested);
    const bool runsOnto = action == PlayerAction::ThroughPass || action == PlayerAction::ChipPass ||
                          (action == PlayerAction::HighPass && move == SpecialMove::DiagonalHighPass);
    if (runsOnto && receiver && !isAlone) {
        const IntVector3 lead = ThroughLead(kicker, *receiver, aim, action);
        automatic += lead;
        own += lead;
        receiver->GetTeam().GetTeamAi().StartForwardRun(match.PlayerByIndex(target.receiver));
    }

    const IntVector3 direction =
        automatic.NormalizedOr({}) * assistance.direction + own.NormalizedOr({}) * (1 - assistance.direction);
    const SFix distance = FixMath::Unscaled(automatic.Length()) * assistance.power +
                          FixMath::Unscaled(own.Length()) * (1 - assistance.power);
    const IntVector3 kick = direction.NormalizedOr(kicker.FacingDirection()) * distance;

    const int64_t length = kick.Length();
    const KickShape shape = ShapeOf(action, move, length);
    target.launchDirection = (kick.NormalizedOr({}) + IntVector3(0, 0, FixMath::Scaled(shape.rise))).NormalizedOr({});
    target.kickStrength =
        SFix::Pow(FixMath::InverseLerpToSFix(length, 0, shape.fullMetres * 10000), shape.exponent) * shape.scale;
    return from + kick;
}

IntVector3 AdjustPassTarget(IntVector3 ballVelocity, IntVector3 target, const MatchPlayer& kicker,
                            const MatchPlayer* receiver)
{
    if (!receiver) return ballVelocity;
    const int64_t distance = IntVector3::Distance(target, kicker.Position());
    const uint32_t run =
        InterceptTime(receiver->Position(), receiver->Velocity(), target, receiver->TopSpeedInt(), true).controlMs;
    const SFix arrivalMs = (1 - FixMath::InverseLerpToSFix(distance, 30000, 150000)) * 100 + run + 100;
    // It gets a little slower on its way.
    const SFix pace = 1 - FixMath::InverseLerpToSFix(distance, 0, 100000) * SFix::kDotThree;
    const int64_t roll = SFix::ToLong(pace * ballVelocity.Length() / 1000 * arrivalMs);
    return roll > distance ? ballVelocity * SFix::Clamp(SFix(distance) / roll, SFix::kDotEight, 1) : ballVelocity;
}

IntVector3 ResolveShotTarget(const MatchPlayer& shooter, const ActionCandidate& shot)
{
    const MatchTeam& team = shooter.GetTeam();
    const int64_t side = team.AttackSide();
    const IntVector3 from = shooter.Position() + shooter.Velocity() * 12 / 100;
    const IntVector3 aim = shot.target.aimDirection;
    const auto toGoalLine = [&](int64_t y) {
        return (IntVector3(side * GameDefines::pitchHalfWL, y, 0) - from).NormalizedOr({});
    };

    // How far off the middle he aims, where 1 is six times as far as the post
    const IntVector3 toCentre = toGoalLine(0);
    const SFix turn = IntVector3::SignedAngleXY(toCentre, aim);
    const IntVector3 toPost = toGoalLine(-side * FixMath::SignNonZero(turn) * GameDefines::goalHalfWidthL);
    SFix off = turn / (SFix::Abs(IntVector3::SignedAngleXY(toCentre, toPost)) * 6);

    // A person's shot goes neither wide nor, with a good shooter, straight at the keeper.
    if (team.IsLocalTeam()) {
        const SFix skill = 1 - FixMath::InverseLerp(1 - shooter.GetStat(PlayerStat::TechShot), 0, SFix::kHalf);
        const SFix least = SFix::Sqrt(skill) * SFix::kDotSix;
        off = off > 0 ? SFix::Clamp(off, least, SFix::kDotSeven) : SFix::Clamp(off, -SFix::kDotSeven, -least);
    }
    const SFix share = SFix::Pow(SFix::Abs(off), SFix::kDotSeven) * shooter.GetStat(PlayerStat::SpecialShotAngle);
    const int64_t y = -side * FixMath::SignNonZero(off) * SFix::ToLong(share * GameDefines::goalHalfWidthL * 9 / 10);
    const SFix help = shot.target.autoDirection;
    return (aim * (1 - help) + toGoalLine(y) * help).NormalizedOr(aim);
}

bool BallHeadingToGoal(IntVector3 from, IntVector3 to, int32_t side)
{
    if (from.z >= GameDefines::goalHeightL) return false;
    // Where the line of flight meets that of the goal, seen from above and from the side
    const auto upright = [](IntVector3 point) { return IntVector3(point.x, point.z, 0); };
    const IntVector3 above = FixSegment(from.Flat(), to.Flat()).IntersectLines(GameplayUtil::GetPitchEdgeSegment(side));
    const IntVector3 beside =
        FixSegment(upright(from), upright(to)).IntersectLines(GameplayUtil::GetGoalLineSegment(side));
    return std::abs(beside.y) < GameDefines::goalHeightL && std::abs(above.y) < GameDefines::goalHalfWidthL;
}

} // namespace AiEvaluator

} // namespace drevan
