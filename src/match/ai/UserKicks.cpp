// Turns a user's buttons into passes, shots and tackles.

#include "data/AssistSettings.h"
#include "match/ai/Kicks.h"
#include "match/ai/UserController.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

using Mode = ButtonAction::Mode;

namespace {

constexpr SpecialMove kShots = SpecialMove::PowerShot | SpecialMove::Shot | SpecialMove::SwervingShot |
                               SpecialMove::BackShot | SpecialMove::HeadShot;
constexpr SpecialMove kCrosses = SpecialMove::CrossPass | SpecialMove::CrossGroudPass;
// Crosses are included here, so ChooseKick tests kCrosses separately to tell a cross from another
// high pass.
constexpr SpecialMove kHighPasses =
    SpecialMove::DiagonalHighPass | SpecialMove::HighPass | SpecialMove::HighPassCounterAttack | kCrosses;
// Attack ignores active moves outside this set, so they neither end the charging nor change the
// kind of kick.
constexpr SpecialMove kKicks = SpecialMove::ThroughPass | kHighPasses | kShots;

// A charge up to this value counts as zero, and the kick then gets its least strength.
constexpr int32_t kTapMs = 60;

/// The keys of the settings for the aiming assistance, and the values used if they are missing.
struct Help {
    std::string_view directionKey;
    SFix direction;
    std::string_view powerKey;
    SFix power;
};
constexpr Help kShortHelp = {"gameplay_shortpass_autodirection", GameDefines::kDefaultShortPassAutoDirection,
                             "gameplay_shortpass_autopower", GameDefines::kDefaultShortPassAutoPower};
constexpr Help kThroughHelp = {"gameplay_throughpass_autodirection", GameDefines::kDefaultThroughPassAutoDirection,
                               "gameplay_throughpass_autopower", GameDefines::kDefaultThroughPassAutoPower};
constexpr Help kHighHelp = {"gameplay_highpass_autodirection", GameDefines::kDefaultHighPassAutoDirection,
                            "gameplay_highpass_autopower", GameDefines::kDefaultHighPassAutoPower};
// Crosses read the same settings as high passes. Only the fallback for the power differs.
constexpr Help kCrossHelp = {"gameplay_highpass_autodirection", GameDefines::kDefaultHighPassAutoDirection,
                             "gameplay_highpass_autopower", 0.5_fix};

} // namespace

/// A kind of kick. Its strength is the charge raised to `exponent`, from `least` to `most`.
struct UserController::Kick {
    PlayerAction action;
    // The result is clamped to the limits, not spread between them. A through pass with charge 0.5
    // gives 0.5^0.65, about 0.64, and is cut to 0.6, so charging beyond roughly 0.46 adds nothing.
    SFix exponent, least, most;
    Help help;
};

SFix UserController::ChargeFraction() const
{
    // At a corner the charge grows more slowly.
    const int32_t full = IsCorner() ? 700 : GameDefines::passPressInputMS;
    // At a corner, a charge of 380 gives (380 - 60) / (700 - 60) = 0.5.
    return FixMath::InverseLerpToSFix(state.action.chargeMs, kTapMs, full);
}

SFix UserController::ShownCharge() const
{
    // In open play the display ends when the kick is issued, even if the player hasn't reached the
    // ball yet.
    const bool isSeen = !state.action.isIssued || match.IsSetPieceRunning();
    return state.action.mode == Mode::Attacking && isSeen ? ChargeFraction() : -1;
}

void UserController::Defend(ActionCandidateList& list, const Course& desired)
{
    const SpecialMove move = Player().ActiveSpecialMove();
    // The defence ends only when the button is up and no special move is active. Setting the mode
    // to None lets Tick read the buttons again.
    if (!Pressed(state.action.button) && move == SpecialMove::None) {
        // The branches below look at the buttons held now, not at the one that began the action,
        // so a user who is pressing can go straight into a slide. The pressure button alone adds
        // nothing here; it works through ReadStick and AddUserMovement.
        state.action.mode = Mode::None;
    } else if (move & (SpecialMove::Charge | SpecialMove::PowerSliding) || Pressed(e_ButtonFunction_Sliding)) {
        AddSlidingCandidate(list, desired, move);
    } else if (Pressed(e_ButtonFunction_TeamPressure)) {
        Team().GetTeamAi().RequestTeamPressure();
    }
}

void UserController::AddSlidingCandidate(ActionCandidateList& list, const Course& desired, SpecialMove move) const
{
    const MatchPlayer& player = Player();
    const bool charges = move & SpecialMove::Charge;
    const IntVector3 toBall = Perception().PredictedBall(500, nullptr).Flat() - player.Position();
    // A charge goes straight ahead. A slide goes to where the ball is expected in 500 ms, or along
    // the attack direction if that is exactly the player's own position.
    const IntVector3 direction = charges ? player.FacingDirection() : toBall.NormalizedOr(AttackVector());
    // A charge is a Movement action at sprint speed and ignores the user's speed; a slide takes
    // its speed from the stick. The target lies 10 m along the direction from where the player
    // will be in 100 ms.
    list.push_back({
        .action = charges ? PlayerAction::Movement : PlayerAction::Sliding,
        .hasDirection = true,
        .desiredDirection = direction,
        .desiredSpeed = charges ? GameDefines::kSprintVelocity : FixMath::Unscaled(desired.speed),
        .hasTargetPosition = true,
        .targetPosition = player.PositionIn(100) + direction * 10,
        .specialMove = charges ? SpecialMove::Charge : Common(move, SpecialMove::PowerSliding),
    });
}

void UserController::Attack(ActionCandidateList& list, const Course& desired)
{
    ButtonAction& action = state.action;
    const SpecialMove move = Common(Player().ActiveSpecialMove(), kKicks);
    // If the button is held too long, the player kicks anyway, except with the short-pass button at a corner.
    const bool isPatient = action.chargeMs <= GameDefines::passPressInputMS ||
                           (action.button == e_ButtonFunction_ShortPass && IsCorner() && action.crossIntent != 1 &&
                            Player().IsSkillAvailable(SkillInputKind::Pass));
    // While the button is held and no kick has been issued, Tick doesn't raise sinceReleaseMs, so
    // a user can charge before the ball arrives.
    const bool canWait = Player().HasBallInReach() || match.IsSetPieceRunning() || action.sinceReleaseMs < 1;
    // Charging goes on only while all four conditions hold. Releasing the button, a kicking move
    // of an ability or holding too long each lets the kick go.
    if (Pressed(action.button) && move == SpecialMove::None && isPatient && canWait) return;

    // From here Tick stops charging, so the strength is fixed. The kick is added again on each
    // later call until the action is cleared.
    action.isIssued = true;
    // A short tap can end before Tick has stored an aim.
    if (action.aim == IntVector3()) action.aim = Player().FacingDirection();
    if (const Kick* kick = ChooseKick(move))
        AddKick(list, *kick, move);
    else if (action.button == e_ButtonFunction_Shot || move & kShots)
        AddShot(list, desired, move);
}

/// Returns null for a shot, and for buttons that don't kick.
const UserController::Kick* UserController::ChooseKick(SpecialMove move) const
{
    // The kinds are static because the caller gets a pointer to one of them. A kick-off is a short
    // pass with at most half the power.
    static constexpr Kick kKickOff = {PlayerAction::ShortPass, 0.7_fix, 0.01_fix, 0.5_fix, kShortHelp};
    static constexpr Kick kShort = {PlayerAction::ShortPass, 0.7_fix, 0.01_fix, 1, kShortHelp};
    static constexpr Kick kThrough = {PlayerAction::ThroughPass, 0.65_fix, 0.1_fix, 0.6_fix, kThroughHelp};
    static constexpr Kick kChip = {PlayerAction::ChipPass, 0.65_fix, 0.1_fix, 0.6_fix, kThroughHelp};
    static constexpr Kick kHigh = {PlayerAction::HighPass, 0.55_fix, 0.01_fix, 1, kHighHelp};
    static constexpr Kick kCross = {PlayerAction::CrossPass, 0.55_fix, 0.01_fix, 1, kCrossHelp};

    const ButtonAction& action = state.action;
    const bool isUp = action.swipe == SwipeDirection::Up;
    const Kick* high = action.crossIntent == 1 || move & kCrosses ? &kCross : &kHigh;
    // The order of these tests matters. A kick-off comes first, so even the shot button plays a
    // short pass there.
    if (IsSetPieceTaker() && match.GetSetPieceType() == SetPieceType::KickOff) return &kKickOff;
    if (action.button == e_ButtonFunction_ChipPass) return &kChip;
    if (action.button == e_ButtonFunction_LongPass) return isUp ? &kChip : &kThrough;
    // A through pass from an ability beats the short-pass, high-pass and shot buttons, but not the
    // two buttons tested above.
    if (move & SpecialMove::ThroughPass) return &kThrough;
    if (action.button == e_ButtonFunction_ShortPass && isUp) return high;
    // At a corner, a longer hold turns the short-pass or shot button into a high ball. The charge
    // goes from 10 to 100 in 30 steps of 3, so this takes 31 ticks; a shorter press keeps the
    // button's usual kick.
    if (IsCorner() && action.chargeMs >= 100) return high;
    if (action.button == e_ButtonFunction_HighPass || move & kHighPasses) return high;
    return action.button == e_ButtonFunction_ShortPass ? &kShort : nullptr;
}

void UserController::AddKick(ActionCandidateList& list, const Kick& kick, SpecialMove move)
{
    MatchPlayer& player = Player();
    const bool isKickOff = match.IsSetPieceRunning() && match.GetSetPieceType() == SetPieceType::KickOff;
    ActionCandidate candidate = {.action = kick.action};
    // Short and chip passes drop the active move, so BuildKick below works without it for them.
    if (kick.action != PlayerAction::ShortPass && kick.action != PlayerAction::ChipPass) candidate.specialMove = move;
    if (kick.action == PlayerAction::ShortPass && !isKickOff) candidate.skillEvent = SkillEventFor(kick.action);

    // This refers into the candidate, so the candidate must be appended only after BuildKick has
    // worked on the target.
    ActionTarget& target = candidate.target;
    const ParamTable& settings = AssistSettings::Instance().Params;
    target.aimDirection = state.action.aim;
    if (kick.action == PlayerAction::CrossPass) {
        const IntVector3 inside = {0, player.Position().y < 0 ? 10000 : -10000, 0};
        // A cross goes across the pitch towards y = 0, whatever the stick says. The aim, cut to a
        // tenth, can turn it by only about 6 degrees: with the aim along x, the direction is
        // (1000, 10000) from the side with negative y.
        target.aimDirection = inside + state.action.aim / 10;
    }
    target.kickPower = SFix::Clamp(SFix::Pow(KickCharge(), kick.exponent), kick.least, kick.most);
    target.autoDirection = settings.GetFix(kick.help.directionKey, kick.help.direction);
    target.autoPower = settings.GetFix(kick.help.powerKey, kick.help.power);
    const MatchPlayer* suggested = isKickOff ? nullptr : match.PlayerByIndex(state.action.receiver);
    AiEvaluator::BuildKick(player, candidate.specialMove, kick.action, target, true, suggested);
    // The first receiver found is kept and passed in as the suggestion on later calls, while the
    // kick is still waiting for the ball.
    if (state.action.receiver == kNobody) state.action.receiver = target.receiver;
    list.push_back(candidate);
}

/// The charge of the kick, which an ability may set instead of the button.
SFix UserController::KickCharge() const
{
    const int32_t givenMs = Player().SpecialMoveValue();
    // A value of 0 means that the ability sets no charge. 250 gives 0.5, and more than 500 gives
    // over 1, which the callers clamp.
    return givenMs != 0 ? SFix::FromRatio(givenMs, 500) : ChargeFraction();
}

/// Adds a shot, or a clearance if the ball is in the player's own half.
void UserController::AddShot(ActionCandidateList& list, const Course& desired, SpecialMove move) const
{
    const MatchPlayer& player = Player();
    // The product is positive on the side of the team's own goal. The clearance begins 1 m inside
    // that half, so a ball just behind the halfway line is still shot.
    if (match.ball.CurrentPos().x * Team().OwnGoalSide() >= 10000) return AddClearanceCandidates(list, 0.6_fix);
    // With three players in the first line-up, a tapped shot may be much weaker.
    const SFix least = match.constants.lineups[0].size() == 3 ? 0.01_fix : 0.1_fix;
    ActionCandidate shot = {.action = PlayerAction::Shot, .desiredSpeed = FixMath::Unscaled(desired.speed)};
    shot.specialMove = move;
    shot.target.aimDirection = state.action.aim;
    shot.target.autoDirection =
        AssistSettings::Instance().Params.GetFix("gameplay_shot_autodirection", GameDefines::kDefaultShotAutoDirection);
    shot.target.kickStrength = SFix::Clamp(SFix::Pow(KickCharge(), 0.7_fix), least, 1);
    // The shot is passed in whole, so its aim, assistance and strength must be set before this
    // call.
    shot.target.launchDirection = AiEvaluator::ResolveShotTarget(player, shot);
    list.push_back(shot);
}

} // namespace drevan
