/*
 * Copies what the view needs from a running match. Of fills in what holds for everybody and calls
 * AddUser only if the user's side has a player whom he steers. Otherwise the user's fields keep
 * their defaults, which mean that there is nothing to show. AddUser leaves the planned kick, or
 * the opponent being pressed, to AddPlan.
 */
#include "presentation/MatchFacts.h"

#include "match/Match.h"

namespace drevan {

namespace {

/// Returns the direction to show for an aim. A penalty goes only two fifths as far to the side as the stick points.
IntVector3 ShownAim(IntVector3 aim, const Match& match)
{
    if (match.GetSetPieceType() != SetPieceType::Penalty) return aim;
    constexpr SFix kShown = SFix::FromRatio(2, 5);
    // The middle points away from the user's own goal. The angle to it is scaled, so an aim 50
    // degrees to the side is shown at 20 degrees.
    const IntVector3 middle = -match.UserTeam().OwnGoalVector();
    return middle.RotatedXY(IntVector3::SignedAngleXY(aim, middle) * kShown);
}

/// Returns the aim of a set piece until the user moves the stick: towards the goal for free kicks, otherwise straight
/// ahead.
IntVector3 FirstAimOf(const MatchPlayer& taker, const Match& match)
{
    if (match.GetSetPieceType() != SetPieceType::FreeKick) return taker.FacingDirection();
    // The negative divisor turns the direction towards the opponents' goal and takes out the scale
    // of the vector.
    const IntVector3 goal = taker.GetTeam().OwnGoalVector() * GameDefines::pitchHalfWL / -10000;
    return (goal - match.ball.CurrentPos()).Flat().NormalizedOr(taker.FacingDirection());
}

void AddPlan(MatchFacts& facts, const MatchPlayer& own, const Match& match)
{
    const ButtonAction& action = own.Controller().State().action;
    // A kick that waits for its touch comes before pressing.
    if (own.IsAnimTouchPending() && IsKick(own.CurrentAction())) {
        facts.plan = own.CurrentAction();
        facts.planPartner = action.receiver;
    } else if (match.inputs.devices[own.Controller().Device()].Pressed(e_ButtonFunction_Pressure) &&
               action.mode != ButtonAction::Mode::Attacking && match.IsOpenPlay() && !match.ForcedBallOwner() &&
               match.UserTeam().Momentum() < 1)
    {
        // `plan` stays None here, which tells readers that the partner is an opponent and not a
        // receiver.
        facts.planPartner = match.OtherTeam().ActivePlayer().GetPlayerIndex();
    }
}

void AddUser(MatchFacts& facts, const MatchPlayer& own, Match& match)
{
    facts.userPlayer = own.GetPlayerIndex();
    // While the user's own player has the ball, nextPlayer stays kNobody.
    if (match.IsOpenPlay() && match.BallOwner() != &own) facts.nextPlayer = IndexOf(match.UserTeam().SwitchCandidate());
    // With a controller of another type there is no charge to show, and the value stays at -1.
    if (const auto* user = dynamic_cast<const UserController*>(&own.Controller()))
        facts.charge = SFix::ToFloat(user->ShownCharge());
    AddPlan(facts, own, match);

    const RefereeState& restart = match.referee.State();
    const ButtonAction& action = own.Controller().State().action;
    const InputState& input = match.inputs.devices[own.Controller().Device()]; // in a lesson, the recorded input
    // Once the action is issued, its own aim counts, and the stick no longer changes the direction
    // shown.
    const IntVector3 aim = action.isIssued ? action.aim : input.direction;
    // The aim stays empty unless the user's own player takes the set piece. A stick at rest has no
    // direction, so NormalizedOr then gives the result of FirstAimOf.
    if (restart.active && restart.side == match.UserSide() && match.IsBallInPlay() && restart.taker == facts.userPlayer)
        facts.aim = ShownAim(aim.NormalizedOr(FirstAimOf(own, match)), match).ToEngineVector();
}

} // namespace

const MatchPlayer& MainPlayerOf(const MatchTeam& team)
{
    const MatchPlayer* user = team.CurrentUserPlayer();
    return user ? *user : team.ActivePlayer();
}

MatchFacts MatchFacts::Of(Match& match)
{
    MatchFacts facts = {.userSide = match.UserSide(),
                        .attackedEnds = {match.TeamAt(0).AttackSide(), match.TeamAt(1).AttackSide()},
                        .ballOwner = IndexOf(match.BallOwner()),
                        .possessingSide = match.PossessingSide(),
                        .touchLevel = match.ball.State().touchLevel,
                        .scorer = match.State().goalScorer,
                        .scoringSide = match.ScoringTeamIndex(),
                        .phase = match.Period(),
                        .setPiece = match.IsSetPieceRunning() ? match.GetSetPieceType() : SetPieceType::None,
                        .isBallInPlay = match.IsBallInPlay(),
                        .isOpenPlay = match.IsOpenPlay(),
                        .isGameOver = match.IsGameOver(),
                        .time = match.SimTime(),
                        .playingTime = match.PlayingTime()};
    if (const MatchPlayer* own = match.UserTeam().CurrentUserPlayer()) AddUser(facts, *own, match);
    return facts;
}

} // namespace drevan
