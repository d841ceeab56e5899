// Orders of a user whose team the computer plays. The buttons give orders to the active player, and set the focus of
// the whole team.

#include "animation/EffectAttachPoint.h"
#include "match/ai/AiController.h"
#include "match/ai/PlayersNear.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

using Mode = ButtonAction::Mode;

void AiController::Tick()
{
    if (Device() < 0 || Team().HasUserControl()) return;
    if (state.action.mode == Mode::None && (!match.IsSetPieceRunning() || IsSetPieceTaker())) ReadOrders();
    ReadTeamFocus();
    ReadCoach();
    if (state.action.mode != Mode::Attacking) return;
    if (Pressed(state.action.button))
        WatchHeldKick();
    else
        state.action.sinceReleaseMs += GameDefines::kLogicFrameTime;
}

void AiController::ReadOrders()
{
    if (StartSkillAction()) return;
    const MatchPlayer& player = Player();
    const auto holdOrder = [this](ButtonFunction button, UserOrder order) {
        if (IsNewlyPressed(button))
            Order(order);
        else if (Pressed(button)) // already held when this player became the active one
            state.action.order = order;
        else if (state.action.order == order)
            state.action.order = UserOrder::None;
    };
    if (!IsAttackLayout()) {
        holdOrder(e_ButtonFunction_Pressure, UserOrder::Press);
        if (match.IsSetPieceRunning()) return;
        if (IsNewlyPressed(e_ButtonFunction_Sliding)) {
            StartAction(Mode::Defending, e_ButtonFunction_Sliding);
            Order(UserOrder::Slide);
        }
        if (IsNewlyPressed(e_ButtonFunction_TeamPressure)) StartAction(Mode::Defending, e_ButtonFunction_TeamPressure);
        return;
    }

    const bool mayPass = player.IsSkillAvailable(SkillInputKind::Pass);
    const bool mayShoot = player.IsSkillAvailable(SkillInputKind::Shot) && !IsThrowingIn();
    if (StartKick(e_ButtonFunction_ShortPass, mayPass)) Order(UserOrder::ShortPass);
    if (StartKick(e_ButtonFunction_LongPass, mayPass)) Order(UserOrder::ThroughPass);
    StartKick(e_ButtonFunction_HighPass, mayPass);
    if (StartKick(e_ButtonFunction_Shot, mayShoot)) Order(UserOrder::Shoot);
    holdOrder(e_ButtonFunction_Sprint, UserOrder::Dribble);
}

/// Gives the player an order, and shows an effect on him if it's a new one.
void AiController::Order(UserOrder order)
{
    if (state.action.order == order) return;
    state.action.order = order;
    const std::string_view effect = order == UserOrder::ShortPass                            ? "Fx_body_buff5_blue"
                                    : order == UserOrder::Dribble                            ? "Fx_body_buff5_green"
                                    : order == UserOrder::Shoot || order == UserOrder::Slide ? "Fx_body_buff5_red"
                                                                                             : "Fx_body_buff5_yellow";
    match.outbox.Send(EffectShown{
        .name = effect,
        .player = Player().GetPlayerIndex(),
        .attachPoint = static_cast<int32_t>(EffectAttachPoint::root),
        .ms = 1000,
        .owner = Team().TeamIndex(),
    });
}

bool AiController::IsOrderOver() const
{
    if (Device() < 0) return false;
    const MatchPlayer& player = Player();
    const bool hasLostBall = state.action.mode == Mode::Attacking && !match.IsSetPieceRunning() &&
                             !(player.ActiveSpecialMove() & SpecialMove::PowerShot) &&
                             player.BallReachTime() > player.PreviousBallReachTime() + 700;
    // An order to slide stands until the player slides, or until his team has the ball.
    const bool hasSlideOrder = state.action.mode == Mode::None && state.action.order == UserOrder::Slide;
    const bool isSlideOver = player.CurrentAction() == PlayerAction::Sliding || OwnSidePossesses();
    return IsActionOver() || hasLostBall || (hasSlideOrder && isSlideOver);
}

namespace {

bool IsDefensive(TeamFocus focus) { return focus >= TeamFocus::focusPressure; }

} // namespace

/// Sets the focus of the whole team by the buttons. Holding a button, or pressing it again, makes
/// its focus stronger.
void AiController::ReadTeamFocus()
{
    MatchTeam& team = Team();
    const uint64_t age = match.ShownClock() - team.State().focusTime;
    if (age <= 100) return;
    // ControlLayout decides in the same way which orders the screen offers.
    const SFix minMomentum = (1 - team.LastTouchRecency(1200, true)) / 4 + 0.75_fix;
    const bool isAttacking = team.IsAttacking() || team.Momentum() >= minMomentum;
    const TeamFocus focus = team.Focus();
    const bool isShortLived = focus == TeamFocus::focusDribble || focus == TeamFocus::focusTeamPressure;
    const bool isOver = match.IsSetPieceRunning() || isAttacking == IsDefensive(focus) || (isShortLived && age > 2000);
    if (focus != TeamFocus::focusNone && isOver) team.ClearFocus();

    // If several buttons are pressed, the last one in this list counts. e_ButtonFunction_Size is never pressed.
    const std::pair<ButtonFunction, TeamFocus> buttons[] = {
        {e_ButtonFunction_ShortPass, TeamFocus::focusPass},
        {e_ButtonFunction_LongPass, TeamFocus::focusThrough},
        {e_ButtonFunction_Shot, TeamFocus::focusShoot},
        {isAttacking ? e_ButtonFunction_Sprint : e_ButtonFunction_Size, TeamFocus::focusDribble},
        {e_ButtonFunction_Pressure, TeamFocus::focusPressure},
        {isAttacking ? e_ButtonFunction_Size : e_ButtonFunction_Sprint, TeamFocus::focusTeamPressure},
        {e_ButtonFunction_Sliding, TeamFocus::focusSliding},
    };
    for (const auto& [button, wanted] : buttons) {
        if (Pressed(button)) team.SetFocus(wanted, team.Focus() == wanted ? 100 : 30);
    }
}

/// Reads the coach's buttons, which set the style of attack and the player who should get the ball.
void AiController::ReadCoach()
{
    MatchTeam& team = Team();
    const std::pair<ButtonFunction, TeamTacticFocus> buttons[] = {
        {e_ButtonFunction_Coach_1, TeamTacticFocus::balance}, {e_ButtonFunction_Coach_2, TeamTacticFocus::left},
        {e_ButtonFunction_Coach_3, TeamTacticFocus::right},   {e_ButtonFunction_Coach_4, TeamTacticFocus::counter},
        {e_ButtonFunction_Coach_5, TeamTacticFocus::center},
    };
    for (const auto& [button, style] : buttons) {
        if (Pressed(button)) team.SetTacticStyle(style);
    }
    if (!Pressed(e_ButtonFunction_PlayerSelect)) return;
    const MatchPlayer* chosen = AiEvaluator::NearestTeammate(team, Input().selectPoint, false);
    if (chosen) team.SetCoachSelectedPlayer(chosen);
}

uint64_t AiController::CoachOrderAge() const { return match.ShownClock() - Team().State().tacticStyleTime; }

bool AiController::HasFreshCoachOrder() const
{
    const TeamTacticFocus style = Team().TacticStyle();
    return style != TeamTacticFocus::balance && style != TeamTacticFocus::counter &&
           CoachOrderAge() <= GameDefines::tacticActiveTime;
}

} // namespace drevan
