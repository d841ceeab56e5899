/*
 * Turns one user's stick and buttons into action candidates for the player he controls. Tick keeps
 * the button state: it starts an action, charges it while the button is held and follows the aim.
 * Think reads that state and the stick, and fills the candidate list with tackles or kicks, then
 * ball handling in open play, then plain movement. At a set piece it may stop early and make the
 * player stand. Both share state.action, whose mode decides whether the defending or the attacking
 * path runs.
 */
#include "match/ai/UserController.h"

#include "data/GameplayUtil.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

using Mode = ButtonAction::Mode;

void UserController::Attach(MatchPlayerBase& person)
{
    PlayerController::Attach(person);
    state.controlStartMs = static_cast<int64_t>(match.SimTime());
}

void UserController::Tick()
{
    UpdatePerceptionDelay();
    // Until play is open the start time moves along with the clock, so the blending in ReadStick
    // gets its full 300 ms once play opens.
    if (!match.IsOpenPlay()) state.controlStartMs = static_cast<int64_t>(match.SimTime());
    ButtonAction& action = state.action;
    // Users often press the button before they move the stick, or let go of the stick first.
    const bool isCharging = action.chargeMs > 0 && !action.isIssued;
    // Once the stick goes idle, the last aim stays. With no aim yet, AimPoint gives the facing
    // direction if the stick is centred.
    if (isCharging && (action.aim == IntVector3() || !IsStickIdle())) action.aim = AimPoint();
    // An ability may keep a defensive action going after the player has won the ball, so a kick button ends it.
    if (action.mode == Mode::Defending && IsAnyPressed(e_ButtonFunction_ShortPass, e_ButtonFunction_LongPass,
                                                       e_ButtonFunction_HighPass, e_ButtonFunction_Shot))
        OnActiveChanged();
    // A kick that is still waiting for the ball is replaced if the user presses a button again.
    const bool isWaiting = action.isIssued && match.IsOpenPlay() && !IsKick(Player().CurrentAction());
    // The wait for a new press applies only in open play, so an issued set-piece kick can't be
    // replaced here. At a set piece, only the taker's buttons are read.
    if ((action.mode == Mode::None || isWaiting) && (!match.IsSetPieceRunning() || IsSetPieceTaker())) ReadButtons();
    if (action.mode == Mode::Attacking) {
        if (Pressed(action.button) && !action.isIssued) {
            // The first held tick gives 10 even at a corner, where 0 + 3 is clamped up. After that
            // a corner adds 3 a tick: 10, 13, 16 and so on, so a charge of 700 takes 231 ticks.
            action.chargeMs = std::clamp(action.chargeMs + (IsCorner() ? 3 : 10), 10, 1000);
            WatchHeldKick();
        } else {
            // This also runs while the button is still held after the kick has been issued, so it
            // isn't purely the time since the release.
            action.sinceReleaseMs += GameDefines::kLogicFrameTime;
        }
    }

    const bool wantsRunner = Pressed(e_ButtonFunction_Switch) && Player().HasBallInReach();
    if (wantsRunner && !state.hasSentRunner) Team().GetTeamAi().StartForwardRun(nullptr);
    // One press sends one runner. The flag stays set until the button is released, even if the
    // ball leaves the player's reach meanwhile. A press that begins without the ball still sends a
    // runner once the ball comes into reach.
    state.hasSentRunner = Pressed(e_ButtonFunction_Switch) && (wantsRunner || state.hasSentRunner);
}

void UserController::ReadButtons()
{
    // A skill action comes first: when one starts, no other button is read in this tick.
    if (StartSkillAction()) return;
    const MatchPlayer& player = Player();
    if (!IsAttackLayout()) {
        if (match.IsSetPieceRunning()) return;
        for (const auto button : {e_ButtonFunction_Pressure, e_ButtonFunction_Sliding, e_ButtonFunction_TeamPressure}) {
            if (IsNewlyPressed(button)) StartAction(Mode::Defending, button);
        }
        return;
    }
    const bool mayPass = player.IsSkillAvailable(SkillInputKind::Pass);
    StartKick(e_ButtonFunction_ShortPass, mayPass);
    StartKick(e_ButtonFunction_LongPass, mayPass && match.SimTime() >= player.State().userPassLockUntil);
    StartKick(e_ButtonFunction_HighPass, mayPass);
    StartKick(e_ButtonFunction_Shot, player.IsSkillAvailable(SkillInputKind::Shot) && !IsThrowingIn());
}

// Falls from 1 at the takeover to 0 after 300 ms; 150 ms give 0.5.
SFix UserController::ControlFreshness() const
{
    const int64_t sinceStart = static_cast<int64_t>(match.SimTime()) - state.controlStartMs;
    return 1 - FixMath::InverseLerpToSFix(sinceStart, 0, 300);
}

IntVector3 UserController::StickDirection() const
{
    // While direction input is blocked, the facing direction stands in for the stick, so steering
    // and aiming both go straight ahead.
    return Player().IsSkillAvailable(SkillInputKind::Direction) ? match.inputs.devices.Stick(Device())
                                                                : Player().FacingDirection();
}

IntVector3 UserController::AimPoint() const { return StickDirection().NormalizedOr(Player().FacingDirection()); }
SFix UserController::WishedSpeed() const { return FixMath::Unscaled(ReadStick().speed); }
bool UserController::IsStickIdle() const { return StickDirection().Length() < GameDefines::kAnalogStickDeadzoneL; }
bool UserController::IsCorner() const
{
    return match.IsSetPieceRunning() && match.GetSetPieceType() == SetPieceType::Corner;
}

Course UserController::ReadStick() const
{
    const MatchPlayer& player = Player();
    Course course = {player.FacingDirection(), 0};
    if (!IsStickIdle()) {
        IntVector3 stick = StickDirection();
        // At a set piece the course keeps the exact direction of the stick instead of a snapped
        // one.
        if (!match.IsSetPieceRunning())
            GameplayUtil::SnapToQuantizedDirection(stick, GameplayUtil::GetQuantizedDirectionBias());
        const bool sprints = Pressed(e_ButtonFunction_Sprint) && player.IsSkillAvailable(SkillInputKind::DribbleSprint);
        const bool stops = Pressed(e_ButtonFunction_Switch) && match.BallOwner() == &player;
        // The order decides when several buttons are held: sprinting beats dribbling, and
        // dribbling beats stopping. The pressure button sprints even when the dribble sprint isn't
        // available, and only the owner of the ball can stop this way.
        course = {stick.NormalizedOr(course.direction),
                  sprints || Pressed(e_ButtonFunction_Pressure) ? GameDefines::kSprintVelocityL
                  : Pressed(e_ButtonFunction_Dribble)           ? GameDefines::kDribbleVelocityL
                  : stops                                       ? 0
                                                                : GameDefines::kWalkVelocityL};
    }
    // A player who has just been taken over keeps up to half of his old velocity for a moment.
    const SFix freshness = ControlFreshness();
    if (freshness == 0) return course;
    const SFix kept = SFix::Pow(freshness, 0.7_fix) / 2;
    // Directions have a length of 10000, hence the divisions. At the takeover `kept` is 0.5, so
    // running ahead at 50000 with the stick sideways at 50000 gives 25000 each way: a diagonal
    // course at about 35355.
    const IntVector3 velocity = player.FacingDirection() * player.GaitBucketSpeed() / 10000 * kept +
                                course.direction * course.speed / 10000 * (1 - kept);
    return {velocity.NormalizedOr(course.direction), velocity.Length()};
}

void UserController::Think(ActionCandidateList& list)
{
    MatchPlayer& player = Player();
    player.SetReachLock(0);
    const Course desired = ReadStick();
    // A finished action must be cleared before the calls below, or it would add its candidate once
    // more.
    if (IsActionOver()) OnActiveChanged();
    if (state.action.mode == Mode::Defending) Defend(list, desired);
    if (state.action.mode == Mode::Attacking) Attack(list, desired);

    if (match.IsSetPieceRunning()) {
        const bool isWaiting = state.action.mode != Mode::Attacking || Pressed(state.action.button);
        const MatchPlayer* holder = match.ForcedBallOwner();
        // The taker stands until he has released the kick button and no longer holds the ball.
        // Others stand while nobody holds the ball; that test also guards the dereference in
        // Crowds.
        if (IsSetPieceTaker() ? isWaiting || holder == &player : !holder || Crowds(*holder, desired)) {
            const Course still = {player.FacingDirection(), 0};
            if (holder == &player) return AddRunCandidate(list, still, player.Position() + desired.direction * 10);
            return AddRunCandidate(list, still);
        }
    }
    if (match.IsOpenPlay()) AddBallCandidates(list, desired);
    AddUserMovement(list, desired);
}

/// Returns whether the player goes too close to an opponent who holds the ball for a throw-in.
bool UserController::Crowds(const MatchPlayer& holder, const Course& desired) const
{
    constexpr int64_t kLeast = 30000; // with room to stop, so that he stays 2 m away
    const IntVector3 toHolder = holder.Position() - Player().PositionIn(300);
    // Only movement towards the holder counts, so a player who is already too close can still walk
    // away.
    return &holder.GetTeam() != &Team() && toHolder.Length() < kLeast &&
           IntVector3::Dot(toHolder, desired.direction) > 0;
}

void UserController::AddBallCandidates(ActionCandidateList& list, Course desired) const
{
    const MatchPlayer& player = Player();
    const bool isCareful = Pressed(e_ButtonFunction_Dribble);
    const bool knocksOn =
        (isCareful && Pressed(e_ButtonFunction_Sprint)) || player.ActiveSpecialMove() & SpecialMove::KnockOn;
    // Interfering with the ball uses the user's full course, so it's kept before the slowdown for
    // a kick.
    const Course run = desired;
    if (state.action.mode == Mode::Attacking) {
        // Before a kick, the player runs on straight ahead, and slower the more the stick points elsewhere.
        const SFix agreement =
            FixMath::Unscaled(IntVector3::Dot(player.FacingDirection(), desired.direction)) / 2 + 0.5_fix;
        // With the stick straight ahead the agreement is 1 and the pace 1; sideways it's 0.5 and
        // about 0.48; backwards it's 0 and 0.2. The speed below is 0.9 of that share of the gait
        // speed.
        const SFix pace = SFix::Pow(agreement, 1.5_fix) * 0.8_fix + 0.2_fix;
        if (player.CurrentGait() != Gait::Idle) desired.direction = player.FacingDirection();
        desired.speed = FixMath::Scaled(player.GaitSpeed() * pace * 0.9_fix);
    }
    AddDribbleCandidate(list, desired, isCareful, true);
    AddTrapCandidate(list, desired, isCareful, knocksOn);
    if (Team().BallPartner(nullptr) != &player && match.LastToucher() != &player)
        AddInterfereCandidate(list, run, Pressed(e_ButtonFunction_Pressure));
}

void UserController::AddUserMovement(ActionCandidateList& list, const Course& desired) const
{
    const MatchPlayer& player = Player();
    const IntVector3 toBall = match.ball.CurrentPos() - player.Position();
    const bool isKicking = state.action.mode == Mode::Attacking;
    const bool hasHolder = match.ForcedBallOwner();
    const bool isPressing = Pressed(e_ButtonFunction_Pressure) && !isKicking && !hasHolder;
    const bool isDrawnToBall = player.ActiveSpecialMove() & SpecialMove::Pressure || isKicking ||
                               IsChasingLooseBall() || toBall.Length() < 10000;
    // A forced owner frees the steering even within 1 m of the ball, where the player would
    // otherwise be drawn to it.
    const bool steersFreely = hasHolder || !isDrawnToBall;

    // Even while pressing, the user may steer the player away from the ball.
    const SFix turn = SFix::Abs(IntVector3::SignedAngleXY(StickDirection(), toBall));
    // The limit is about 1.07 rad, so the stick must point more than some 61 degrees away from the
    // ball.
    const bool runsAway = steersFreely && isPressing && !IsStickIdle() && !player.HasBallInReach() &&
                          turn > SFix::kPiOver2 - 0.5_fix && toBall.Length() > 10000;
    AddMovementCandidate(list, desired, !steersFreely || isPressing, runsAway);

    const bool knocksOn = Pressed(e_ButtonFunction_Dribble) && Pressed(e_ButtonFunction_Sprint);
    if (!knocksOn || ControlsBall()) return;
    // This overwrites the movement candidate from the call above with the user's own course, so
    // nothing else may be appended in between.
    list.back().desiredDirection = desired.direction;
    list.back().desiredSpeed = FixMath::Unscaled(desired.speed);
}

/// True if the player has just lost the ball, while his team is still on top.
bool UserController::IsChasingLooseBall() const
{
    const MatchPlayer& player = Player();
    // Distances are in units of 0.1 mm, so the ball must be within 5 m.
    return player.TouchRecency(2000, false) > 0 && !OwnSidePossesses() &&
           IntVector3::Distance(match.ball.CurrentPos(), player.Position()) <= 50000 && Team().Momentum() >= 1.1_fix;
}

} // namespace drevan
