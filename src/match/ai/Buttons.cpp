// The actions that buttons start, both for players whom a user steers and for those who only get the user's orders.

#include "data/PitchAreaMgr.h"
#include "match/ai/PlayerController.h"
#include "match/ai/PlayersNear.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

using Mode = ButtonAction::Mode;

// Needs a controller with a user's device, since Device() is -1 without one.
const InputState& PlayerController::Input() const { return match.inputs.devices[Device()]; }
bool PlayerController::Pressed(ButtonFunction button) const { return Input().Pressed(button); }
bool PlayerController::IsNewlyPressed(ButtonFunction button) const { return Input().IsNewlyPressed(button); }

// Drops the running action, so that a button pressed earlier doesn't act on the new situation, and
// asks the body for a fresh decision.
void PlayerController::OnActiveChanged()
{
    state.action = {};
    Player().SetDecisionRequested(true);
}

// Decides whether the buttons mean kicks or tackles. The ball at the player's disposal comes
// first, then the buttons already held, and only then who is likelier to reach the ball.
bool PlayerController::IsAttackLayout() const
{
    const MatchPlayer& player = Player();
    if (player.IsHighBallAtReach() || (match.BallOwner() == &player && Team().Momentum() > 1)) return true;
    const bool kicks = IsAnyPressed(e_ButtonFunction_ShortPass, e_ButtonFunction_LongPass, e_ButtonFunction_Shot);
    const bool tackles =
        IsAnyPressed(e_ButtonFunction_Pressure, e_ButtonFunction_Sliding, e_ButtonFunction_TeamPressure);
    if (kicks && tackles) return Team().HasUserControl(); // with orders only, the tackle comes first
    if (kicks || tackles) return kicks;
    // A ball above 1.5 m adds 0.2, so a reach advantage of 0.8 is then enough for the attacking
    // layout.
    const SFix highBall = match.ball.CurrentPos().z > 15000 ? 0.2_fix : 0;
    return ReachAdvantage() + highBall >= 1;
}

// Replaces the whole action, so charge, aim, receiver and swipe of an earlier kick don't carry
// over.
void PlayerController::StartAction(Mode mode, ButtonFunction button)
{
    state.action = {.mode = mode, .button = button};
}

bool PlayerController::StartKick(ButtonFunction button, bool isAllowed)
{
    // Only a new press counts; otherwise a button that is still held would start the kick again
    // and wipe its charge.
    if (!isAllowed || !IsNewlyPressed(button)) return false;
    StartAction(Mode::Attacking, button);
    return true;
}

/// The ability button acts as another button, which depends on the ability.
bool PlayerController::StartSkillAction()
{
    if (!IsNewlyPressed(e_ButtonFunction_Skill)) return false;
    const ButtonFunction button = Player().ActiveSkillButton();
    if (button == e_ButtonFunction_Shot && IsThrowingIn()) return false;
    switch (button) {
    case e_ButtonFunction_LongPass:
    case e_ButtonFunction_HighPass:
    case e_ButtonFunction_ShortPass:
    case e_ButtonFunction_Shot: StartAction(Mode::Attacking, button); break;
    case e_ButtonFunction_KeeperRush:
    case e_ButtonFunction_Sliding:
    case e_ButtonFunction_Pressure:
    case e_ButtonFunction_TeamPressure: StartAction(Mode::Defending, button); break;
    default: return false;
    }
    return true;
}

// A defending action ends only when its slide or challenge has made its touch. An attacking one
// can also be cancelled or go stale.
bool PlayerController::IsActionOver() const
{
    const ButtonAction& action = state.action;
    const PlayerAction now = Player().CurrentAction();
    const bool isDone = !Player().IsAnimTouchPending();
    if (action.mode == Mode::Defending) {
        const bool isDefence = now == PlayerAction::Sliding || now == PlayerAction::Interfere;
        return isDefence && isDone;
    }
    if (action.mode != Mode::Attacking) return false;
    switch (now) {
    case PlayerAction::ShortPass:
    case PlayerAction::ThroughPass:
    case PlayerAction::HighPass:
    case PlayerAction::CrossPass:
    case PlayerAction::Shot:
    case PlayerAction::Dash:
        if (isDone) return true;
        break;
    default: break;
    }
    // While a set piece runs, neither the pass button nor the time limit below ends the kick; only
    // a finished touch does.
    if (match.IsSetPieceRunning()) return false;
    // The pass button cancels a shot or a high pass.
    const bool canBeCancelled = action.button == e_ButtonFunction_Shot || action.button == e_ButtonFunction_HighPass;
    if (canBeCancelled && Pressed(e_ButtonFunction_ShortPass)) return true;
    // A kick released 2500 ms ago is dropped, unless a power shot is under way.
    const bool isStale = action.sinceReleaseMs > 2000 || now == PlayerAction::Interfere;
    return isStale && !(Player().ActiveSpecialMove() & SpecialMove::PowerShot);
}

void PlayerController::WatchHeldKick()
{
    ButtonAction& action = state.action;
    // Restarting the count at each call makes the limit in IsActionOver run from the last moment
    // of holding.
    action.sinceReleaseMs = 0;
    // The first swipe stays, so later finger movement can't change the kind of kick.
    if (action.swipe == SwipeDirection::None) action.swipe = Input().swipe;
    const bool isLobbed = Pressed(e_ButtonFunction_ShortPass) && action.swipe == SwipeDirection::Up;
    // Judged again at each call with a lob held, so the player's last place decides. Otherwise
    // crossIntent keeps its value.
    if (isLobbed || Pressed(e_ButtonFunction_HighPass))
        action.crossIntent = AiEvaluator::IsInAreas(Player(), PitchAreaMgr::kCrossPass);
}

} // namespace drevan
