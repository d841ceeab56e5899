// What the computer's players do while the ball is dead or a set piece is taken.

#include "animation/AnimationDatabase.h"
#include "match/ai/AiController.h"
#include "match/ai/Interception.h"
#include "match/ai/Kicks.h"
#include "match/ai/PlayersNear.h"
#include "match/ai/Receivers.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

// The tests go from the live ball to the dead one, so a goal matters only when the ball is out of
// play and no restart is awaited. The forced ball owner counts as a taker too, which sends a
// goalkeeper with the ball in his hands down the same path.
void AiController::AddDeadBallCandidates(ActionCandidateList& list)
{
    const bool isTaker = IsSetPieceTaker() || match.ForcedBallOwner() == &Player();
    if (match.IsBallInPlay() && isTaker)
        TakeSetPiece(list);
    else if (match.IsBallInPlay() || match.IsAwaitingRestart())
        AddRunCandidate(list, {Player().FacingDirection(), 0});
    else if (match.IsGoalScored())
        Celebrate(list);
    else
        WalkBack(list);
}

/// The scorer runs to the corner flag, and team-mates who are near run after him.
void AiController::Celebrate(ActionCandidateList& list) const
{
    constexpr int64_t kFromFlag = 50000;
    const MatchPlayer& player = Player();
    const IntVector3 place = player.Position(), facing = player.FacingDirection();
    const MatchPlayer* scorer = Team().LastToucher();
    // The ball's x gives the end and the last toucher's y the nearer flag there, so the whole side
    // shares one corner.
    const int64_t end = match.ball.CurrentPos().x > 0 ? 1 : -1;
    const int64_t flank = scorer ? (scorer->Position().y > 0 ? 1 : -1) : Team().OwnGoalSide();
    const IntVector3 corner = {GameDefines::pitchHalfWL * end, GameDefines::pitchHalfHL * flank, 0};

    const bool hasScored = match.State().scoringTeamIndex == Team().TeamIndex();
    const IntVector3 toCorner = corner - place;
    // From 40 m this asks for 400000 / 4, or 10 m/s, before the clamp. It lasts only if the side
    // has no last toucher; the side that conceded stays at 0.
    Course course = {toCorner.NormalizedOr(facing),
                     hasScored ? AnimationDatabase::ClampSpeedKey(toCorner.Length() / 4) : 0};
    IntVector3 look = place + facing * 1000;
    if (hasScored && scorer) {
        look = place + scorer->FacingDirection() * 100;
        // Team-mates less than 20 m away cover half their distance per second, such as 5 m/s from
        // 10 m, and so slow down as they catch up.
        const IntVector3 toScorer = scorer->Position() - place;
        if (scorer == &player) // stops before the flag, where an assistant referee may stand
            course.speed = AnimationDatabase::ClampSpeedKey((toCorner.Length() - kFromFlag) * 2);
        else if (toScorer.Length() < 200000)
            course = {toScorer.NormalizedOr(facing), AnimationDatabase::ClampSpeedKey(toScorer.Length() / 2)};
        else
            course.speed = 0;
    }
    AddRunCandidate(list, course, look);
}

/// Between a stoppage and its restart, the players trot towards the centre of the pitch.
void AiController::WalkBack(ActionCandidateList& list) const
{
    const MatchPlayer& player = Player();
    const IntVector3 facing = player.FacingDirection();
    const IntVector3 toCentre = (-player.Position()).NormalizedOr(facing);
    Course course = {match.ForcedBallOwner() == &player ? toCentre : facing, 0};
    if (!match.IsSetPieceRunning()) {
        const SFix slower = SFix::Random(0, 3.2_fix);
        // Each call asks for 5% less than the present gait, minus the random part: 6 m/s becomes
        // 5.7 and, with a draw of 1.7, 4 m/s.
        const SFix speed = AnimationDatabase::ClampSpeed(player.GaitSpeed() * 95 / 100 - slower);
        course.direction = (facing * 0.6_fix + toCentre * 0.4_fix).NormalizedOr(facing);
        // The coming taker turns with the others but keeps speed 0.
        if (Team().GetTeamAi().SetPieceTaker() != &player) course.speed = FixMath::Scaled(speed);
    }
    AddRunCandidate(list, course);
}

// Adds the kick first, since the list is in order of preference, and then a course even if there
// is no kick, so the body isn't left without a proposal.
void AiController::TakeSetPiece(ActionCandidateList& list)
{
    const MatchPlayer& player = Player();
    const SetPieceType kind = Team().GetTeamAi().SetPieceKind();
    const bool holdsBall = match.ForcedBallOwner() == &player;
    const std::optional<ActionCandidate> kick =
        kind == SetPieceType::Penalty ? PenaltyCandidate() : SetPieceCandidate(kind);
    if (kick) list.push_back(*kick);

    // A taker with the ball in his hands turns to where he will play it. Others run up to the ball.
    const IntVector3 facing = player.FacingDirection();
    if (holdsBall) {
        const IntVector3 toCentre = (-player.Position()).NormalizedOr(facing);
        // The kick's launch is already worked out here, so the holder turns to the kick that he
        // proposes. One without a flat part falls back to the centre.
        const IntVector3 direction = kick ? kick->target.launchDirection.Flat().NormalizedOr(toCentre) : toCentre;
        AddRunCandidate(list, {direction, 0}, player.Position() + direction * 10);
    } else {
        const auto steering = AiEvaluator::DribbleTouchSteer(Perception(), player, GameDefines::kWalkVelocityL);
        AddRunCandidate(list, steering.course, player.Position() + steering.aim * 10);
    }
}

// Draws side and strength anew at each call and stores neither, so the proposed shot can change
// between calls. It sets the launch itself and doesn't go through BuildKick.
ActionCandidate AiController::PenaltyCandidate() const
{
    const MatchPlayer& player = Player();
    const SFix aside = FixMath::RandomRangeInt(-5, 5);
    const SFix strength = SFix::Random(0.2_fix, 0.6_fix);
    const IntVector3 aim = {GameDefines::pitchHalfWL * Team().AttackSide(), FixMath::Scaled(aside), 0};
    ActionCandidate shot = {.action = PlayerAction::Shot};
    shot.target.launchDirection = shot.target.aimDirection = (aim - player.Position()).NormalizedOr(AttackVector());
    shot.target.kickStrength = strength;
    return shot;
}

/// Returns the taker's kick. He chooses it once and then keeps to it, except at a kick-off. Returns nullopt
/// while a pass from a goalkeeper's hands wouldn't be safe.
std::optional<ActionCandidate> AiController::SetPieceCandidate(SetPieceType kind)
{
    MatchPlayer& player = Player();
    const MatchPlayer* receiver = nullptr;
    // PlayerAction::None means that nothing has been chosen yet.
    if (state.setPieceAction == PlayerAction::None || kind == SetPieceType::KickOff) {
        const SetPieceKick chosen = ChooseKick(kind);
        if (chosen.isFromHands) {
            receiver = AiEvaluator::NearestTeammate(Team(), chosen.target, false, &player);
            // This must return before the choice is stored: the action stays None, so the next
            // call draws another target and tests again.
            if (!receiver || !IsPassSafe(*receiver)) return {};
        }
        state.setPieceAction = chosen.action;
        state.setPieceTarget = chosen.target;
    }
    // Only action and target are kept. The receiver is looked up again, because team-mates move
    // while the taker gets ready.
    if (!receiver) receiver = AiEvaluator::NearestTeammate(Team(), state.setPieceTarget, false, &player);

    ActionCandidate kick = {.action = state.setPieceAction};
    kick.target = {
        .aimDirection = player.FacingDirection(),
        .kickPower = 0.5_fix,
        .autoDirection = 1,
        .autoPower = 1,
        .suggestedReceiver = IndexOf(receiver),
    };
    // Comes last, since it works from the wishes set above and fills in the launch to which
    // TakeSetPiece turns the holder.
    AiEvaluator::BuildKick(player, SpecialMove::None, kick.action, kick.target, false, receiver);
    return kick;
}

// Targets are measured from the pitch centre. ownEnd is the sign of the own goal's x, so -ownEnd
// points at the opponents' goal.
AiController::SetPieceKick AiController::ChooseKick(SetPieceType kind) const
{
    const IntVector3 place = Player().Position();
    const int64_t ownEnd = Team().OwnGoalSide();
    const int64_t length = GameDefines::pitchHalfWL * 2, width = GameDefines::pitchHalfHL * 2;
    const auto anywhereAcross = [width] { return FixMath::RandomLong(-width / 2, width / 2); };
    const auto nearMiddle = [] { return FixMath::Scaled(FixMath::RandomRangeInt(-10, 10)); };
    switch (kind) {
    case SetPieceType::GoalKick: {
        const SFix chance = SFix::Random(0, 1);
        // The short kick is aimed a tenth nearer to the halfway line: from x = -480000 to -432000,
        // or 4.8 m upfield.
        if (chance <= 0.4_fix || Team().IsLocalTeam())
            return {PlayerAction::ShortPass, {place.x * 9 / 10, anywhereAcross(), 0}};
        const int64_t x = FixMath::RandomLong(0, length / 10) * ownEnd;
        return {PlayerAction::HighPass, {x, anywhereAcross(), 0}};
    }
    case SetPieceType::KickOff: {
        const int64_t x = FixMath::RandomLong(0, length / 6) * ownEnd;
        // As x and y both take the own end's sign, the two sides get the same kick-off, turned by
        // 180 degrees.
        const int64_t y = ownEnd > 0 ? FixMath::RandomLong(0, width / 4) : FixMath::RandomLong(-width / 4, 0);
        return {PlayerAction::ShortPass, {x, y, 0}};
    }
    case SetPieceType::FreeKick: {
        const SFix chance = SFix::Random(0, 1);
        // Here nearMiddle() shifts the target sideways from the taker's place. In the high pass
        // below it counts from the middle of the goal.
        if (chance <= 0.5_fix) return {PlayerAction::ShortPass, place + IntVector3(-ownEnd * 100000, nearMiddle(), 0)};
        return {PlayerAction::HighPass, {-ownEnd * length / 2, nearMiddle(), 0}};
    }
    case SetPieceType::Corner: {
        // The depth is 0.87 to 0.99, so on a half of 50 m the ball is aimed 0.5 to 6.5 m before
        // the goal line.
        const SFix depth = 0.99_fix - SFix::Random(0, 0.12_fix);
        return {PlayerAction::HighPass, {SFix::ToLong(depth * (-ownEnd * length / 2)), nearMiddle(), 0}};
    }
    // NearestTeammate leaves the thrower out, so his own place as the target yields the team-mate
    // closest to him.
    case SetPieceType::ThrowIn: return {PlayerAction::ShortPass, place};
    default: break;
    }
    if (match.ForcedBallOwner() != &Player()) return {PlayerAction::ShortPass, state.setPieceTarget};
    // A goalkeeper who has caught the ball
    return {PlayerAction::HighPass, {ownEnd * length / 2 * 6 / 10, anywhereAcross(), 0}, true};
}

/// Whether a player with the ball in his hands should pass it to this receiver. The longer he has held it, the more he
/// risks.
bool AiController::IsPassSafe(const MatchPlayer& receiver) const
{
    const MatchPlayer& player = Player();
    const int64_t near = match.constants.IsOnSmallPitch() ? 40000 : 80000;
    // This comes before the clock: a receiver so near is refused however long the ball has been
    // held.
    if (IntVector3::Distance(receiver.Position(), player.Position()) <= near) return false;
    const RoleSpots opponents = match.PerceptionFrameAt(10).TeamRoleSpots(Opponent().TeamIndex());
    SFix safety = AiEvaluator::PassLaneSafety(player, receiver.Position(), receiver.Position(), PlayerAction::ShortPass,
                                              opponents, -3);
    // A running receiver gets 0.7 at most and can't reach 1. With 0.9 he drops to 0.6, which is
    // enough after 3 s; after 5 s the lane no longer counts.
    if (receiver.GaitBucketSpeed() > GameDefines::kWalkSprintSwitchL) safety -= 0.3_fix;
    const int32_t heldMs = player.PossessionTime();
    return safety == 1 || heldMs > 5000 || (heldMs > 3000 && safety > 0.5_fix);
}

} // namespace drevan
