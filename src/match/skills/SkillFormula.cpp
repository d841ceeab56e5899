// How much stamina abilities take or give. The order of the multiplications affects the results, so keep it.

#include "animation/EffectAttachPoint.h"
#include "data/ConfigMgr.h"
#include "match/Match.h"
#include "match/skills/SkillUtil.h"
#include "math/FixLiteral.h"
#include "math/GameLog.h"

namespace drevan::SkillUtil {

namespace {

SFix Green(const MatchPlayer& player, StatKind stat) { return player.GetPlayerData().GetGreenStat(stat, false); }

const SkillConstants& Constants(const MatchPlayer& player) { return player.GetMatch().skillConstants; }

/// A pair of attributes that determines a loss: one of the attacker, and one of the defender.
struct Duel {
    StatKind attack, defence;
};
// The result is negative if the target's attribute is higher, which makes a loss smaller once
// Factor is applied.
SFix Lead(const MatchPlayer& caster, const MatchPlayer& target, Duel duel)
{
    return Green(caster, duel.attack) - Green(target, duel.defence);
}
/// Turns the lead into a factor, which can't reduce a loss by more than the configuration allows.
SFix Factor(const MatchPlayer& caster, SFix lead)
{
    // There is a lower limit but no upper one. With a limit of -0.7, a lead of -0.9 gives 0.3,
    // while a lead of 0.5 gives 1.5.
    return 1 + SFix::Max(lead, Constants(caster).damagePercentLowerLimit);
}

/// Visits the value groups of an action. Each has three numbers: the formula, an attribute, and its weight in
/// hundredths.
template <class Visit>
void ForEachGroup(const SkillActionRecord& action, Visit&& visit)
{
    for (const std::vector<int32_t>& group : action.Values)
        if (group.size() == 3 && group[0] == 1) visit(group[1], group[2]);
}

SFix WeightedProperties(const SkillActionRecord& action, const MatchPlayer& caster, SFix factor)
{
    SFix sum;
    ForEachGroup(action, [&](int32_t property, int32_t weight) {
        // The sign of the weight decides between loss and gain: an attribute of 200 with weight
        // -150 and factor 1 gives -300.
        sum += caster.GetPropertyValue(property, false) * SFix::FromRatio(weight, 100) * factor;
    });
    return sum;
}

/// Returns the share of a loss that gets through the target's defence, measured against the average strength of the
/// caster's team.
SFix DefenceFactor(const MatchPlayer& caster, const MatchPlayer& target)
{
    SFix defence = Green(target, target.IsGoalkeeper() ? StatKind::Catch : StatKind::Body) * 100;
    // Penetration removes a share of the defence before it is compared: 0.2 leaves 80% of it.
    defence *= 1 - Green(caster, StatKind::DefPenetration);

    const PlayerList side = caster.GetTeam().CollectActivePlayers();
    int32_t power = caster.GetTeam().GetTeamData().TeamPower;
    for (const MatchPlayer* player : side)
        power -= player->GetPlayerData().BasicPower;
    const SFix standard = SFix(power) / Constants(caster).defenseFactor / static_cast<int32_t>(side.size());
    // The share falls as defence rises, but ever more slowly. With a standard of 700, a defence of
    // 300 lets 0.7 of the loss through, and a defence of 700 lets half through.
    return 1 - defence / (defence + standard);
}

/// Returns the factor for the players' leagues. Each player has attributes against the league of the other.
SFix CampFactor(const MatchPlayer& caster, const MatchPlayer& target)
{
    const auto kindsOf = [](const MatchPlayer& player) -> Duel {
        switch (player.GetPlayerData().GetLeagueID()) {
        case 1: return {StatKind::CampAtk_TOP, StatKind::CampDEF_TOP};
        case 11: return {StatKind::CampAtk_L11, StatKind::CampDEF_L11};
        case 12: return {StatKind::CampAtk_L12, StatKind::CampDEF_L12};
        case 13: return {StatKind::CampAtk_L13, StatKind::CampDEF_L13};
        default: return {StatKind::CampAtk_WLD, StatKind::CampDEF_WLD};
        }
    };
    // The leagues are crossed on purpose. If the caster is in league 1 and the target in league
    // 11, this takes CampAtk_L11 of the caster and CampDEF_TOP of the target.
    const Duel duel = {kindsOf(target).attack, kindsOf(caster).defence};
    return 1 + Constants(caster).campDamagePercentRegion.Limit(Lead(caster, target, duel));
}

SFix CriticalFactor(const MatchPlayer& caster, const MatchPlayer& target, bool& critical)
{
    const SFix chance = SFix::Clamp(Lead(caster, target, {StatKind::CriRate, StatKind::CriResRate}), 0, 1);
    const SFix luck = SFix::Random(0, 1);
    // `critical` isn't touched on this path, so the caller has to set it to false beforehand.
    if (luck > chance) return 1;
    critical = true;
    const SkillConstants& constants = Constants(caster);
    // The lead is added to the base effect before the limit applies. A base of 0.5 and a lead of
    // 0.2 give a factor of 1.7 if the region allows 0.7.
    const SFix effect = constants.critBaseEffect + Lead(caster, target, {StatKind::CriEffect, StatKind::CriResEffect});
    return 1 + constants.critDamagePercentRegion.Limit(effect);
}

SFix ActionFactor(int32_t skill, const MatchPlayer& caster, const MatchPlayer& target)
{
    static const Config::PlayerSkillListDefine kNoSkill;
    const auto* row = Constants(caster).table->GetPlayerSkillListByID(skill, &kNoSkill);
    // The address of `kNoSkill` marks an unknown ID. Such a skill has no kind of action to
    // compare, so the loss stays as it is.
    if (row == &kNoSkill) return 1;
    // The passing attributes also serve for types that the switch doesn't list.
    Duel duel = {StatKind::PassAtk, StatKind::PassDef};
    switch (Config::First(row->Type)) {
    case 2: duel = {StatKind::DribbleAtk, StatKind::DribbleDef}; break;
    case 3: duel = {StatKind::ShotAtk, StatKind::ShotDef}; break;
    case 4: duel = {StatKind::DefenceAtk, StatKind::DefenceDef}; break;
    default: break;
    }
    return Factor(caster, Lead(caster, target, duel));
}

SFix BuffFactor(const MatchPlayer& caster, const MatchPlayer& target)
{
    // This isn't a Lead, as each player contributes both a raising and a lowering attribute.
    // BUFFDefenderAtk of the target therefore increases the loss.
    return Factor(caster, Green(caster, StatKind::BUFFAttackerAtk) - Green(caster, StatKind::BUFFAttackerDef) +
                              Green(target, StatKind::BUFFDefenderAtk) - Green(target, StatKind::BUFFDefenderDef));
}

/// Returns damage that is added to the rest. It compares the players by the main attribute of their roles.
SFix FixedDamage(const MatchPlayer& caster, const MatchPlayer& target)
{
    const auto strength = [](const MatchPlayer& player, StatKind factor) {
        const Config::Table& table = *Constants(player).table;
        const auto* role = table.GetPlayerRoleByID(static_cast<int32_t>(player.GetFormationEntry().role));
        const auto* property = role ? table.GetPropertyListByID(role->Property_Atk) : nullptr;
        // Without a role or a main attribute the strength is 0, so the player simply counts as
        // weakest instead of stopping the calculation.
        if (!property) return SFix();
        return Green(player, static_cast<StatKind>(property->PropertyNum)) * Green(player, factor);
    };
    // Strengths of 500 * 0.2 and 400 * 0.1 give a lead of 60, hence 6000 after scaling. If the
    // target is stronger, the maximum below turns the result into 0, so no damage is added.
    const SFix lead = (strength(caster, StatKind::AtkEXMulti) - strength(target, StatKind::DefEXMulti)) * 100;
    return SFix::Max(lead, 0) *
           Factor(caster, Lead(caster, target, {StatKind::FinalDamageAtk, StatKind::FinalDamageDef}));
}

} // namespace

// Works out the stamina change in points, negative for a loss. The sign of the weighted attributes
// chooses the path: a gain skips the target's defence, leagues and critical hits, while a loss is
// multiplied by one factor after another. `critical` is only ever set to true here, never reset.
SFix GetValueByFunctype(int32_t skill, const SkillActionRecord& action, const MatchPlayer& caster, bool& critical,
                        const MatchPlayer& target)
{
    const SkillConstants& constants = Constants(caster);
    const SFix base = WeightedProperties(action, caster, 1 + constants.teamPowerFactor[caster.TeamIndex()]);
    if (base >= 0) return ApplyMatchModifier(base * (1 + Green(caster, StatKind::HealMulti)), caster, target);

    SFix value = base * DefenceFactor(caster, target);
    value *= CampFactor(caster, target);
    value *= CriticalFactor(caster, target, critical);
    value *=
        1 + constants.damagePercentRegion.Limit(Lead(caster, target, {StatKind::CapacityAtk, StatKind::CapacityDef}));
    value *= ActionFactor(skill, caster, target);
    value *= BuffFactor(caster, target);
    // Fixed damage is positive, so it is subtracted to enlarge the loss. Coming last, it isn't
    // scaled by the factors above: -300 with 60 fixed damage gives -360.
    return ApplyMatchModifier(value, caster, target) - FixedDamage(caster, target);
}

SFix ApplyMatchModifier(SFix value, const MatchPlayer& caster, const MatchPlayer& target)
{
    // A value of 0 isn't a gain here. It goes through the multiplications below and stays 0, so it
    // doesn't receive the flat HealEXValue.
    if (value > 0)
        return value * (1 + Green(caster, StatKind::HealMulti_combat)) + Green(caster, StatKind::HealEXValue) * 100;
    const auto power = [](const MatchPlayer& player) {
        return SFix::FromRatio(player.GetTeam().GetTeamData().TeamPower, 100);
    };
    constexpr SFix kMax = 0.05_fix * 3; // slightly less than 0.15_fix
    // A stronger team causes more loss, starting at a power ratio of 0.9. Equal teams give 1.05, a
    // ratio of 1.1 gives 1.1, and from about 1.2 on `kMax` holds it. A weaker team isn't punished
    // below 1.
    value *= 1 + SFix::Clamp((power(caster) / power(target) - 0.9_fix) * 0.5_fix, 0, kMax);
    value *= Factor(caster, Lead(caster, target, {StatKind::CapacityAtk_combat, StatKind::CapacityDef_combat}));
    return value * Factor(caster, Lead(caster, target, {StatKind::FinalDamageAtk, StatKind::FinalDamageDef}));
}

SFix RoutineValue(SFix power, const SkillActionRecord& action, const MatchPlayer& caster, const MatchPlayer& target)
{
    SFix sum;
    // The group's attribute is ignored, as `power` takes its place, and the weight is divided by
    // 10000 instead of 100: a power of 2000 with weight -5000 gives -1000.
    ForEachGroup(action, [&](int32_t, int32_t weight) { sum += power * weight / 10000; });
    return RoutineAdjust(sum, caster, target);
}

SFix RoutineAdjust(SFix value, const MatchPlayer& caster, const MatchPlayer& target)
{
    // A gain returns here and gets no match modifier, unlike a loss, which goes through both
    // steps.
    if (value > 0) return value * (1 + Green(caster, StatKind::TeamTacticHeal));
    value *= Factor(caster, Lead(caster, target, {StatKind::TeamTacticAtk, StatKind::TeamTacticDef}));
    return ApplyMatchModifier(value, caster, target);
}

SFix SpecialPropertyChange(const SkillActionRecord& action, const MatchPlayer& caster)
{
    // Team power and the opponent play no part in this. An attribute of 200 with weight 50 gives
    // 100, and so a change of 1.
    return WeightedProperties(action, caster, 1) / 100;
}

// Stamina

SFix ChangeStamina(MatchPlayer& player, SFix points, FloatingTextStyle style)
{
    const SFix bias = points < 0 ? GameDefines::FatigueSkillDamBias : GameDefines::FatigueSkillRecBias;
    // Goalkeepers are exempt from the bias. For the others, it is converted to a whole number
    // before it multiplies the points.
    const int32_t factor = player.IsGoalkeeper() ? 1 : SFix::ToInt(bias);
    const int32_t whole = SFix::ToInt(points * factor);
    // Points are hundredths of stamina: -350 asks for a change of -3.5. The player returns what
    // was applied, and that is what gets shown and returned, in points again.
    const SFix applied = player.ChangeStamina(SFix::FromRatio(whole, 100)) * 100;
    // Nothing is sent if the stamina didn't change, so no empty number appears.
    if (applied != 0) player.GetMatch().outbox.Send(StaminaChanged{player.GetPlayerIndex(), style, applied});
    return applied;
}

bool IsWeak(const MatchPlayer& player)
{
    return player.Stamina() <= player.MaxStamina() * GameDefines::FatigueWeakValue;
}

void ShowNumber(const MatchPlayer& player, SFix points, FloatingTextStyle style, const MatchPlayer& source,
                bool critical)
{
    // This only displays a number. The stamina itself has to be changed separately through
    // ChangeStamina.
    player.GetMatch().outbox.Send(FloatingText{.player = player.GetPlayerIndex(),
                                               .source = source.GetPlayerIndex(),
                                               .style = style,
                                               .amount = points,
                                               .critical = critical});
}

bool ApplyStunDamage(MatchPlayer& attacker, SFix power, MatchPlayer& victim)
{
    // `power` is given as a positive number and negated here, because the formulas treat negative
    // values as losses. The check below must follow, since it reads the stamina that is left.
    ChangeStamina(victim, RoutineAdjust(-power, attacker, victim), FloatingTextStyle::YellowStrong);
    // Only the state afterwards counts, so a victim who was already weak also gets the effects and
    // the slow motion.
    if (!IsWeak(victim)) return false;
    ShowPiercing(victim);
    Match& match = victim.GetMatch();
    match.StartSlowMotion(match.SimTime() + 150, 0.2_fix, true);
    return true;
}

void ShowPiercing(const MatchPlayer& victim)
{
    constexpr int32_t kMs = 2000;
    // The effects belong to the team opposing the victim, not to the victim's own.
    const int32_t owner = victim.GetTeam().Opponent().TeamIndex();
    const auto show = [&](std::string_view name, EffectAttachPoint place) {
        victim.GetMatch().outbox.Send(EffectShown{.name = name,
                                                  .player = victim.GetPlayerIndex(),
                                                  .attachPoint = static_cast<int32_t>(place),
                                                  .ms = kMs,
                                                  .owner = owner});
    };
    show("Fx_body_shield_through", EffectAttachPoint::root);
    show("Fx_body_skill21_2scr", EffectAttachPoint::screen);
}

} // namespace drevan::SkillUtil
