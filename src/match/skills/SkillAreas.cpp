// The areas of the pitch that abilities reach: rectangles, sectors and halves.

#include "match/Match.h"
#include "match/skills/SkillUtil.h"
#include "math/FixLiteral.h"

namespace drevan::SkillUtil {

namespace {

// Turns the numeric parameters of an ability into places on the pitch and into the players
// standing there. Callers pass the acting player with a parameter list, and most functions either
// report a yes or no or append matches to the caller's list until it is full. Directions along the
// pitch are taken from the player's team, so the same numbers serve both sides.
MatchPlayer* OpponentWithBall(const MatchPlayer& caster)
{
    MatchPlayer* owner = caster.GetMatch().BallOwner();
    return owner && owner->TeamIndex() != caster.TeamIndex() ? owner : nullptr;
}

} // namespace

// Gives the middle line of a rectangle, from the caster towards a target. On false the points must
// not be used, though start may already be written.
bool GetRectPointsByAreaParam(const MatchPlayer& caster, Parameters p, IntVector3& start, IntVector3& end)
{
    const MatchTeam& team = caster.GetTeam();
    if (At(p, 0) != 1) return false;
    start = caster.Position();
    const int64_t length = int64_t{At(p, 3)} * 100;

    IntVector3 far;
    const MatchPlayer* toward = nullptr;
    switch (At(p, 1)) {
    case 1: far = GameDefines::goalLineCenterPos * team.AttackSide(); break; // the opponents' goal
    case 2: toward = team.Opponent().Goalkeeper(); break;
    case 3: toward = team.BallPartner(&caster); break;
    case 4: end = start.ExtendedBy(length); return true;  // away from the centre spot
    case 5: end = start.ExtendedBy(-length); return true; // towards it
    case 6: toward = OpponentWithBall(caster); break;
    default: return false;
    }
    // Case 1 aims at a place, so only the other cases that reach this line need a player.
    if (At(p, 1) != 1 && !toward) return false;
    if (toward) far = toward->Position();
    const int64_t distance = IntVector3::Distance(far, start);
    // The line stops at a target that is nearer than its length. Otherwise it is scaled: a fourth
    // value of 500 gives 50000 units, so with the target 200000 away, end lies a quarter of the
    // way there.
    end = distance < length ? far : start + (far - start) * (SFix(length) / distance);
    return true;
}

bool PointInArea(IntVector3 point, IntVector3 a, IntVector3 b, SFix halfWidth)
{
    const SFix across = (b - a).Heading() + 0.5_fix * SFix::kPi;
    const SFix x = halfWidth * SFix::Cos(across), y = halfWidth * SFix::Sin(across);
    const IntVector3 corners[] = {
        IntVector3::FromSFix3(a.x - x, a.y - y, 0),
        IntVector3::FromSFix3(a.x + x, a.y + y, 0),
        IntVector3::FromSFix3(b.x + x, b.y + y, 0),
        IntVector3::FromSFix3(b.x - x, b.y - y, 0),
    };
    int32_t sides = 0;
    for (size_t i = 0; i < 4; ++i) {
        const int64_t turn = IntVector3::Cross(point - corners[i], corners[(i + 1) % 4] - corners[i]).z;
        sides += (turn > 0) - (turn < 0);
    }
    // Inside, the point is on the same side of all four edges, giving 4 or -4 depending on the
    // winding. A point on an edge adds 0 there and counts as outside.
    return std::abs(sides) == 4;
}

void CollectTargetsByRule(const MatchPlayer& caster, PlayerList& list, int32_t mode, Parameters p, bool behind)
{
    const MatchTeam& team = caster.GetTeam();
    PlayerList found;
    if (mode == 4) {
        if (MatchPlayer* owner = OpponentWithBall(caster)) found.push_back(owner);
    } else if (mode == 2 || mode == 3) {
        found = AiEvaluator::PlayersWithin(mode == 2 ? team : team.Opponent(), caster.Position(), At(p, 0));
    }
    const int32_t opening = At(p, 1);
    for (MatchPlayer* player : found) {
        IntVector3 direction = player->Position() - caster.Position();
        if (behind) direction = -direction;
        const SFix angle = IntVector3::SignedAngleXY(direction, caster.FacingDirection()) * (SFix(180) / SFix::kPi);
        // The opening is the full angle, so 90 accepts 45 degrees to either side. The caster has
        // no direction from himself and skips the test.
        const bool isInside = opening == 360 || player == &caster || SFix::Abs(angle * 2) <= opening;
        if (isInside && !list.IsFull()) list.push_back(player);
    }
}

void CollectAreaTargets(const MatchPlayer& caster, PlayerList& list, int32_t mode, Parameters p)
{
    CollectTargetsByRule(caster, list, mode, p.empty() ? p : p.subspan(1), At(p, 0) == 1);
}

void GetPlayerInArea(const MatchPlayer& caster, PlayerList& list, int32_t half, SkillTargetSide side)
{
    const MatchTeam& team = caster.GetTeam();
    PlayerList found;
    FindTargets(caster, found, side, 3, {});
    const int64_t goal = half == 1 ? team.AttackSide() : team.OwnGoalSide();
    // Players exactly on the halfway line belong to neither half.
    for (MatchPlayer* player : found)
        if (player->Position().x * goal > 0 && !list.IsFull()) list.push_back(player);
}

bool IsWithinDistance(const MatchPlayer& a, const MatchPlayer& b, int32_t metres)
{
    return IntVector3::Distance(a.Position(), b.Position()) <= int64_t{metres} * 10000;
}

bool IsInArea(const MatchPlayer& player, const std::array<int64_t, 4>& area)
{
    if (area == std::array<int64_t, 4>()) return true;
    const auto [x1, y1, x2, y2] = area;
    const int64_t x = player.Position().x * player.GetTeam().AttackSide(), y = player.Position().y;
    const bool isAlong = std::min(x1, x2) < x && x < std::max(x1, x2);
    // The band applies to both wings: 50000 to 100000 also accepts y = -70000. Unlike the x
    // limits, y1 has to be below y2.
    return isAlong && ((y1 < y && y < y2) || (-y2 < y && y < -y1));
}

} // namespace drevan::SkillUtil
