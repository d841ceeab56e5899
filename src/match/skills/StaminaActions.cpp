#include "match/skills/StaminaActions.h"

#include "data/MatchData.h"

namespace drevan {

namespace {

using ChangeList = FixedList<RageChange, PlayerList::Capacity()>;

FloatingTextStyle StyleOf(const SkillDeed& deed) { return static_cast<FloatingTextStyle>(deed.Value(0)); }

bool IsRefused(const MatchPlayer& target, SFix value, FloatingTextStyle style)
{
    return style == FloatingTextStyle::Green && value > 0 && SkillUtil::IsWeak(target);
}

/// Returns whether the target is a goalkeeper who has stopped a ball from so far away that it costs him nothing.
bool IsSafeKeeper(const MatchPlayer& source, const MatchPlayer& target)
{
    Match& match = target.GetMatch();
    if (!target.IsGoalkeeper() || match.LastToucher() != &target) return false;
    constexpr int64_t kFree = 30000;
    const int64_t distance = IntVector3::Distance(source.Position(), target.Position()) - kFree;
    const SFix seconds = SFix(distance) / SFix(match.ball.GetMovementL().Length());
    return seconds > match.skillConstants.table->Variables.ShotFatigueValid;
}

/// Returns the change that was applied.
SFix Apply(const MatchPlayer& source, MatchPlayer& target, SFix value, FloatingTextStyle style, bool critical)
{
    if (value == 0 || IsRefused(target, value, style) || (value < 0 && IsSafeKeeper(source, target))) return 0;
    if (style == FloatingTextStyle::Special) {
        target.QueueStaminaRecovery(value);
        return value;
    }
    const SFix applied = SkillUtil::ChangeStamina(target, value, style);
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
[[gnu::noinline]] ChangeList ChangeEach(const SkillDeed& deed, const MatchPlayer& source, MatchPlayer* target)
{
    PlayerList targets;
    if (target)
        targets.push_back(target);
    else
        SkillUtil::FindTargets(source, targets, static_cast<SkillTargetSide>(SkillUtil::At(deed.Values(), 1)),
                               SkillUtil::At(deed.Values(), 2), SkillUtil::From(deed.Values(), 3));
    ChangeList changes;
    for (MatchPlayer* player : targets) {
        bool critical = false;
        const SFix value = SkillUtil::GetValueByFunctype(deed.Profile().id, deed.action, source, critical, *player);
        const SFix applied = Apply(source, *player, value, StyleOf(deed), critical);
        if (target && deed.event.Trigger != SkillTrigger::TouchBall)
            CountDamage(*player, value, DamageCategory::AllDamage);
        changes.push_back({player->GetPlayerIndex(), applied});
    }
    return changes;
}

void ChangeStamina(const SkillDeed& deed, const MatchPlayer* source, MatchPlayer* target)
{
    if (!source) return;
    const ChangeList changes = ChangeEach(deed, *source, target);
    const auto hasChanged = [](const RageChange& change) { return change.change != 0; };
    if (!target && std::ranges::none_of(changes, hasChanged)) return;
    deed.match.events.Dispatch({.trigger = SkillTrigger::RageChange,
                                .player = source->GetPlayerIndex(),
                                .changes = {changes.begin(), changes.end()}});
}

} // namespace

PlayerList RuleTargets(const SkillDeed& deed, const std::vector<int32_t>& list, size_t first)
{
    PlayerList targets;
    if (deed.owner)
        SkillUtil::FindTargets(*deed.owner, targets, static_cast<SkillTargetSide>(SkillUtil::At(list, first)),
                               SkillUtil::At(list, first + 1), SkillUtil::From(list, first + 2));
    return targets;
}

void StaminaActions::Change(const SkillDeed& deed) { ChangeStamina(deed, deed.owner, deed.target); }

void StaminaActions::ChangeByTarget(const SkillDeed& deed)
{
    if (deed.target) ChangeStamina(deed, deed.target, deed.owner);
}

void StaminaActions::ChangeByRoutine(const SkillDeed& deed)
{
    const FloatingTextStyle style = StyleOf(deed);
    for (MatchPlayer* target : RuleTargets(deed, deed.Values(), 1)) {
        const SFix value = SkillUtil::RoutineValue(deed.state.routinePower, deed.action, *deed.owner, *target);
        if (IsRefused(*target, value, style)) continue;
        SkillUtil::ChangeStamina(*target, value, style);
        if (deed.event.Trigger != SkillTrigger::TouchBall) CountDamage(*target, value, DamageCategory::AllDamage);
        if (style != FloatingTextStyle::Self) SkillUtil::ShowNumber(*target, value, style, *deed.owner);
    }
}

void StaminaActions::Calculate(const SkillDeed& deed)
{
    for (const MatchPlayer* target : RuleTargets(deed, deed.Values(), 1)) {
        bool critical = false;
        const SFix value =
            SkillUtil::GetValueByFunctype(deed.Profile().id, deed.action, *deed.owner, critical, *target);
        if (!target->IsGoalkeeper())
            CountDamage(*target, value, DamageCategory::Pass);
        else if (value < 0)
            deed.team.DamageToKeeper().pool += value;
    }
}

void StaminaActions::CalculateByRoutine(const SkillDeed& deed)
{
    const MatchPlayer* keeper = deed.team.Opponent().Goalkeeper();
    for (const MatchPlayer* target : RuleTargets(deed, deed.Values(), 1)) {
        const SFix value = SkillUtil::RoutineValue(deed.state.routinePower, deed.action, *deed.owner, *target);
        if (target->IsGoalkeeper())
            deed.team.DamageToKeeper().SetTactic(value, IndexOf(keeper));
        else
            CountDamage(*target, value, DamageCategory::Pass);
    }
}

} // namespace drevan
