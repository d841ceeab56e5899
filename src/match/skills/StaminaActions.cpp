/*
 * Carries out the stamina actions of abilities, either at once or as damage that is only counted.
 * The immediate path works out a value for each target, lets Apply() refuse, queue or apply it,
 * and then reports the results in a single RageChange event. Routine actions take their strength
 * from the power kept in the ability's state, and send no such event. The calculating actions
 * leave stamina alone: losses of goalkeepers go to the team's KeeperDamage, those of other players
 * to the match's score damage.
 */
#include "match/skills/StaminaActions.h"

#include "data/MatchData.h"

namespace drevan {

namespace {

using ChangeList = FixedList<RageChange, PlayerList::Capacity()>;

// The action's first number is the style, which is why the side, the rule and the rule's numbers
// start at index 1 in the calls below.
FloatingTextStyle StyleOf(const ActionContext& context) { return static_cast<FloatingTextStyle>(context.Value(0)); }

/// Returns whether the change is refused: ordinary recovery, shown in green, doesn't help an exhausted player.
bool IsRefused(const MatchPlayer& target, SFix value, FloatingTextStyle style)
{
    return style == FloatingTextStyle::Green && value > 0 && SkillUtil::IsWeak(target);
}

/// Returns whether the target is a goalkeeper who has stopped a ball from so far away that it costs him nothing.
bool IsSafeKeeper(const MatchPlayer& source, const MatchPlayer& target)
{
    Match& match = target.GetMatch();
    // Only the keeper who touched the ball last can be spared; for anyone else the flight time
    // doesn't matter.
    if (!target.IsGoalkeeper() || match.LastToucher() != &target) return false;
    constexpr int64_t kFreeDistance = 30000;
    // Positions are in 0.1 mm, so the first 3 m of the distance don't count towards the flight
    // time.
    const int64_t distance = IntVector3::Distance(source.Position(), target.Position()) - kFreeDistance;
    const SFix seconds = SFix(distance) / SFix(match.ball.GetMovementL().Length());
    return seconds > match.skillConstants.table->Variables.ShotFatigueValid;
}

/// Returns the change that was applied.
SFix Apply(const MatchPlayer& source, MatchPlayer& target, SFix value, FloatingTextStyle style, bool critical)
{
    // Returning 0 here also tells ChangeStamina() that nothing has changed for this player.
    if (value == 0 || IsRefused(target, value, style) || (value < 0 && IsSafeKeeper(source, target))) return 0;
    // This style only queues the change, so the full value is reported although the stamina hasn't
    // moved yet.
    if (style == FloatingTextStyle::Special) {
        target.QueueStaminaRecovery(value);
        return value;
    }
    const SFix applied = SkillUtil::ChangeStamina(target, value, style);
    // Shows the calculated value, not the applied one, which can differ.
    if (style > FloatingTextStyle::Self) SkillUtil::ShowNumber(target, value, style, source, critical);
    return applied;
}

/// Counts a hit on the computer's players, for matches that are scored by damage. It counts in full, even if less
/// stamina was left.
void CountDamage(const MatchPlayer& target, SFix value, DamageCategory category)
{
    if (value < 0 && !target.GetTeam().IsLocalTeam()) target.GetMatch().AddScoreDamage(category, -value);
}

/// Changes the stamina of the target, or of the players whom the action chooses. Not inlined: abilities can set each
/// other off, and each would keep this list of players on the stack.
[[gnu::noinline]] ChangeList ChangeEach(const ActionContext& context, const MatchPlayer& source, MatchPlayer* target)
{
    PlayerList targets;
    // A given target takes precedence, and the action's side and rule are then not read.
    if (target)
        targets.push_back(target);
    else
        SkillUtil::FindTargets(source, targets, static_cast<SkillTargetSide>(SkillUtil::At(context.Values(), 1)),
                               SkillUtil::At(context.Values(), 2), SkillUtil::From(context.Values(), 3));
    // Has the capacity of a PlayerList, so there is room for one entry per target. A player whom
    // the rule names twice is changed twice and gets two entries.
    ChangeList changes;
    for (MatchPlayer* player : targets) {
        bool critical = false;
        const SFix value =
            SkillUtil::GetValueByFunctype(context.Profile().id, context.action, source, critical, *player);
        const SFix applied = Apply(source, *player, value, StyleOf(context), critical);
        // Targets chosen by the rule aren't counted here, nor is anything that a touch of the ball
        // has triggered.
        if (target && context.event.Trigger != SkillTrigger::TouchBall)
            CountDamage(*player, value, DamageCategory::AllDamage);
        changes.push_back({player->GetPlayerIndex(), applied});
    }
    return changes;
}

void ChangeStamina(const ActionContext& context, const MatchPlayer* source, MatchPlayer* target)
{
    if (!source) return;
    const ChangeList changes = ChangeEach(context, *source, target);
    const auto hasChanged = [](const RageChange& change) { return change.change != 0; };
    // With a given target the event is sent even for a change of 0; with chosen targets at least
    // one of them must have changed.
    if (!target && std::ranges::none_of(changes, hasChanged)) return;
    // Sent only after all changes are made. ChangeEach() has returned by then, so its player list
    // no longer takes up stack while other abilities react.
    context.match.events.Dispatch({.trigger = SkillTrigger::RageChange,
                                   .player = source->GetPlayerIndex(),
                                   .changes = {changes.begin(), changes.end()}});
}

} // namespace

// Without an owner the list stays empty. The loops below rely on this, as they dereference the
// owner without a check of their own.
PlayerList RuleTargets(const ActionContext& context, const std::vector<int32_t>& list, size_t first)
{
    PlayerList targets;
    if (context.owner)
        SkillUtil::FindTargets(*context.owner, targets, static_cast<SkillTargetSide>(SkillUtil::At(list, first)),
                               SkillUtil::At(list, first + 1), SkillUtil::From(list, first + 2));
    return targets;
}

void StaminaActions::Change(const ActionContext& context) { ChangeStamina(context, context.owner, context.target); }

void StaminaActions::ChangeByTarget(const ActionContext& context)
{
    // Swaps the roles: the formula sees the target as the source and the owner as the one
    // affected, and the event names the target as its player.
    if (context.target) ChangeStamina(context, context.target, context.owner);
}

void StaminaActions::ChangeByRoutine(const ActionContext& context)
{
    const FloatingTextStyle style = StyleOf(context);
    for (MatchPlayer* target : RuleTargets(context, context.Values(), 1)) {
        const SFix value = SkillUtil::RoutineValue(context.state.routinePower, context.action, *context.owner, *target);
        // Skips the floating number too, so a refused recovery leaves no trace on the screen.
        if (IsRefused(*target, value, style)) continue;
        SkillUtil::ChangeStamina(*target, value, style);
        if (context.event.Trigger != SkillTrigger::TouchBall) CountDamage(*target, value, DamageCategory::AllDamage);
        if (style != FloatingTextStyle::Self) SkillUtil::ShowNumber(*target, value, style, *context.owner);
    }
}

void StaminaActions::Calculate(const ActionContext& context)
{
    for (const MatchPlayer* target : RuleTargets(context, context.Values(), 1)) {
        bool critical = false;
        const SFix value =
            SkillUtil::GetValueByFunctype(context.Profile().id, context.action, *context.owner, critical, *target);
        // CountDamage() ignores gains and the local team's players, so only losses of the
        // computer's outfield players are scored.
        if (!target->IsGoalkeeper())
            CountDamage(*target, value, DamageCategory::Pass);
        else if (value < 0)
            context.team.DamageToKeeper().pool += value;
    }
}

void StaminaActions::CalculateByRoutine(const ActionContext& context)
{
    // The keeper's index is stored with the damage, so that a later touch can be recognised as his
    // own or somebody else's.
    const MatchPlayer* keeper = context.team.Opponent().Goalkeeper();
    for (const MatchPlayer* target : RuleTargets(context, context.Values(), 1)) {
        const SFix value = SkillUtil::RoutineValue(context.state.routinePower, context.action, *context.owner, *target);
        if (target->IsGoalkeeper())
            context.team.DamageToKeeper().SetTactic(value, IndexOf(keeper));
        else
            CountDamage(*target, value, DamageCategory::Pass);
    }
}

} // namespace drevan
