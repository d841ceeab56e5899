// Possession: which side and player have the ball, which passes arrive, and which way play moves.

#include "data/MatchData.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

// While the other side isn't attacking, the current side is kept, even if it has stopped attacking
// too.
void Match::UpdateAttackingSide()
{
    // ResetSituation sets -1. The first choice after it sends no switch event, and side 1 is taken
    // whenever side 0 isn't attacking.
    if (state.attackingSide == -1) {
        state.attackingSide = teams[0]->IsAttacking() ? 0 : 1;
        return;
    }
    const int32_t other = 1 - state.attackingSide;
    if (!teams[other]->IsAttacking()) return;
    state.attackingSide = other;
    events.Dispatch(
        {.trigger = SkillTrigger::BallOwnerTeamSwitch, .player = teams[other]->ActivePlayer().GetPlayerIndex()});
}

// A forced owner decides at once. Otherwise the side that reaches the ball sooner has it: times of
// 400 and 650 give side 0, equal times give -1.
void Match::UpdatePossessingSide()
{
    if (const MatchPlayer* owner = ForcedBallOwner()) {
        state.possessingSide = owner->TeamIndex();
        return;
    }
    const int32_t times[] = {teams[0]->BestBallReachTime(), teams[1]->BestBallReachTime()};
    state.possessingSide = times[0] == times[1] ? -1 : times[0] < times[1] ? 0 : 1;
}

// Compares the present owner with the active player of the possessing side. The owner keeps the
// ball unless an earlier rule decides or the other is clearly quicker, which stops the ball from
// flickering between two players who are about equally near.
PlayerIndex Match::PickBallOwner() const
{
    if (state.forcedBallOwner != kNobody) return state.forcedBallOwner;
    const MatchPlayer& owner = *BallOwner();
    // With no possessing side, the choice stays within the owner's team.
    if (state.possessingSide == -1) return owner.GetTeam().ActivePlayer().GetPlayerIndex();

    const MatchTeam& side = *teams[state.possessingSide];
    const MatchPlayer& candidate = side.ActivePlayer();
    if (!owner.IsActive()) return candidate.GetPlayerIndex();
    const int64_t speed = ball.GetMovementL().Length();
    // A fast ball with a partner on that side goes to the active player without a comparison of
    // times.
    if (side.BallPartner(nullptr) && speed > 60000) return candidate.GetPlayerIndex();
    const bool dribbles = &owner == LastToucher() && ball.GetBallTouchType() == PlayerAction::BallControl &&
                          &owner.GetTeam() == &side && !owner.SpecialAnimFlag(); // set while he stumbles or falls
    if (dribbles || &candidate == &owner) return owner.GetPlayerIndex();

    constexpr SFix kThreshold = 0.85_fix;
    // The 10 on both sides avoids a division by zero and softens tiny differences. Times of 400
    // and 500 give 410 / 510 = 0.80, below 0.85, so the ball changes hands; 450 and 500 give 0.90,
    // and the owner keeps it.
    const SFix ratio = SFix::FromUInt(candidate.BallReachTime() + 10) / SFix::FromUInt(owner.BallReachTime() + 10);
    // At low difficulty, the computer's players are slower to win a fast ball from the user's team.
    const bool isHandicapped =
        &owner.GetTeam() != &side && !candidate.IsGoalkeeper() && !side.IsLocalTeam() && speed > 50000;
    // At difficulty 0.5 the threshold falls to 0.425, so the candidate needs less than half of the
    // owner's time. From difficulty 1 on there's no handicap.
    const SFix threshold = isHandicapped ? SFix::Clamp(kThreshold * state.difficulty, 0.3_fix, kThreshold) : kThreshold;
    return ratio < threshold ? candidate.GetPlayerIndex() : owner.GetPlayerIndex();
}

// BallOwnerInDistance goes out on each call, BallOwnerSwitch only on a change. The previous owner
// has to be saved before the new one is picked.
void Match::UpdateBallOwner()
{
    state.previousBallOwner = state.ballOwner;
    state.ballOwner = PickBallOwner();
    events.Dispatch({.trigger = SkillTrigger::BallOwnerInDistance, .player = state.ballOwner});
    if (state.ballOwner != state.previousBallOwner)
        events.Dispatch({.trigger = SkillTrigger::BallOwnerSwitch, .player = state.ballOwner});
}

void Match::SetForcedBallOwner(const MatchPlayer* player) { state.forcedBallOwner = IndexOf(player); }

void Match::SetAssistCandidate(const MatchPlayer* player) { state.assistCandidate = IndexOf(player); }

// Without a possessing side, the meter stands still.
void Match::UpdatePressureMeter()
{
    if (state.possessingSide < 0) return;
    const MatchTeam& side = *teams[state.possessingSide];
    SFix target = 0.2_fix;
    if (state.isGoalScored) {
        target = 1;
    } else if (state.isBallInPlay) {
        const IntVector3 goal{side.AttackSide() * GameDefines::pitchHalfWL, 0, 0};
        const int64_t distance = IntVector3::Distance(goal, side.BallChaser().Position());
        // The clamp holds the target constant for distances below 240000 and above 560000.
        const SFix nearness = 1 - FixMath::Unscaled(FixMath::Clamp(distance / 80, 3000, 7000));
        target = SFix::Pow(nearness, 1.2_fix);
    }
    // The meter rises ten times as fast as it falls: towards 1 it goes from 0.2 to 0.216 in one
    // call, but from 1 towards 0.2 only to 0.9984.
    const SFix rate = target > state.pressureMeter ? 0.02_fix : 0.002_fix;
    const SFix keep = target > state.pressureMeter ? 0.98_fix : 0.998_fix;
    state.pressureMeter = SFix::Clamp(state.pressureMeter * keep + target * rate, 0, 1);
}

void Match::UpdateTerritory()
{
    if (!state.isBallInPlay || state.possessingSide < 0) return;
    SFix value;
    for (const auto& team : teams)
        value += (team->Momentum() - 0.5_fix) * team->OwnGoalSide();
    // The oldest value must leave the sum before Add replaces it; otherwise the sum no longer
    // matches the window.
    if (state.territoryWindow.IsFull()) state.territorySum -= state.territoryWindow.Oldest();
    state.territoryWindow.Add(value);
    state.territorySum += value;
}

SFix Match::TerritoryAverage() const { return state.territorySum / state.territoryWindow.Count(); }

// Call this while LastToucher still returns the previous player. Once the new toucher is stored,
// both are the same and nothing is counted.
void Match::RecordPossessionChange(MatchPlayer& toucher)
{
    MatchPlayer* last = LastToucher();
    if (!last || last == &toucher) return;
    if (last->TeamIndex() == toucher.TeamIndex()) {
        CreditPass(*last);
    } else if (state.saveCredit.shooter != last->GetPlayerIndex()) { // stopping a shot isn't a steal
        toucher.RecordSteal();
        data.AddPassFails(last->TeamIndex(), last->GetPlayerData());
    }
}

void Match::CreditPass(MatchPlayer& passer)
{
    const PlayerAction action = passer.LastTouchAction();
    const bool isPass = action == PlayerAction::ShortPass || action == PlayerAction::ThroughPass ||
                        action == PlayerAction::HighPass || action == PlayerAction::CrossPass;
    const PlayerData& counters = passer.GetPlayerData();
    // Keeps the successful passes from exceeding the attempted ones.
    if (!isPass || counters.PassSuccess >= counters.Passs) return;
    passer.RecordPassSuccess();
}

void Match::AddScoreDamage(DamageCategory category, SFix damage)
{
    if (data.AddScoreDamage(category, damage))
        outbox.Send(ScoreDamage{data.State().maxDamage, data.State().totalDamage});
}

// The touch is stored before the offside check, so that the state already includes it when the
// referee looks.
void Match::RegisterTouch(int32_t side, TouchIntent intent)
{
    state.lastTouchTeamByIntent[static_cast<int32_t>(intent)] = side;
    state.lastTouchTeamIndex = side;
    if (constants.Has(MatchRule::Offside)) referee.CheckOffside();
}

} // namespace drevan
