// Finds out whether a team has played one of its tactic routines, and activates the routine's strategies.

#include "data/BitMask.h"
#include "data/ConfigTable.h"
#include "data/PitchAreaMgr.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

// Tests what has been recorded in state.key and state.history against the slots, in their order.
// The first slot that matches is activated, so at most one routine is activated per run.
void TeamTacticRoutines::Tick()
{
    // Two calls out of three end here: the countdown goes from 3 to 2, to 1, and the work is done
    // when it reaches 0.
    if (--state.tickCountdown > 0) return;
    state.tickCountdown = 3;
    // The order matters: UpdateAttackState changes state, and it is only reached if routines are
    // allowed and there are slots. If the attack state has changed, the history has just been
    // cleared, so there is nothing left to match in this run.
    if (match.inputs.forbidsRoutines || slots.empty() || UpdateAttackState()) return;
    erase_if(state.buffs, [now = match.PlayingTime()](const auto& buff) { return buff.endTime <= now; });
    if (!match.IsBallInPlay()) return ClearHistory();
    // Strategies tick before the exit below, so they run on even when no action is pending.
    for (TeamStrategySkill& strategy : strategies)
        strategy.Tick();
    if (state.pendingKind == BehaviorKind::None || state.key.player == kNobody) return;
    if (IsActivationAllowed()) {
        const auto slot = std::ranges::find_if(slots, [this](const auto& each) { return Matches(each); });
        if (slot != slots.end()) Activate(*slot);
    }
    // The action is used up even if no slot matched or too few players were involved. Otherwise
    // the next run would test it again.
    state.pendingKind = BehaviorKind::None;
}

/// Updates whether the team is attacking, and returns whether that has changed. Right after a touch of the ball, only a
/// clear momentum changes it.
bool TeamTacticRoutines::UpdateAttackState()
{
    // The slack narrows the gap between the two thresholds. With a recency of 1 it is 0, and
    // attacking starts at 1.25 and ends at 0.75. With a recency of 0 it is 0.25, and both
    // thresholds meet at 1.
    const SFix slack = (1 - team.LastTouchRecency(1200, true)) / 4;
    const bool starts = !state.isAttacking && team.Momentum() >= 1.25_fix - slack;
    const bool ends = state.isAttacking && team.Momentum() <= 0.75_fix + slack;
    if (!starts && !ends) return false;
    // Exactly one of the two flags is set here, so starts alone gives the new state.
    state.isAttacking = starts;
    ClearHistory();
    return true;
}

/// Returns whether enough other players were involved for the key player to complete a routine.
bool TeamTacticRoutines::IsActivationAllowed() const
{
    const auto count = static_cast<int32_t>(state.history.size());
    const int32_t least = match.skillConstants.table->Variables.UseTeamTacticRoutineStepMin;
    // With a minimum of 2, three records are enough in any case, but two only if neither is the
    // key player's.
    return count > least || (count == least && !IsInHistory(state.key.player));
}

bool TeamTacticRoutines::Matches(const TacticRoutineSlot& slot) const
{
    if (slot.routine->Type != static_cast<int32_t>(state.pendingKind)) return false;
    // The area is turned to the team's own view first, so that one bit mask serves for both
    // directions of play. The costlier test of the steps comes last.
    return IsBitSet(slot.areas, PitchAreaMgr::SeenFrom(team.OwnGoalSide(), state.key.area)) && MatchesSteps(slot);
}

bool TeamTacticRoutines::MatchesSteps(const TacticRoutineSlot& slot) const
{
    const size_t steps = slot.routine->PreStep.size(), done = state.history.size();
    // With three steps, three records are enough if the key player isn't among them; otherwise it
    // takes four. This counts records, not different players, so ChooseParticipants can still
    // leave a step without a player.
    if (done < steps || (done == steps && IsInHistory(state.key.player))) return false;
    // The cooldown belongs to the perk, so slots with the same perk share it.
    if (match.PlayingTime() < state.cooldownEnds[slot.perk]) return false;

    const MatchPlayer& active = team.ActivePlayer();
    const int32_t range = match.skillConstants.table->Variables.DribbleRoutineTriggerRange;
    // A dribble only counts if an opponent is within range of the active player.
    if (slot.routine->Type == static_cast<int32_t>(BehaviorKind::Dribble) &&
        AiEvaluator::PlayersWithin(team.Opponent(), active.Position(), range).empty())
        return false;

    // Conditions are checked against two sources: the recorded key action, and the formation entry
    // of the active player.
    const RoutineBehaviorRecord& key = state.key;
    const FormationEntry& entry = active.GetFormationEntry();
    const auto isInSet = [&](int32_t area, int32_t set) {
        return PitchAreaMgr::IsAreaInSet(area, team.OwnGoalSide(), set);
    };
    // The position of a condition in the routine's Step says what it refers to.
    const auto holds = [&](size_t condition, int32_t value) {
        switch (condition) {
        case 0: return static_cast<int32_t>(key.kind) == value;
        // A recorded action of None fits whatever action the routine asks for.
        case 1: return key.action == PlayerAction::None || static_cast<int32_t>(key.action) == value;
        case 4: return isInSet(key.area, value);
        case 5: return key.skillId == value;
        case 8: return static_cast<int32_t>(entry.roleDefine) == value;
        case 10: return isInSet(key.receiverArea, value);
        case 11: return entry.roleId == value;
        case 12: return key.receiverRole == value;
        default: return true;
        }
    };
    const std::vector<int32_t>& values = slot.routine->Step;
    // A 0 means that the routine has no such condition. For example, a Step of 0, 0, 0, 0, 7 only
    // demands that the key action's area is in set 7. Positions without a case above are accepted
    // with any value.
    for (size_t i = 0; i < values.size(); ++i)
        if (values[i] != 0 && !holds(i, values[i])) return false;
    // Abilities can raise this attribute to keep a player from completing routines.
    return active.GetPlayerData().GetStat(PlayerStat::Seal, false) <= 0;
}

/// Returns the best player for each step. Steps are filled from the back, where the key player has the last one. In a
/// tie, the player who acted first is chosen.
TeamTacticRoutines::Participants
TeamTacticRoutines::ChooseParticipants(const Config::TeamTacticRoutineDefine& routine) const
{
    // The value is the property named by the step, in hundredths. Players who are missing or
    // inactive are worth 0, which keeps them from being chosen below.
    const auto worth = [&](PlayerIndex player, size_t step) {
        const MatchPlayer* participant = team.PlayerByIndex(player);
        return participant && participant->IsActive()
                   ? SFix::ToInt(participant->GetPropertyValue(routine.PreStep[step], false) * 100)
                   : 0;
    };
    Participants chosen;
    const auto isChosen = [&](PlayerIndex player) {
        return std::ranges::any_of(chosen, [&](const Participant& each) { return each.record.player == player; });
    };
    // PreStep must not be empty: its size is unsigned, so subtracting 1 would wrap around.
    const size_t last = routine.PreStep.size() - 1;
    for (size_t step = last; step-- > 0;) {
        Participant best;
        for (const RoutineBehaviorRecord& record : state.history) {
            if (record.player == state.key.player || isChosen(record.player)) continue;
            const int32_t value = worth(record.player, step);
            if (value > best.value) best = {record, value};
        }
        // A step for which nobody has a positive value is left out, so there can be fewer
        // participants than steps.
        if (best.value > 0) chosen.push_back(best);
    }
    // The key player is added whatever his value is. The list is therefore never empty, and
    // Activate can take its last entry as the finisher.
    chosen.push_back({state.key, worth(state.key.player, last)});
    return chosen;
}

void TeamTacticRoutines::Activate(const TacticRoutineSlot& slot)
{
    const Config::TeamTacticRoutineDefine& routine = *slot.routine;
    const Participants participants = ChooseParticipants(routine);
    RoutineActivation activation = {.team = team.TeamIndex(), .poolGroup = slot.poolGroup, .kind = state.key.kind};
    for (const Participant& participant : participants) {
        activation.participants.push_back(participant.record.player);
        activation.bonuses.push_back(0);
    }
    // Handlers get a pointer to the activation and can change its bonuses, so the power must not
    // be worked out before this call. The object is local, and the pointer is only valid until
    // this function returns.
    match.events.Dispatch({.trigger = SkillTrigger::RoutineActivated, .routine = &activation});

    RoutineShown shown = {.side = team.TeamIndex(), .routine = routine.ID, .group = slot.groupId};
    const SFix factor = SFix::FromRatio(routine.EnergyFactor, 1000);
    for (size_t i = 0; i < participants.size(); ++i) {
        const auto& [record, value] = participants[i];
        // For example, a value of 80 with a bonus of 0.1 and an EnergyFactor of 500 gives 80 * 1.1
        // * 0.5 = 44.
        const SFix power = SFix(value) * (1 + activation.bonuses[i]) * factor;
        shown.power += power;
        shown.steps[shown.stepCount++] = {record.player, record.receiver, power, record.skillId};
        match.outbox.Send(
            EffectShown{.name = routine.EffectPrefab, .player = record.player, .ms = 1500, .owner = team.TeamIndex()});
    }
    match.outbox.Send(shown);

    MatchPlayer* finisher = team.PlayerByIndex(activation.participants.back());
    // Each strategy gets the sum of all participants' power, not a share of it.
    for (TeamStrategySkill* strategy : slot.strategies)
        strategy->ActivateWith(*finisher, shown.power);
    if (routine.SlowMotion.size() >= 2) // its duration in ms, and the speed in percent
        match.StartSlowMotion(match.SimTime() + routine.SlowMotion[0], SFix::FromRatio(routine.SlowMotion[1], 100),
                              true);
    // The participants are copies of the records, so the history can go now. Without this, the
    // same actions could count towards the next routine.
    ClearHistory();
    state.cooldownEnds[slot.perk] = match.PlayingTime() + slot.cooldown;
}

} // namespace drevan
