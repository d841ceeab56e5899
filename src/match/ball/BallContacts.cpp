#include "match/ball/BallContacts.h"

#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

constexpr int32_t kRecentMs = 200;
constexpr SFix kJustNow = 0.01_fix; // the least recency of a touch that still counts

/// The combined effect of all body parts that the ball has hit.
struct Deflection {
    IntVector3 push;
    SFix strength;
    int32_t hits = 0;
    bool bySliding = false;
};

/// Returns whether the ball can hit the player by accident. Unless he is sliding or a goalkeeper, only balls from
/// opponents and free kicks can.
bool CanBeHit(const Match& match, const MatchPlayer& player, SFix opponentRecency)
{
    if (player.TouchRecency(kRecentMs, false) > kJustNow || player.HasSoleBallReach()) return false;
    const PlayerAction action = player.CurrentAction();
    const bool isSliding = action == PlayerAction::Sliding;
    if (!isSliding && opponentRecency <= kJustNow && !match.ball.IsFreeKick() && !player.IsGoalkeeper()) return false;
    if (action == PlayerAction::Movement || isSliding) return true;
    if (action != PlayerAction::Deflect && action != PlayerAction::Interfere) return false;
    // The player will play the ball on purpose, unless it has changed direction since he went for it.
    const auto sinceStart = static_cast<int32_t>(match.SimTime() - player.CurrentPlan().startTime);
    const IntVector3 expected = match.PerceptionFrameAt(sinceStart).PredictedBall(1000, &player);
    return IntVector3::Distance(expected, match.ball.PredictL(1000)) > 5000;
}

/// The distance in metres between the centre of the ball and a part of the player's body at which they touch.
SFix Reach(const MatchPlayer& player)
{
    if (player.HandContactAllowed()) return 0; // in spite of the name, he has to miss the ball
    SFix reach = GameDefines::kBallRadius;
    reach += player.HasBallInReach() ? -0.03_fix : 0.03_fix;
    const PlayerAction action = player.CurrentAction();
    if (action == PlayerAction::Sliding || action == PlayerAction::Interfere) {
        const SFix skill = player.GetStat(action == PlayerAction::Sliding ? PlayerStat::TechSlidingTackle
                                                                          : PlayerStat::TechStandingTackle);
        reach += 0.1_fix * (skill / 0.8_fix);
    }
    return reach;
}

/// Adds the player's effect on the ball. Returns false if an ability makes the ball go through him, which ends the
/// search for contacts in this tick.
bool CollideWith(Match& match, MatchPlayer& player, SFix opponentRecency, Deflection& result)
{
    const IntVector3 ball = match.ball.CurrentPos();
    const SFix reach = Reach(player) * 10000;
    const SFix kick = opponentRecency * 0.8_fix + 0.2_fix;
    const bool isSliding = player.CurrentAction() == PlayerAction::Sliding;
    bool isHit = false;
    for (const auto& [name, box] : player.Body().ColliderBoxes()) {
        if (IntVector3::Distance(ball, box.ClosestPoint(ball)) > SFix::ToLong(reach)) continue;
        if (!std::exchange(isHit, true) && !match.ball.CanTouchBall(player, true)) return false;
        result.bySliding |= isSliding;
        if (player.HandContactAllowed() && name.find("arm") != std::string_view::npos) continue;
        const bool isFreeBall = match.LastTouchRecency(kRecentMs, false) < kJustNow;
        if (isFreeBall && &player.GetTeam().ActivePlayer() == &player &&
            player.CurrentAction() != PlayerAction::Deflect) {
            player.SetBallContactFlag(true); // the player takes control of the ball instead
            continue;
        }
        const IntVector3 away = ball - box.Center();
        result.push += away.NormalizedOr({}) * kick + player.Velocity() * (1 - kick);
        ++result.hits;
        player.GetTeam().RegisterBallTouch(player, nullptr, TouchIntent::Accidental);
        const SFix distance = SFix::Clamp((away.Length() - reach) / box.Radius(), 0, 1);
        result.strength += (1 - distance) * 0.9_fix + 0.1_fix;
    }
    return true;
}

Deflection CollideWithPlayers(Match& match)
{
    constexpr int64_t kFar = 25000;
    Deflection result;
    for (MatchPlayer* player : match.CollectActivePlayers()) {
        const SFix opponentRecency = player->GetTeam().Opponent().LastTouchRecency(kRecentMs, false);
        const IntVector3 middle = player->Position() + IntVector3(0, 0, 8000);
        if (IntVector3::Distance(middle, match.ball.CurrentPos()) >= kFar) continue;
        if (!CanBeHit(match, *player, opponentRecency)) continue;
        if (!CollideWith(match, *player, opponentRecency, result)) break;
    }
    return result;
}

} // namespace

void ResolveBallContacts(Match& match)
{
    constexpr uint64_t kMinIntervalMs = 150;
    Ball& ball = match.ball;
    const uint64_t now = match.SimTime();
    const bool isHeld = match.ForcedBallOwner();
    // After a header, the ball passes through all bodies until CollisionNeg().
    if (isHeld || now <= ball.LastContactTime() + kMinIntervalMs || now <= ball.CollisionNeg()) return;

    const Deflection deflection = CollideWithPlayers(match);
    if (deflection.strength <= 0) return;
    const SFix strength = SFix::Clamp(deflection.strength, 0, 1);
    const IntVector3 velocity =
        DeflectedVelocity(ball.GetMovementL(), deflection.push / deflection.hits, strength, deflection.bySliding);
    const SFix x = FixMath::RandomRangeInt(-30, 30);
    const SFix y = FixMath::RandomRangeInt(-30, 30);
    const SFix z = FixMath::RandomRangeInt(-30, 30);
    ball.SetRotation(x, y, z, 0.5_fix * (strength / 2 + 0.5_fix));
    ball.Touch(velocity, PlayerAction::None, nullptr);
    ball.SetLastContactTime(now);
}

IntVector3 DeflectedVelocity(IntVector3 velocity, IntVector3 push, SFix strength, bool bySliding)
{
    push.z = SFix::ToLong(push.z * 0.6_fix);
    push.Normalize();
    const int64_t speed = velocity.Length();
    const IntVector3 bounced = push * 6 + push * speed * 6 / 10 / 10000 - velocity * 0.2_fix;
    const SFix share = strength / 2 + 0.5_fix;
    IntVector3 result = bounced * share + velocity * (1 - share);
    if (bySliding) {
        constexpr SFix kTackle = 1.3_fix;
        return {SFix::ToLong(result.x * kTackle), SFix::ToLong(result.y * kTackle), result.z};
    }
    if (result.Length() > speed) result = result.NormalizedOr({}) * speed / 10000 * 0.7_fix;
    return result;
}

} // namespace drevan
