// The three kinds of abilities: their values from the configuration, their buttons, and their activation.

#include "data/ConfigMgr.h"
#include "match/skills/SkillContext.h"
#include "match/skills/SkillUtil.h"
#include "math/FixLiteral.h"
#include "math/GameLog.h"

namespace drevan {

namespace {

// A template, because each table has its own row type with the same column names. With no row, the
// profile keeps only its kind. Id 0 stands for an empty slot and isn't reported; any other id
// without a row is logged.
template <class Row>
AbilityProfile ProfileOf(SkillKind kind, int32_t id, const Row* row)
{
    if (!row) {
        constexpr const char* kNames[] = {"Ability", "Skill", "Technique", "Strategy"}; // by SkillKind
        if (id != 0) GameLog::Error("{} {} doesn't exist", kNames[static_cast<size_t>(kind)], id);
        return {.kind = kind}; // without an id there are no events
    }
    AbilityProfile profile = {.id = id, .kind = kind};
    profile.displayName = row->Name;
    profile.icon = row->Icon;
    profile.color = row->Color;
    profile.buttonType = row->ButtonType;
    // A shorter list leaves both kinds at their defaults. SkillProfile has already turned away
    // rows whose list isn't exactly two long.
    if (row->Type.size() >= 2) {
        profile.behaviorKind = static_cast<BehaviorKind>(row->Type[0]);
        profile.actionKind = static_cast<PlayerAction>(row->Type[1]);
    }
    // Copies three values at most. If the row has fewer, the rest keep their defaults.
    std::copy_n(row->RageRequire.begin(), std::min<size_t>(row->RageRequire.size(), 3), profile.rageRequire.begin());
    profile.tacticEnergyFactor = row->TacticEnergyFactor;
    // InitCD and CD are scaled by 1000, so an InitCD of 20 becomes 20000, while ActiveTime is
    // taken over unscaled. Negative values count as 0, which keeps the unsigned result from
    // wrapping.
    profile.initCooldown = static_cast<uint64_t>(std::max(row->InitCD, 0)) * 1000;
    profile.cooldown = std::max(row->CD, 0) * 1000;
    profile.activeTime = std::max(row->ActiveTime, 0);
    return profile;
}

AbilityProfile SkillProfile(const Config::Table& table, int32_t id)
{
    const auto* row = id == 0 ? nullptr : table.GetPlayerSkillListByID(id);
    if (row && row->Type.size() != 2) {
        GameLog::Error("技能 {} Type 字段 错误", id);
        return {.kind = SkillKind::Skill}; // so it has no events either
    }
    AbilityProfile profile = ProfileOf(SkillKind::Skill, id, row);
    if (!row) return profile;
    profile.triggerType = row->Trigger_type;
    profile.restrainId = row->RestrainID;
    profile.skillType = row->SkillType;
    return profile;
}

AbilityProfile TechniqueProfile(const Config::Table& table, int32_t id)
{
    const auto* row = table.GetPlayerTechListByID(id);
    AbilityProfile profile = ProfileOf(SkillKind::Technich, id, row);
    // Set here and not in ProfileOf, since this table spells the column TriggerType and the other
    // two spell it Trigger_type.
    if (row) profile.triggerType = row->TriggerType;
    return profile;
}

// In a match without strategies the table isn't consulted, and the profile has neither id nor
// values.
AbilityProfile StrategyProfile(const Match& match, int32_t id)
{
    if (!match.constants.hasStrategies) return {.kind = SkillKind::TeamStrategy};
    const auto* row = id == 0 ? nullptr : match.skillConstants.table->GetTeamStrategySkillByID(id);
    AbilityProfile profile = ProfileOf(SkillKind::TeamStrategy, id, row);
    if (row) profile.triggerType = row->Trigger_type;
    return profile;
}

} // namespace

// The base takes the profile first and starts the initial cooldown from it, so the scaling below
// affects only the cooldown after a use.
PlayerAbility::PlayerAbility(MatchPlayer& player, AbilityProfile theProfile)
    : EventSkill(player.GetTeam(), player.GetPlayerIndex(), std::move(theProfile))
{
    if (!match.IsLockstep() && team.TeamIndex() != match.UserSide()) {
        // The harder the match, the sooner the computer's abilities are ready again.
        const SFix factor = SFix::Clamp(2 - match.GetDifficulty(), 0.5_fix, 2);
        // The factor is 2 at difficulty 0 and falls to 0.5 from difficulty 1.5 on. At 1.25 it is
        // 0.75, which turns a cooldown of 20000 into 15000.
        profile.cooldown = SFix::ToInt(SFix(profile.cooldown) * factor);
    }
    LoadEvents();

    // By ButtonType, from 1 on. e_ButtonFunction_Size stands for no function.
    static constexpr struct {
        ButtonFunction function;
        ControlButton control;
    } kButtons[] = {
        {e_ButtonFunction_Sprint, ControlButton::Sprint_Offense},
        {e_ButtonFunction_ShortPass, ControlButton::Pass_Offense},
        {e_ButtonFunction_Shot, ControlButton::Shot_Offense},
        {e_ButtonFunction_LongPass, ControlButton::Through_Offense},
        {e_ButtonFunction_Size, ControlButton::Sprint_Offense},
        {e_ButtonFunction_Size, ControlButton::Sprint_Defense},
        {e_ButtonFunction_Pressure, ControlButton::Pressure_Defense},
        {e_ButtonFunction_Switch, ControlButton::Switch_Defense},
        {e_ButtonFunction_Sliding, ControlButton::Sliding_Defense},
    };
    // ButtonType 3 gives index 2, the shot. A ButtonType of 0 or less wraps to a huge unsigned
    // number, so the one check below rejects it along with those above 9, and the button members
    // keep their defaults.
    const auto type = static_cast<size_t>(profile.buttonType) - 1;
    if (type >= std::size(kButtons)) return;
    buttonFunction = kButtons[type].function;
    controlButton = kButtons[type].control;
}

// Returns null if no user's input applies: the owner is missing, inactive or not controlled by a
// user, a stoppage is on, or the controller has no device.
const InputState* EventSkill::UserInput() const
{
    MatchPlayer* owner = Owner();
    if (!owner || !owner->UserSlotControlled() || match.referee.State().active) return nullptr;
    const int32_t device = owner->Controller().Device();
    return device < 0 ? nullptr : &match.inputs.devices[device];
}

// Only the two sprint controls depend on the situation: Sprint_Defense is left out in attack and
// Sprint_Offense in defence. An ability on another control counts in both.
bool PlayerAbility::HasButton(bool isAttack) const
{
    return Id() != 0 && profile.triggerType != 0 &&
           controlButton != (isAttack ? ControlButton::Sprint_Defense : ControlButton::Sprint_Offense);
}

// Trigger type 1 needs just the button, and type 2 also the given swipe; other types don't react.
// The Size value is ruled out first, as it is no function that Pressed could look up.
bool PlayerAbility::IsButtonPressed(const InputState& input, SwipeDirection swipe) const
{
    if (buttonFunction == e_ButtonFunction_Size || !input.Pressed(buttonFunction)) return false;
    return profile.triggerType == 1 || (profile.triggerType == 2 && input.swipe == swipe);
}

PlayerSkill::PlayerSkill(MatchPlayer& player, int32_t id)
    : PlayerAbility(player, SkillProfile(*player.GetMatch().skillConstants.table, id))
{
}

// Skills of ButtonType 1 and 6 also answer to the skill button, whatever their trigger type. For
// type 6 it is the only way, as it has no function of its own. With trigger type 2, skills want a
// swipe up and techniques a swipe down, so both can share a button.
bool PlayerSkill::IsButtonTriggered() const
{
    const InputState* input = UserInput();
    if (!input) return false;
    const bool isOnSkillButton =
        GetButtonFunction() == e_ButtonFunction_Sprint || GetControlButton() == ControlButton::Sprint_Defense;
    return (isOnSkillButton && input->Pressed(e_ButtonFunction_Skill)) || IsButtonPressed(*input, SwipeDirection::Up);
}

/// Also notifies the other abilities, even if this one wasn't ready.
void PlayerSkill::OnActive()
{
    MatchEventCenter::Chain chain(match.events);
    EventSkill::OnActive();
    MatchPlayer* owner = Owner();
    // Checked after the activation, whose actions and follow-up events have run by now. If the
    // owner is gone or the chain is cut, nobody is notified and the use is neither recorded nor
    // counted.
    if (!owner || chain.IsCut()) return;
    const PlayerIndex player = owner->GetPlayerIndex();
    // One activation is sent under three triggers, because an event listens to a single one.
    match.events.Dispatch(
        {.trigger = SkillTrigger::OwnBehavior, .player = player, .action = PlayerAction::SkillActive});
    match.events.Dispatch({.trigger = SkillTrigger::OwnSkill, .player = player});
    match.events.Dispatch({.trigger = SkillTrigger::OtherSkill, .player = player});
    team.Routines().RecordSkillBehaviour(*owner, profile,
                                         SkillUtil::GetStrategyEnergy(*owner, profile.tacticEnergyFactor));
    team.GetTeamData().AddUseSkillTimes();
}

PlayerTechnique::PlayerTechnique(MatchPlayer& player, int32_t id)
    : PlayerAbility(player, TechniqueProfile(*player.GetMatch().skillConstants.table, id))
{
}

bool PlayerTechnique::IsButtonTriggered() const
{
    const InputState* input = UserInput();
    return input && IsButtonPressed(*input, SwipeDirection::Down);
}

TeamStrategySkill::TeamStrategySkill(MatchTeam& team, int32_t id)
    : EventSkill(team, kNobody, StrategyProfile(team.GetMatch(), id))
{
    // If this is skipped, the skill isn't added to match.events, and OnActive returns early
    // because its list of events is empty.
    if (match.constants.hasStrategies) LoadEvents();
}

// Owner and power must be set before OnActive, which builds its context from them. Both stay set
// afterwards, and they are replaced even if the skill turns out not to be ready.
void TeamStrategySkill::ActivateWith(MatchPlayer& finisher, SFix power)
{
    state.owner = finisher.GetPlayerIndex();
    state.routinePower = power;
    OnActive();
}

// A team without a current user player is represented by its ball chaser, so the result isn't
// null.
MatchPlayer* TeamStrategySkill::ConditionPlayer() const
{
    MatchPlayer* player = team.CurrentUserPlayer();
    return player ? player : &team.BallChaser();
}

} // namespace drevan
