#include "driver/StickMapping.h"

#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

IntVector3 UnitOf(IntVector3 vector) { return vector.NormalizedOr({}); }

/// Turns the stick's direction so that "up" on the stick points along `up`.
IntVector3 TurnAlong(IntVector3 stick, IntVector3 up)
{
    const SFix turn = IntVector3::SignedAngleXY(UnitOf(up), IntVector3::AxisX) - 1.5_fix; // about a quarter turn
    return UnitOf(stick).RotatedXY(turn);
}

/// Returns the direction without the part that would take the user's player into the boards around the pitch.
IntVector3 KeptInside(IntVector3 stick, const Match& match)
{
    constexpr int64_t kRoom = 15000; // how far beyond the lines he may run and still stop in time
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    if (!player) return stick;
    const IntVector3 place = player->Position();
    const auto isOut = [](int64_t at, int64_t move, int64_t edge) { return at * move > 0 && std::abs(at) > edge; };
    const bool keepsX = !isOut(place.x, stick.x, GameDefines::pitchHalfWL + kRoom);
    const bool keepsY = !isOut(place.y, stick.y, GameDefines::pitchHalfHL + kRoom);
    return keepsX && keepsY ? stick : UnitOf({keepsX ? stick.x : 0, keepsY ? stick.y : 0, 0});
}

IntVector3 AttackedGoal(const Match& match) { return {match.UserTeam().AttackSide() * GameDefines::pitchHalfWL, 0, 0}; }

/// Returns the direction that is up in the follow view: from the user's player to just ahead of the ball.
IntVector3 ForwardDirection(const Match& match)
{
    const IntVector3 ball = match.ball.PredictL(0);
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    const IntVector3 from = player ? player->Position() : ball + UnitOf(ball - AttackedGoal(match));
    return ball + IntVector3::AxisX * match.UserTeam().AttackSide() - from;
}

/// Returns whether the user has begun a kick that their player hasn't carried out yet.
bool IsKicking(const Match& match)
{
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    return player && player->Controller().State().action.mode == ButtonAction::Mode::Attacking;
}

} // namespace

void StickMapping::SetAim(IntVector3 direction)
{
    aim = direction;
    turningSteps = 0;
    // The factors of 10000 cancel out.
    aimAngle = FixMath::Wrap(-31416, 31416, -FixMath::Atan2L(10000 * direction.x, 10000 * direction.y));
}

IntVector3 StickMapping::Map(IntVector3 stick, const PitchView& view, const Match& match)
{
    const int64_t ahead = match.UserTeam().AttackSide();
    const bool isStill = stick == IntVector3();
    switch (view.kind) {
    case PitchView::Vertical:
    case PitchView::Penalty: return RunOrAim({stick.y * ahead, -stick.x * ahead, 0}, match);
    case PitchView::Follow: return RunOrAim(isStill ? stick : TurnAlong(stick, ForwardDirection(match)), match);
    case PitchView::FreeKick:
        return RunOrAim(isStill ? stick : TurnAlong(stick, AttackedGoal(match) - match.ball.PredictL(0)), match);
    case PitchView::Corner: return Aim(isStill ? stick : UnitOf(MoveCornerAim(stick)), match);
    default: return RunOrAim(stick, match);
    }
}

IntVector3 StickMapping::RunOrAim(IntVector3 direction, const Match& match)
{
    if (!match.IsSetPieceRunning()) aim = {};
    return aim == IntVector3() ? KeptInside(direction, match) : Aim(direction, match);
}

IntVector3 StickMapping::Aim(IntVector3 direction, const Match& match)
{
    if (direction != IntVector3() && !IsKicking(match))
        TurnAim(direction, match);
    else
        turningSteps = 0;
    return aim;
}

/// Turns the aim towards the stick's direction: slowly at first, and faster the longer the stick is pushed. This also
/// gives keys a fine aim, although they have only eight directions.
void StickMapping::TurnAim(IntVector3 direction, const Match& match)
{
    // In radians: the largest turn in the first input step, and how much larger it gets with each further step
    constexpr SFix kSlowest = 0.015_fix, kSpeedUp = 0.0025_fix;
    const SFix maxTurn = kSlowest + kSpeedUp * turningSteps++;
    const SFix turn = IntVector3::SignedAngleXY(direction, aim);
    aim = UnitOf(aim.RotatedXY(SFix::Clamp(turn, -maxTurn, maxTurn)));
    if (match.GetSetPieceType() != SetPieceType::Penalty) return;

    // A penalty that is aimed further aside misses the goal.
    constexpr SFix kWidest = 0.65_fix;
    const IntVector3 toGoal = UnitOf(AttackedGoal(match) - match.ball.PredictL(0).Flat());
    const SFix aside = IntVector3::SignedAngleXY(aim, toGoal);
    if (SFix::Abs(aside) > kWidest) aim = UnitOf(toGoal.RotatedXY(kWidest * SFix::Sign(aside)));
}

/// Returns a corner's new aim. It stays within the quadrant in which the pitch lies: a stick that points out of it
/// moves the aim to the quadrant's edge.
IntVector3 StickMapping::MoveCornerAim(IntVector3 stick) const
{
    const IntVector3 turned = UnitOf(stick).RotatedXYL(aimAngle);
    const int64_t x = FixMath::SignNonZeroL(aim.x), y = FixMath::SignNonZeroL(aim.y);
    if (FixMath::SignNonZeroL(turned.x) == x && FixMath::SignNonZeroL(turned.y) == y) return turned;
    const bool keepsX = (stick.x < 0) == (x != y);
    return keepsX ? IntVector3(aim.x, y, 0) : IntVector3(x, aim.y, 0);
}

} // namespace drevan
