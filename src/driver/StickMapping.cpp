#include "driver/StickMapping.h"

#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

IntVector3 UnitOf(IntVector3 vector) { return vector.NormalizedOr({}); }

/// The stick's up points along that way.
IntVector3 TurnAlong(IntVector3 stick, IntVector3 way)
{
    const SFix turn = IntVector3::SignedAngleXY(UnitOf(way), IntVector3::AxisX) - 1.5_fix;
    return UnitOf(stick).RotatedXY(turn);
}

IntVector3 AttackedGoal(const Match& match) { return {match.UserTeam().AttackSide() * GameDefines::pitchHalfWL, 0, 0}; }

/// From behind the user's player toward the goal that he attacks.
IntVector3 WayAhead(const Match& match)
{
    const IntVector3 ball = match.ball.PredictL(0);
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    const IntVector3 from = player ? player->Position() : ball + UnitOf(ball - AttackedGoal(match));
    return ball + IntVector3::AxisX * match.UserTeam().AttackSide() - from;
}

} // namespace

void StickMapping::SetAim(IntVector3 direction)
{
    isFrozen = false;
    held = direction;
    aimAngle = FixMath::Wrap(-31416, 31416, -FixMath::Atan2L(10000 * direction.x, 10000 * direction.y));
}

IntVector3 StickMapping::Map(IntVector3 stick, const PitchView& view, const Match& match)
{
    const auto alongside = [&](int32_t side) {
        return side < 1 ? IntVector3(-stick.y, stick.x, 0) : IntVector3(stick.y, -stick.x, 0);
    };
    const bool isStill = stick == IntVector3();
    switch (view.kind) {
    case PitchView::Vertical: return alongside(match.UserTeam().AttackSide());
    case PitchView::Penalty: return alongside(view.side);
    case PitchView::Follow:
        if (!isStill) held = TurnAlong(stick, WayAhead(match));
        return held;
    case PitchView::FreeKick:
        if (!isStill && !isFrozen) held = TurnAlong(stick, AttackedGoal(match) - match.ball.PredictL(0));
        return held;
    case PitchView::Corner:
        if (!isStill && !isFrozen) held = UnitOf(MoveCornerAim(stick));
        return held;
    default: return stick;
    }
}

/// A corner is aimed into the quadrant that holds the pitch; a stick that leaves it pushes the aim onto its edge.
IntVector3 StickMapping::MoveCornerAim(IntVector3 stick) const
{
    const IntVector3 turned = UnitOf(stick).RotatedXYL(aimAngle);
    const int64_t x = FixMath::SignNonZeroL(held.x), y = FixMath::SignNonZeroL(held.y);
    if (FixMath::SignNonZeroL(turned.x) == x && FixMath::SignNonZeroL(turned.y) == y) return turned;
    const bool keepsX = (stick.x < 0) == (x != y);
    return keepsX ? IntVector3(held.x, y, 0) : IntVector3(x, held.y, 0);
}

} // namespace drevan
