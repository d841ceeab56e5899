/*
 * Settles, once a tick, what happens between active players who come near each other. Close pairs
 * go through Jostle, which weighs the two against each other, pushes overlapping bodies apart,
 * notes the contact and may make one of them fall; slides and charges are then tested separately
 * by Tackle. The result of Balance feeds both the push and the risk of falling, so it is worked
 * out first. Bodies move while pairs are handled, so later pairs see the new positions, but
 * dragging waits until the contacts of all pairs are known.
 */
#include "match/players/BodyContests.h"

#include "animation/HumanoidAnimation.h"
#include "data/ConfigTable.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

// Distances between two players
constexpr int64_t kBodyRadius = 2879, kInfluenceRange = 4319;
constexpr int64_t kOverlap = 2 * kBodyRadius;
constexpr int64_t kClose = 2 * (kBodyRadius + kInfluenceRange);
constexpr int64_t kCollisionRange = 2 * kBodyRadius + kInfluenceRange;
constexpr int64_t kTackleReach = 20000;

bool IsTackling(const MatchPlayer& player)
{
    const int32_t frame = player.CurrentPlan().frame;
    return player.CurrentAction() == PlayerAction::Charge ||
           (player.CurrentAction() == PlayerAction::Sliding && frame >= 6 && frame <= 27);
}

/// Returns how much the player's action adds to the risk that others fall.
SFix Aggression(const MatchPlayer& player)
{
    if (player.CurrentAction() == PlayerAction::Interfere) return 0.1_fix;
    const bool isHard = player.CurrentAction() == PlayerAction::Sliding ||
                        player.ActiveSpecialMove() & SpecialMove::Charge ||
                        player.ActiveSpecialMove() & SpecialMove::Pressure;
    return isHard ? 0.3_fix : SFix::kZero;
}

// The limits are exclusive: the 0.3 that a slide adds isn't enough by itself to bring anybody
// down, while 0.31 gives level 1.
int32_t FallLevel(SFix score) { return score > 0.95_fix ? 3 : score > 0.5_fix ? 2 : score > 0.3_fix ? 1 : 0; }

} // namespace

BodyContests::BodyContests(Match& match) : match(match)
{
    const auto& factors = match.skillConstants.table->Variables.CollisionResultFactor;
    // The factors are assigned by position, so this order has to match the one in the
    // configuration table.
    std::tie(attackFactor, defenceFactor, skillFactor, strengthFactor, teamFactor, staminaFactor, averageStat) =
        std::tuple_cat(factors);
}

void BodyContests::Resolve()
{
    const PlayerList players = match.CollectActivePlayers();
    std::array<Contestant, kMaxPlayers> contestants;
    for (size_t i = 0; i < players.size(); ++i)
        contestants[i].player = players[i];

    for (size_t i = 0; i < players.size(); ++i)
        for (size_t j = i + 1; j < players.size(); ++j)
            ResolvePair(contestants[i], contestants[j]);
    // The array has kMaxPlayers entries, and those past the last player hold a null pointer.
    // DragAlong returns on their empty contact lists before it touches the player.
    for (const Contestant& contestant : contestants)
        DragAlong(contestant);
}

void BodyContests::ResolvePair(Contestant& first, Contestant& second)
{
    MatchPlayer &a = *first.player, &b = *second.player;
    const IntVector3 offset = a.Position() - b.Position();
    if (offset.SqrLength() >= kTackleReach * kTackleReach) return;
    const int64_t distance = offset.Length();
    // When Jostle returns false the pair is done, so an attacker who is let through can't be
    // tackled by this defender now either.
    if (distance < kClose && !Jostle(first, second, distance)) return;
    if (IsTackling(a) && !IsTackling(b)) Tackle(a, b);
    if (IsTackling(b) && !IsTackling(a)) Tackle(b, a);
}

/// Lets the others who touch the player drag him along a little.
void BodyContests::DragAlong(const Contestant& contestant)
{
    SFix total;
    for (const PlayerContact& contact : contestant.contacts)
        total += contact.weight;
    if (total <= 0) return;
    MatchPlayer& player = *contestant.player;
    IntVector3 drag;
    // Each contact counts by its weight times its part of the total, so more contacts don't mean
    // more drag: one of weight 0.25 gives 0.25 of the velocity difference, and two such with equal
    // velocities give 0.125 each, again 0.25.
    for (const PlayerContact& contact : contestant.contacts)
        drag += (contact.other->Velocity() - player.Velocity()) * contact.weight * (contact.weight / total);
    player.Translate(drag / 100);
}

/// Returns false if an ability lets the attacker through.
bool BodyContests::Jostle(Contestant& first, Contestant& second, int64_t distance)
{
    MatchPlayer &a = *first.player, &b = *second.player;
    const bool firstAttacks = a.TeamIndex() == match.PossessingSide();
    MatchPlayer &attacker = firstAttacks ? a : b, &defender = firstAttacks ? b : a;
    const int16_t level = attacker.TouchLevel();
    if (defender.ResolveTouchLevel(level, &attacker) < level) return false;

    // Two players on exactly the same spot have no direction between them, so a fixed axis gives
    // the push somewhere to go.
    Encounter encounter{a, b, distance, (a.Position() - b.Position()).NormalizedOr(IntVector3::NegAxisY), {}, {}};
    // Has to come before DrainStamina, because the balance depends on the stamina that abilities
    // may use up there.
    encounter.balance = Balance(encounter);
    const bool hasDrained = DrainStamina(encounter);
    // A balance of 0.4 gives a share of 0.7, so b clears 70 % of the overlap. A player who is
    // faster than his opponents holds his ground entirely.
    encounter.share = a.IsFasterThanOpponents()   ? SFix::kOne
                      : b.IsFasterThanOpponents() ? SFix::kZero
                                                  : encounter.balance / 2 + 0.5_fix;
    if (distance < kOverlap) Separate(encounter);

    // The gap runs from 0 for touching bodies to 1 at kClose. Halfway, at 10077, the weight is
    // still 0.87 * 0.25, about 0.22: the pull fades slowly at first and drops sharply near the
    // edge.
    const SFix gap = SFix(std::max<int64_t>(distance - kOverlap, 0)) / (2 * kInfluenceRange);
    const SFix weight = SFix::Pow(SFix::Clamp(1 - gap, 0, 1), 0.2_fix) * 0.25_fix;
    first.contacts.push_back({&b, weight * (1 - encounter.share)});
    second.contacts.push_back({&a, weight * encounter.share});

    const bool isHard = hasDrained || distance < kOverlap;
    if (isHard && !a.IsHighBallAtReach() && !b.IsHighBallAtReach()) BringDown(encounter, hasDrained);
    return true;
}

SFix BodyContests::Balance(const Encounter& encounter) const
{
    const MatchPlayer &a = encounter.a, &b = encounter.b;
    if (a.CurrentAction() == PlayerAction::Trip) return -1;
    if (b.CurrentAction() == PlayerAction::Trip) return 1;

    const auto turnedAway = [](const MatchPlayer& player, IntVector3 away) {
        const IntVector3 front = player.FacingDirection().RotatedXY(player.SnappedMoveAngle() * 7 / 10);
        return SFix::Clamp(SFix(IntVector3::Dot(front, away)) / 10000 / 2 + 0.5_fix, 0, 1);
    };
    // -away points from a to b, so b loses ground when he has his back to a, and the reverse for
    // a. Either side counts for at most 0.3.
    SFix balance = turnedAway(b, -encounter.away) * 3 / 10 - turnedAway(a, encounter.away) * 3 / 10;
    // The faster one is less stable: a lead of a full kSprintVelocity costs him 0.1, and the cap
    // is 0.2.
    const SFix speedDifference = (a.GaitSpeed() - b.GaitSpeed()) / GameDefines::kSprintVelocity / 10;
    balance -= SFix::Clamp(speedDifference, -0.2_fix, 0.2_fix);
    balance += StrengthShare(a, b) * 2 - 1;
    if (a.ActiveSpecialMove() & SpecialMove::Charge) balance -= 0.2_fix;
    if (b.ActiveSpecialMove() & SpecialMove::Charge) balance += 0.2_fix;
    balance = SFix::Clamp(balance, -1, 1);

    // Headers override everything above but a trip. Two headers are decided by the sign, without a
    // draw.
    const bool aHeads = a.IsHeaderAnim(), bHeads = b.IsHeaderAnim();
    if (aHeads && bHeads) return FixMath::SignNonZero(balance);
    return aHeads ? SFix(1) : bHeads ? SFix(-1) : balance;
}

/// Lets abilities react to a collision between opponents. Returns whether that has cost either of them stamina.
bool BodyContests::DrainStamina(const Encounter& encounter)
{
    MatchPlayer &a = encounter.a, &b = encounter.b;
    if (a.TeamIndex() == b.TeamIndex() || encounter.distance >= kCollisionRange) return false;
    // Abilities may spend stamina while the event is dispatched, so the values from before are
    // kept to compare with.
    const SFix staminaA = a.Stamina(), staminaB = b.Stamina();
    const auto collide = [this](const MatchPlayer& player, const MatchPlayer& other) {
        constexpr SFix kMinMomentum = 1.1_fix;
        if (player.GetTeam().Momentum() < kMinMomentum) return false;
        match.events.Dispatch({.trigger = SkillTrigger::BodyCollisionSP,
                               .player = player.GetPlayerIndex(),
                               .other = other.GetPlayerIndex()});
        return true;
    };
    // At most one event is sent per pair: b gets his turn only if the momentum of a's team is too
    // low.
    if (!collide(a, b)) collide(b, a);
    return a.Stamina() != staminaA || b.Stamina() != staminaB;
}

void BodyContests::Separate(const Encounter& encounter)
{
    constexpr int64_t kMaxPush = 800;
    // This is half of the overlap, which the factor 2 below makes up for. At a distance of 4758 it
    // is 500; with a share of 0.7, a moves 300 and b 700, together the full 1000.
    const int64_t overlap = kBodyRadius - encounter.distance / 2;
    // A player who runs into the one with the ball is led around him.
    const auto stepAround = [](const MatchPlayer& player, const MatchPlayer& owner) {
        const auto beside = [&owner](SFix angle) {
            return owner.Position() + owner.FacingDirection().RotatedXY(angle) * kBodyRadius * 2 / 10000;
        };
        const IntVector3 position = player.Position();
        // The two points lie 54 degrees to either side of where the owner faces, two body radii
        // from him.
        const IntVector3 left = beside(0.3_fix * SFix::kPi), right = beside(-0.3_fix * SFix::kPi);
        const bool isLeft = IntVector3::Distance(position, left) < IntVector3::Distance(position, right);
        const IntVector3 step = ((isLeft ? left : right) - position).ClampedLength(100);
        return step * player.GetStat(PlayerStat::TechDribble) * 3 / 10;
    };
    const auto hasBall = [this](const MatchPlayer& player) {
        return match.BallOwner() == &player && player.HasBallInReach();
    };

    MatchPlayer &a = encounter.a, &b = encounter.b;
    IntVector3 pushA = encounter.away * overlap * (1 - encounter.share) * 2 / 10000;
    IntVector3 pushB = -encounter.away * overlap * encounter.share * 2 / 10000;
    if (hasBall(b))
        pushA += stepAround(a, b);
    else if (hasBall(a))
        pushB += stepAround(b, a);
    // The cap covers push and side step together; the rest of a deep overlap is left for later
    // ticks.
    a.Translate(pushA.ClampedLength(kMaxPush));
    b.Translate(pushB.ClampedLength(kMaxPush));
}

void BodyContests::BringDown(const Encounter& encounter, bool hasDrained)
{
    MatchPlayer &a = encounter.a, &b = encounter.b;
    const int64_t distance = IntVector3::Distance(a.PositionIn(30), b.PositionIn(30));
    const SFix closeness = 1 - FixMath::InverseLerpToSFix(distance, 0, kOverlap);
    const auto danger = [&](MatchPlayer& player, const MatchPlayer& other, SFix weakness) {
        // A push strength of 2000 already counts in full. With half of that and a closeness of 1,
        // the impact is (0.5 + 2) / 3, about 0.83.
        const SFix push = SFix::Clamp(SFix(player.Body().PushStrength()) / 10000 * 5, 0, 1);
        const SFix impact = (push + SFix::Pow(closeness, 0.4_fix) * 2) / SFix(3);
        return impact * FixMath::SineEase(weakness, 1) + Aggression(other);
    };
    const SFix advantage = (encounter.balance + 1) / 2;
    SFix scoreA = danger(a, b, 1 - advantage), scoreB = danger(b, a, advantage);
    if (a.TeamIndex() == b.TeamIndex()) {
        scoreA -= 0.2_fix;
        scoreB -= 0.2_fix;
    } else {
        a.OnBodyCollision(b);
        b.OnBodyCollision(a);
        scoreA += a.ContestBonus();
        scoreB += b.ContestBonus();
    }
    a.SetContestBonus(0);
    b.SetContestBonus(0);

    // Only one of the two falls.
    const bool isAWorse = scoreA > scoreB;
    int32_t levelA = FallLevel(scoreA), levelB = FallLevel(scoreB);
    // Scores of 0.6 and 0.4 give levels 2 and 1, and the 1 is dropped. On equal scores b falls.
    if (levelA > 0 && levelB > 0) (isAWorse ? levelB : levelA) = 0;
    // After a drain, the one worse off falls at exactly level 2, whether his score gave 0 or 3.
    if (hasDrained) (isAWorse ? levelA : levelB) = 2;

    const auto directionOf = [](const MatchPlayer& player, const MatchPlayer& other, IntVector3 away) {
        return (player.Velocity() / 10 + other.Velocity() * 6 / 100 + away).NormalizedOr(away);
    };
    const auto levelOf = [](const MatchPlayer& player, int32_t level) {
        return level == 1 && player.IsFasterThanOpponents() ? 2 : level;
    };
    if (levelA > 0) Fall(a, directionOf(a, b, encounter.away), levelOf(a, levelA), b);
    if (levelB > 0) Fall(b, directionOf(b, a, -encounter.away), levelOf(b, levelB), a);
    if (levelA > 0 || levelB > 0) return;

    // When a player wins the ball from the other team, he knocks over whoever is in contact with him. That isn't a
    // foul.
    const MatchPlayer* toucher = match.LastToucher();
    const auto winsBall = [toucher](const MatchPlayer& player) {
        return toucher && toucher->TeamIndex() != player.TeamIndex() && player.IsFasterThanOpponents();
    };
    // Calls ResolveContest directly, since Fall would have the referee judge the contact.
    if (winsBall(a)) b.ResolveContest(directionOf(b, a, -encounter.away), 2, a);
    if (winsBall(b)) a.ResolveContest(directionOf(a, b, encounter.away), 2, b);
}

void BodyContests::Fall(MatchPlayer& player, IntVector3 direction, int32_t level, MatchPlayer& opponent)
{
    const int32_t injury = player.ResolveContest(direction, level, opponent);
    match.referee.JudgeContact(player, opponent, level, injury);
}

/// Makes the victim fall if any part of the attacker's body hits him in a slide or charge.
void BodyContests::Tackle(MatchPlayer& attacker, MatchPlayer& victim)
{
    const int32_t frame = attacker.CurrentPlan().frame;
    // With 40 frames, hits count from frame 11 to 33. For a slide, IsTackling already sets the end
    // at 27.
    const bool isInTime = frame >= 11 && frame < attacker.Humanoid().CurrentAnimation().FrameCount() - 6;
    if (!isInTime) return;
    const int32_t level = attacker.CurrentAction() == PlayerAction::Sliding ? 3 : 2;
    const auto& boxes = victim.Humanoid().ColliderBoxes();
    for (const auto& part : attacker.Humanoid().ColliderBoxes()) {
        const auto hits = [&part](const auto& other) { return part.box.Intersects(other.box); };
        if (std::ranges::any_of(boxes, hits)) Fall(victim, victim.FacingDirection(), level, attacker);
    }
}

/// Returns a's share of the strength of both players together.
SFix BodyContests::StrengthShare(const MatchPlayer& a, const MatchPlayer& b) const
{
    // Each player's stamina is first reduced by the other's power. With powers of 60 and 40, 90 of
    // 100 stamina each and a staminaFactor of 0.5, a weighs 60 * (0.5 + 0.5) = 60 and b 40 * (0.3
    // + 0.5) = 32, so a's share is about 0.65.
    const SFix powerA = Power(a, b), powerB = Power(b, a);
    const auto weight = [this](const MatchPlayer& player, SFix power, SFix otherPower) {
        const SFix stamina = SFix::Max(0, player.Stamina() - otherPower) / player.MaxStamina();
        return power * (stamina + staminaFactor);
    };
    const SFix weightA = weight(a, powerA, powerB), weightB = weight(b, powerB, powerA);
    return SFix::Clamp(weightA / (weightA + weightB), 0, 1);
}

/// Returns how strong the player is against the other: as an attacker if his team has the momentum, or as a defender.
SFix BodyContests::Power(const MatchPlayer& player, const MatchPlayer& other) const
{
    const MatchTeam& team = player.GetTeam();
    const bool attacks = team.Momentum() >= team.Opponent().Momentum();
    const auto rating = [&player](StatKind kind) { return player.GetPlayerData().GetGreenStat(kind, false); };
    // Measured from the average, so an average player's stats leave his power as it is, and lower
    // ones reduce it.
    const auto stat = [&](PlayerStat which) { return player.GetStat(which, 0, true) - averageStat / 100; };

    const StatKind kind = attacks ? StatKind::Dribble : StatKind::Defence;
    SFix power = rating(kind) * 2;
    // What counts is whether the attacking one heads the ball: the player himself, or the other if
    // the player defends.
    if ((attacks ? player : other).IsHeaderAnim())
        power = rating(attacks ? StatKind::Shot : StatKind::Defence) + rating(StatKind::Body);
    power *= attacks ? attackFactor : defenceFactor;

    const PlayerStat withBall = attacks ? PlayerStat::TechBallControl : PlayerStat::TechStandingTackle;
    const SFix skill = stat((attacks ? player : other).HasBallInReach() ? withBall : PlayerStat::PhyBalance);
    power *= 1 + skill * skillFactor + stat(PlayerStat::Phystrength) * strengthFactor;
    return power + teamFactor * team.GetTeamData().TeamPower / 100000;
}

} // namespace drevan
