/*
 * Judges the situation around one player and turns a desired course into proposed actions. The
 * Add... methods append candidates to the caller's list; those that involve the ball first test
 * the situation and may add nothing. Some judgements use the true match, others go through
 * Perception(), which depends on the delay in `state`. UpdatePerceptionDelay() therefore has to
 * run before BallSeen() and before InterfereUrgency(), on which the dribble, trap and interfere
 * candidates rely.
 */
#include "match/ai/PlayerController.h"

#include "animation/AnimationDatabase.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

// The cast is unchecked: a person must be attached, and he must be a MatchPlayer. Nearly every
// other method here relies on this.
MatchPlayer& PlayerController::Player() const { return static_cast<MatchPlayer&>(*Person()); }
MatchTeam& PlayerController::Team() const { return Player().GetTeam(); }
MatchTeam& PlayerController::Opponent() const { return Team().Opponent(); }
// The team's vector is 10000 long, so multiplying before dividing gives the centre of the own goal
// line without losing digits.
IntVector3 PlayerController::OwnGoal() const { return Team().OwnGoalVector() * GameDefines::pitchHalfWL / 10000; }
IntVector3 PlayerController::AttackVector() const { return -Team().OwnGoalVector(); }

// Everything in the state returns to its default, including the perception delay, except the
// person, who stays attached.
void PlayerController::Reset() { state = {.person = state.person}; }

void PlayerController::UpdatePerceptionDelay()
{
    // A player who has just played the ball, or is about to get it, sees everything without delay.
    const MatchPlayer* player = &Player();
    // A ball that merely bounced off the player leaves his delay in place.
    const bool hasTouched = match.LastToucher() == player && player->LastTouchIntent() != TouchIntent::Accidental;
    state.perceptionMs = hasTouched || Team().BallPartner(nullptr) == player ? 0 : ReactionDelayMs();
}

PerceptionFrame PlayerController::Perception() const { return match.PerceptionFrameAt(state.perceptionMs); }
IntVector3 PlayerController::BallSeen(int32_t ms) const { return Perception().PredictedBall(ms, &Player()); }

SFix PlayerController::ReachAdvantage() const
{
    // The 200 ms on both sides keep the divisor above zero and soften small differences: 0 against
    // 200 ms gives 400 / 200 = 2, but 1000 against 1200 ms only 1400 / 1200, about 1.17.
    return SFix(Opponent().BestBallReachTime() + 200) / SFix(Player().BallReachTime() + 200);
}

SFix PlayerController::Momentum() const
{
    const SFix ratio = Team().BallReachRatio();
    if (ratio >= 0.4_fix) return Team().Momentum();
    const int64_t distance = IntVector3::Distance(match.ball.PredictL(300).Flat(), Player().Position());
    // Runs from 0 at 3 m to 1 at 20 m. At 11.5 m it is 0.5, squared 0.25: a momentum of 1 and a
    // ratio of 0.2 then give 0.25 + 0.15 = 0.4. Near the ball the low ratio decides, far away the
    // momentum.
    const SFix far = FixMath::InverseLerpToSFix(distance, 30000, 200000);
    return Team().Momentum() * (far * far) + ratio * (1 - far * far);
}

bool PlayerController::ControlsBall() const { return Player().HasBallInReach() && ReachAdvantage() >= 1; }
bool PlayerController::OwnSidePossesses() const { return match.PossessingSide() == Team().TeamIndex(); }
bool PlayerController::IsActivePlayer() const { return &Team().ActivePlayer() == &Player(); }

bool PlayerController::IsSetPieceTaker() const
{
    return match.IsSetPieceRunning() && Team().GetTeamAi().SetPieceTaker() == &Player();
}
bool PlayerController::IsThrowingIn() const
{
    return IsSetPieceTaker() && match.GetSetPieceType() == SetPieceType::ThrowIn;
}

MatchPlayer* PlayerController::OpponentChaser() const
{
    MatchPlayer& chaser = Opponent().BallChaser();
    // The team names a chaser even if he isn't on the pitch, hence the test.
    return chaser.IsActive() ? &chaser : nullptr;
}

bool PlayerController::IsBallFarAway() const
{
    // The limit is 10 m, from the ball in 200 ms to where the player is now.
    return IntVector3::Distance(match.ball.PredictL(200), Player().Position()) > 100000;
}

SFix PlayerController::InterfereUrgency() const
{
    const MatchPlayer& opponent = Opponent().ActivePlayer();
    if (!opponent.IsActive()) return 0;
    const IntVector3 there = opponent.PositionIn(100);
    const IntVector3 toOpponent = (there - Player().PositionIn(100)).NormalizedOr({});
    const IntVector3 fromOpponent = (BallSeen(100).Flat() - there).NormalizedOr({});
    // The dot product is the cosine between the way to the opponent and the way from him to the
    // ball. An opponent right in between gives 1 and so 0; one directly behind the player gives -1
    // and so 1; a right angle gives 0.5. If two of the points coincide, the zero vector also gives
    // 0.5.
    return (1 - FixMath::Unscaled(IntVector3::Dot(toOpponent, fromOpponent))) / 2;
}

void PlayerController::AddRunCandidate(ActionCandidateList& list, const Course& course, IntVector3 look) const
{
    // The target position is the point to look at, not the end of the run; direction and speed
    // alone describe the run.
    list.push_back({
        .action = PlayerAction::Movement,
        .hasDirection = true,
        .desiredDirection = course.direction,
        .desiredSpeed = FixMath::Unscaled(course.speed),
        .hasTargetPosition = true,
        .targetPosition = look,
    });
}

void PlayerController::AddRunCandidate(ActionCandidateList& list, const Course& course) const
{
    AddRunCandidate(list, course, match.ball.CurrentPos().Flat());
}

void PlayerController::AddDribbleCandidate(ActionCandidateList& list, const Course& desired, bool facesGoal,
                                           bool turnsInSteps) const
{
    const MatchPlayer& player = Player();
    if (IsBallFarAway() || match.ForcedBallOwner()) return;
    const IntVector3 ball = match.ball.GetMovementL();
    // Fast means rising at more than 15 m/s, or moving across the ground at more than 15 m/s
    // relative to the player. Such a ball can only be dribbled if it is in reach already or the
    // player is late for it.
    const bool isFast = ball.z > 150000 || IntVector3::Distance(ball.Flat(), player.Velocity()) > 150000;
    if (isFast && !player.HasBallInReach() && !player.IsLateForBall(true)) return;
    // Without owning the ball, only the team's active player may try, and only if the opponent
    // isn't clearly in his way.
    if (match.BallOwner() != &player && !(IsActivePlayer() && InterfereUrgency() >= 0.25_fix)) return;

    IntVector3 direction = desired.direction;
    if (facesGoal && AnimationDatabase::GaitOfSpeedKey(desired.speed) == Gait::Idle) direction = AttackVector();
    // At full speed, a sharp turn is made in two steps.
    if (turnsInSteps && ControlsBall() && desired.speed > GameDefines::kWalkSprintSwitchL &&
        player.GaitSpeed() > GameDefines::kDribbleWalkSwitch)
    {
        const IntVector3 facing = player.FacingDirection();
        const SFix turn = IntVector3::SignedAngleXY(direction, facing);
        // Turns between 22.5 and 126 degrees are replaced by one of 45 degrees from the current
        // facing, so a wish for 90 degrees starts with 45. Smaller and sharper turns are asked for
        // in full.
        if (SFix::Abs(turn) > SFix::kPi / 8 && SFix::Abs(turn) < SFix::kPi * 0.7_fix)
            direction = facing.RotatedXY(SFix::kPi / 4 * SFix::Sign(turn));
    }

    // A cross-over is proposed as a fake shot at the opponents' goal, which is the mirror image of
    // the own goal about the pitch's centre. Of the active moves, only the two named below are
    // passed on.
    const SpecialMove move = player.ActiveSpecialMove();
    const bool crossesOver = move & SpecialMove::CrossOver;
    list.push_back({
        .action = crossesOver ? PlayerAction::FakeShot : PlayerAction::BallControl,
        .hasDirection = true,
        .desiredDirection = direction,
        .desiredSpeed = FixMath::Unscaled(desired.speed),
        .hasTargetPosition = true,
        .targetPosition = crossesOver ? -OwnGoal() : player.PositionIn(200) + direction * 10,
        .specialMove = Common(move, SpecialMove::PowerDribble | SpecialMove::CrossOver),
    });
}

void PlayerController::AddTrapCandidate(ActionCandidateList& list, const Course& desired, bool facesGoal,
                                        bool knocksOn) const
{
    const MatchPlayer& player = Player();
    // A ball slower than 2 m/s along the ground needs no trap.
    if (match.ball.GetMovementL().Flat().Length() < 20000 || IsBallFarAway()) return;
    if (match.ForcedBallOwner() || player.HasBallInReach()) return;
    if (match.BallOwner() != &player) {
        // A loose ball can be trapped if the player gets there within 999 ms while the opponents
        // need more than 400 ms. The urgency must be 0.5, twice what a dribble asks for.
        const bool getsBallFirst = IsActivePlayer() && player.BallAtReachTime() <= kPlayableMs &&
                                   Opponent().BestBallReachTime() > 400 && !Opponent().HasBallInReach();
        if (!getsBallFirst || InterfereUrgency() < 0.5_fix) return;
    }

    Course course = desired;
    // A goalkeeper without a user stops the ball on the spot and faces upfield, whatever course
    // was desired.
    if (player.IsGoalkeeper() && !player.UserSlotControlled())
        course = {AttackVector(), 0};
    else if (facesGoal && AnimationDatabase::GaitOfSpeedKey(desired.speed) == Gait::Idle)
        course.direction = AttackVector();
    list.push_back({
        .action = PlayerAction::Trap,
        .hasDirection = true,
        .desiredDirection = course.direction,
        .desiredSpeed = FixMath::Unscaled(course.speed),
        .hasTargetPosition = true,
        .targetPosition = player.PositionIn(300) + course.direction * 10,
        .specialMove = knocksOn ? SpecialMove::KnockOn : SpecialMove::None,
    });
}

void PlayerController::AddInterfereCandidate(ActionCandidateList& list, const Course& desired, bool isForced) const
{
    if (IsBallFarAway() || match.ForcedBallOwner() || OwnSidePossesses()) return;
    // Force skips only this test; the conditions above hold even then.
    if (!isForced && InterfereUrgency() < 0.2_fix) return;
    list.push_back({
        .action = PlayerAction::Interfere,
        .hasDirection = true,
        .desiredDirection = desired.direction,
        .exactDirection = isForced ? TriState::False : TriState::True,
        .desiredSpeed = FixMath::Unscaled(desired.speed),
    });
}

void PlayerController::AddClearanceCandidates(ActionCandidateList& list, SFix highPower) const
{
    const IntVector3 facing = Player().FacingDirection();
    const SFix along = SFix::Random(0, 0.5_fix);
    const SFix aside = SFix::Random(0, 0.3_fix);
    // Facing counts for at most 0.5 and the attack for exactly 0.5, so even a player who faces his
    // own goal never kicks towards it: at worst the two cancel out. The last term adds up to 0.3
    // towards the side he faces.
    const IntVector3 alongGround = (facing * IntVector3(5000, 3000, 0)).NormalizedOr({}) * along + AttackVector() / 2 +
                                   IntVector3(0, FixMath::SignNonZeroL(facing.y) * FixMath::Scaled(aside), 0);
    // Adds 0.3 of height to a ground vector of length 1, a launch angle of about 17 degrees.
    const IntVector3 direction = (alongGround.NormalizedOr({}) + IntVector3(0, 0, 3000)).NormalizedOr(facing);
    const auto add = [&](PlayerAction action, SFix power) {
        ActionCandidate kick = {.action = action};
        kick.target.aimDirection = kick.target.launchDirection = direction;
        kick.target.kickPower = kick.target.kickStrength = power;
        list.push_back(kick);
    };
    add(PlayerAction::HighPass, highPower);
    add(PlayerAction::ThroughPass, 0.8_fix);
}

int32_t PlayerController::SkillEventFor(PlayerAction action) const
{
    const SkillEventRecord* record = Player().ActiveSkillEventRecord(action);
    // The index is the distance from the start of the list, so the record must be an element of
    // that list and not a copy.
    return record ? static_cast<int32_t>(record - Player().SkillEventRecords().begin()) : -1;
}

} // namespace drevan
