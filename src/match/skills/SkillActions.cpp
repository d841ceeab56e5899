// The actions that events of abilities can have, one row for each.

#include "animation/EffectAttachPoint.h"
#include "data/ConfigMgr.h"
#include "engine/Text.h"
#include "match/skills/StaminaActions.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

using enum SkillAction;
using Context = ActionContext;
using SkillUtil::AreIds, SkillUtil::At;

/// Runs an action of the ability's player. Does nothing if there is none.
template <void (*act)(const Context&, MatchPlayer& owner)>
void Owned(const Context& c)
{
    if (c.owner) act(c, *c.owner);
}

void Nothing(const Context&) {}

constexpr uint64_t kWindowMs = 70; // how long a button or a tip is offered

// Texts and effects

void ShowText(const Context& c, FloatingTextStyle style, std::string_view text)
{
    if (!c.owner) return;
    c.match.outbox.Send(FloatingText{.player = c.owner->GetPlayerIndex(),
                                     .style = style,
                                     .text = text,
                                     .ability = c.Profile().kind,
                                     .icon = c.Profile().icon});
}

void ShowName(const Context& c)
{
    const std::string_view name = c.ability.DisplayName();
    switch (c.Value(0)) {
    case 1: ShowText(c, FloatingTextStyle::SkillText, name); return c.match.outbox.Send(CameraZoom{.ms = 500});
    case 2: return ShowText(c, FloatingTextStyle::TechText, name);
    case 3: return ShowText(c, FloatingTextStyle::MiniText, name);
    default: return;
    }
}

/// Shows or hides a tip. The action's text is a name, which may be followed by a time in ms and a size in tenths.
void ShowTip(const Context& c, bool on)
{
    constexpr int32_t kOriginalSize = 10;
    SkillTip tip = {.player = c.state.owner, .ms = c.Profile().activeTime, .scale = kOriginalSize, .on = on};
    engine::TextFields pieces(c.action.ActionValueText, '|');
    pieces.Next(tip.name);
    std::string_view piece;
    if (pieces.Next(piece)) engine::ParseNumber(piece, tip.ms);
    if (pieces.Next(piece)) engine::ParseNumber(piece, tip.scale);
    if (!tip.name.empty()) c.match.outbox.Send(tip);
}

void ShowStrategy(const Context& c)
{
    c.match.outbox.Send(StrategyEvent{.kind = StrategyEventKind::StrategyActive,
                                      .after = c.state.routinePower,
                                      .side = c.team.TeamIndex(),
                                      .ability = c.Profile().kind,
                                      .name = c.ability.DisplayName(),
                                      .icon = c.Profile().icon});
}

EffectShown EffectOf(const Context& c, std::string_view name, int32_t ms, EffectAttachPoint place)
{
    return {.name = name,
            .player = c.state.owner,
            .attachPoint = static_cast<int32_t>(place),
            .ms = ms,
            .owner = c.team.TeamIndex(),
            .isReplayed = place != EffectAttachPoint::wings_root,
            .turns = name != "CrossHair_skill"};
}

void ShowPlayerEffect(const Context& c)
{
    const auto& [shape, rule, unrecorded, unused] = c.action.Values;
    EffectShown effect = EffectOf(c, c.action.ActionValueText, shape[0], EffectAttachPoint::root);
    if (c.action.Kind == DeletePlayerEffect) effect.op = EffectRecordOp::Delete;
    effect.scaleMode = shape[1];
    effect.scale = shape[2];
    effect.isReplayed = At(unrecorded, 0) != 1;
    PlayerList targets;
    if (c.target)
        targets.push_back(c.target);
    else
        targets = RuleTargets(c, rule, 0);
    for (const MatchPlayer* target : targets) {
        effect.player = target->GetPlayerIndex();
        c.match.outbox.Send(effect);
    }
}

void ShowBallEffect(const Context& c)
{
    EffectShown effect = EffectOf(c, c.action.ActionValueText, c.Profile().activeTime, EffectAttachPoint::root);
    effect.linked = std::exchange(effect.player, kNobody);
    effect.fades = false;
    c.match.outbox.Send(effect);
}

void ShowScreenEffect(const Context& c)
{
    c.match.outbox.Send(EffectOf(c, c.action.ActionValueText, c.First(0), EffectAttachPoint::screen));
}

void ShowWings(const Context& c, MatchPlayer&)
{
    const std::string& wings = c.team.GetTeamData().Wings;
    if (!wings.empty()) c.match.outbox.Send(EffectOf(c, wings, c.Value(0), EffectAttachPoint::wings_root));
}

// Skills, input and moves

void ChangeCooldown(const Context& c)
{
    c.state.cooldownEnd = SkillUtil::ChangeCooldown(c.state.cooldownEnd, c.Profile().cooldown, c.Value(0), c.Value(1));
}

void GrantMove(const Context& c, MatchPlayer& owner)
{
    if (c.action.DoCount == 0 || c.action.DoCount == c.run.FireCount)
        owner.SetSpecialMove(&c.action, c.Profile().activeTime);
}

void GiveCharge(const Context& c, MatchPlayer& owner) { owner.SetSpecialMoveValue(c.Value(0), c.Profile().activeTime); }

void DelaySkills(const Context& c)
{
    for (MatchPlayer* target : RuleTargets(c, c.Values(), 0))
        target->ExtendSkillCooldown(std::max(c.First(0), 0));
}

void LockInputs(const Context& c)
{
    const uint64_t until = c.action.Kind == LockInput ? c.Now() + c.Profile().activeTime : 0;
    for (const int32_t input : c.Values())
        c.state.inputLocks[input] = until;
}

// Contests and roles

void ChangeTouchLevels(const Context& c)
{
    PlayerList targets = RuleTargets(c, c.action.Values[1], 0);
    if (c.target && !targets.IsFull()) targets.push_back(c.target);
    for (MatchPlayer* target : targets)
        target->SetTouchLevel(static_cast<int16_t>(c.Value(0)), c.Value(1));
}

void TripOpponent(const Context& c)
{
    if (MatchPlayer* opponent = c.Other()) opponent->SetContestBonus(c.Value(0) * 0.3_fix);
}

void FindMate(const Context& c, MatchPlayer& owner)
{
    c.state.foundTeammate = IndexOf(SkillUtil::FindTeammateByRule(owner, c.Value(0)));
}

void Link(const Context& c, MatchPlayer& owner)
{
    const std::string& name = c.action.ActionValueText;
    const std::string_view effect = name.empty() ? std::string_view("Fx_chain3") : name;
    if (c.state.foundTeammate != kNobody)
        owner.Effects().AddTeammateLinkEffect(effect, c.Profile().activeTime,
                                              c.team.PlayerByIndex(c.state.foundTeammate));
    else
        owner.Effects().AddOpponentLinkEffect(effect, c.Profile().activeTime, &c.team.Opponent().BallChaser());
}

void GiveRole(const Context& c)
{
    constexpr int32_t kForwardRunner = 1, kMarker = 2, kBallWinner = 3;
    for (MatchPlayer* target : RuleTargets(c, c.Values(), 1)) {
        const int32_t role = c.Value(0);
        if (role == kForwardRunner) c.team.GetTeamAi().StartForwardRun(target);
        if (role == kMarker) target->SetMarkTargetIndex(c.team.Opponent().BallChaser().GetPlayerIndex());
        if (role == kBallWinner) target->SetTargetRoleUntil(c.match.SimTime() + 2000);
    }
}

// Attributes and buffs

/// Returns the attribute that the action names by its number, which is 1 for SpecialShotAngle.
PlayerStat SpecialStatOf(const Context& c)
{
    return static_cast<PlayerStat>(c.Value(0) + static_cast<int32_t>(PlayerStat::SpecialShotAngle) - 1);
}

/// Changes the player's own attribute, without what buffs and the formation add to it.
void ChangeSpecialProperty(const Context& c, MatchPlayer& owner)
{
    PlayerData& data = owner.GetPlayerData();
    const PlayerStat stat = SpecialStatOf(c);
    const SFix own = data.GetStat(stat, true) - data.GetFormationAddWhiteStat(stat);
    data.SetSpecialStat(stat, own + SkillUtil::SpecialPropertyChange(c.action, owner));
}

void ChangeKickStat(const Context& c, MatchPlayer& owner)
{
    const SFix now = owner.GetPlayerData().GetStat(SpecialStatOf(c), false);
    owner.SetSpecialKickStat(c.Value(0), now + SkillUtil::SpecialPropertyChange(c.action, owner));
}

void Immunize(const Context& c)
{
    for (MatchPlayer* target : RuleTargets(c, c.Values(), 1))
        target->Effects().CleanseAndImmunize(c.Value(0));
}

void GiveBuffs(const Context& c, MatchPlayer& owner)
{
    const SFix value = c.action.Kind == RoutineBuff ? c.state.routinePower : SFix();
    for (const int32_t buff : c.Values()) {
        PlayerList targets;
        if (c.target)
            targets.push_back(c.target);
        else
            SkillUtil::GetEffectedPlayers(owner, targets, buff);
        for (MatchPlayer* target : targets)
            target->Effects().AddBuff(buff, owner, c.Profile().id, value);
    }
}

void RemoveBuffs(const Context& c, MatchPlayer& owner)
{
    for (const int32_t buff : c.Values()) {
        PlayerList targets;
        SkillUtil::GetEffectedPlayers(owner, targets, buff);
        for (MatchPlayer* target : targets)
            target->Effects().RemoveBuff(buff);
    }
}

// The ball and tactic routines

void PutOnBall(const Context& c, MatchPlayer& owner)
{
    const auto index = static_cast<int32_t>(&c.action - c.event.Actions.data());
    c.match.ball.AddSkill({owner.GetPlayerIndex(), c.ability.Number(), c.event.OrderIndex, index});
}

void PutPowerOnBall(const Context& c, MatchPlayer& owner)
{
    constexpr int32_t kAlsoForPlayer = 2;
    SFix power = c.state.routinePower;
    if (!c.action.Values[0].empty()) power *= SFix::FromRatio(c.First(0), 10000);
    c.match.ball.AddModelPower(owner, power, static_cast<int16_t>(c.Value(0)), c.Profile().activeTime);
    if (c.Value(0) == kAlsoForPlayer) owner.SetModelPower(power, c.Profile().activeTime);
}

void ChangeRoutinePower(const Context& c)
{
    RoutineActivation* routine = c.cause.routine;
    if (!routine) return;
    const SFix bonus = SFix::FromRatio(c.First(0), 100);
    const bool isOwn = routine->team == c.team.TeamIndex();
    const int32_t mode = c.Value(0);
    if ((mode == 0 && isOwn) || (mode == 1 && !isOwn)) {
        for (SFix& each : routine->bonuses)
            each += bonus;
    }
    if (mode != 2 || !isOwn || !c.owner) return;
    const auto& players = routine->participants;
    const auto index = std::find(players.begin(), players.end(), c.owner->GetPlayerIndex()) - players.begin();
    if (index < static_cast<ptrdiff_t>(players.size())) routine->bonuses[index] = bonus;
}

void GiveRoutineBuffs(const Context& c)
{
    constexpr int32_t kLastOwn = 3; // higher numbers are for the opponents
    for (size_t i = 0; i < c.Values().size(); ++i) {
        const int32_t buff = c.Value(i);
        MatchTeam& side = buff > kLastOwn ? c.team.Opponent() : c.team;
        side.Routines().ApplyRoutineBuff(buff, c.action.Values[0][i]);
    }
}

// Checks of an action's values

using Record = SkillActionRecord;

/// For actions that mustn't have more values than they need.
template <size_t count>
bool HasOnly(const Record& action)
{
    return action.ActionValues.size() == count;
}
/// Value1 has to hold 1, an attribute and its weight. Value2 to Value4 may hold the same; anything else there is
/// ignored.
bool HasWeight(const Record& action) { return action.Values[0].size() == 3 && action.Values[0][0] == 1; }
bool HasFormula(const Record& action)
{
    const auto isValid = [](const std::vector<int32_t>& group) {
        return group.size() != 3 || group[0] != 1 || AreIds({group[1]}, &Config::Table::PropertyList);
    };
    return HasWeight(action) && std::ranges::all_of(action.Values, isValid);
}
bool HasSpecialProperty(const Record& action)
{
    return action.ActionValues[0] >= 1 && action.ActionValues[0] <= 6 && HasFormula(action);
}
bool HasOneValue(const Record& action) { return action.Values[0].size() == 1; }
bool HasValue(const Record& action) { return !action.Values[0].empty(); }
bool HasText(const Record& action) { return !action.ActionValueText.empty(); }
bool HasTimedEffect(const Record& action) { return HasText(action) && HasValue(action); }
bool HasEffect(const Record& action)
{
    return HasText(action) && action.Values[0].size() == 3 && action.Values[1].size() > 1;
}
bool HasMove(const Record& action)
{
    return std::ranges::all_of(action.Values, [](const std::vector<int32_t>& row) {
        return row.empty() || row.size() >= (row[0] == 1 ? 2u : 3u);
    });
}
bool HasInputs(const Record& action)
{
    return std::ranges::all_of(action.ActionValues, [](int32_t n) { return n >= 0 && n < kSkillInputKinds; });
}
bool HasBuffs(const Record& action) { return AreIds(action.ActionValues, &Config::Table::PlayerBuff); }
bool HasRoutineBuffs(const Record& action)
{
    return action.ActionValues.size() == action.Values[0].size() &&
           AreIds(action.ActionValues, &Config::Table::TeamTacticRoutineBuff);
}

/// The place of the rule that chooses an action's targets. `list` is 0 for ActionValue, 1 to 4 for Value1 to Value4,
/// and -1 if there is no rule. `first` is the number of values before the rule's own numbers.
struct Rule {
    int8_t list = -1;
    uint8_t first = 0;
};

struct Row {
    SkillAction kind;
    size_t least; ///< how many values ActionValue needs
    void (*act)(const Context&);
    bool (*isValid)(const Record&) = nullptr;
    Rule rule = {};
};

// The comment of each row says what the numbers of ActionValue mean, in order, or what its text is.
constexpr Row kRows[] = {
    {SkillAction::None, 0, Nothing},
    {EnableSkillButton, 0, [](const Context& c) { c.state.buttonWindowEnd = c.Now() + kWindowMs; }}, // not read yet
    {ShowTechName, 1, ShowName, HasOnly<1>}, // 1 as a skill, 2 as a technique, 3 in small text
    {ShowSkillName, 0, [](const Context& c) { ShowText(c, FloatingTextStyle::SkillText, c.ability.DisplayName()); }},
    {ShowSpecialUI, 0, [](const Context& c) { ShowTip(c, true); }}, // text: name|ms|size in tenths
    {ShowUseTips, 0, [](const Context& c) { c.state.useTipsWindowEnd = c.Now() + kWindowMs; }}, // not read yet
    {ShowPerfectUI, 0, [](const Context& c) { ShowText(c, FloatingTextStyle::Perfect, c.action.ActionValueText); }},
    {ChangeColddown, 2, ChangeCooldown, HasOnly<2>}, // 1 for ms, otherwise percent; change, negative to shorten
    // style; side, rule and its numbers (FindTargets). Value1 to 4: 1, attribute, weight
    {ChanegeRage, 1, StaminaActions::Change, HasFormula, {0, 3}},
    // special move; Value1 to 4: 1 and a charge, or another number, an aim and its parameter
    {ChoosedAnimation, 1, Owned<GrantMove>, HasMove},
    {CancelChoosedAnimation, 0, Owned<[](const Context&, MatchPlayer& owner) { owner.SetSpecialMove(nullptr, 0); }>},
    // the count that the condition EventFrameCount checks
    {EventFrameCount, 1, [](const Context& c) { c.state.eventFrameCount = c.Value(0); }, HasOnly<1>},
    {ChangeBodyCollider, 2, Owned<[](const Context& c, MatchPlayer& owner) {
         owner.SetTouchLevel(static_cast<int16_t>(c.Value(0)), c.Value(1));
     }>}, // touch level, ms
    // touch level, ms
    {ChangeBallCollider, 2,
     [](const Context& c) { c.match.ball.SetBallTouchState(static_cast<int16_t>(c.Value(0)), c.owner, c.Value(1)); }},
    // attribute from 1 for SpecialShotAngle; Value1 to 4: 1, attribute, weight
    {SpecialProperty, 1, Owned<ChangeSpecialProperty>, HasSpecialProperty},
    {ImmuneDebuff, 3, Immunize, nullptr, {0, 3}}, // ms; side, rule and its numbers
    {TriggerProbabilityChange, 0, Nothing},
    {BallEffect, 0, ShowBallEffect, HasText}, // text: prefab
    {CancelChangeBodyCollider, 0, Nothing},
    {CancelChangeBallCollider, 0, Nothing},
    {SpecialPropertyFake, 1, Owned<ChangeKickStat>, HasSpecialProperty}, // as SpecialProperty, for kicks; not read yet
    {CancelShowSpecialUI, 0, [](const Context& c) { ShowTip(c, false); }},
    {LockSkill, 2, DelaySkills, HasOneValue, {0, 2}}, // side, rule and its numbers; Value1: ms
    {UnlockSkill, 0, Nothing},
    {DispelBuff, 1, Owned<RemoveBuffs>, HasBuffs}, // buffs
    // as ChanegeRage, by the power of the routine instead of attributes
    {TacticChangeRage, 3, StaminaActions::ChangeByRoutine, HasWeight, {0, 3}},
    {FindTeammate, 1, Owned<FindMate>}, // rule (FindTeammateByRule)
    // 1 runs forward, 2 marks, 3 wins the ball; side, rule and its numbers
    {GiveTargetRole, 3, GiveRole, nullptr, {0, 3}},
    {LinkTarget, 0, Owned<Link>}, // text: prefab of the line
    {ForcePressBtn, 2, Nothing},
    {PressureTime, 1, Owned<GiveCharge>, HasOnly<1>}, // charge of the player's kicks, in ms of a held button
    {CancelForcePressBtn, 2, Nothing},
    {Buff, 1, Owned<GiveBuffs>, HasBuffs}, // buffs
    // text: prefab; Value1: ms, scale mode, scale; Value2: side, rule; Value3: 1 not in replays
    {PlayerEffect, 0, ShowPlayerEffect, HasEffect, {2, 2}},
    {DeletePlayerEffect, 0, ShowPlayerEffect, HasEffect, {2, 2}}, // the same
    {LockInput, 1, LockInputs, HasInputs},                        // SkillInputKind
    {UnlockInput, 1, LockInputs, HasInputs},                      // SkillInputKind
    // as ChanegeRage, but as if the player who is hit had caused it
    {ChanegeRageAtk, 3, StaminaActions::ChangeByTarget, HasFormula, {0, 3}},
    {ChanegeRageDef, 3, StaminaActions::Change, HasFormula, {0, 3}}, // as ChanegeRage
    {EndStrategy, 0, Nothing},
    {UseStrategyLevel, 0, Nothing},
    {ShowStrategyUI, 0, Nothing},
    {CalculateRage, 3, StaminaActions::Calculate, HasFormula, {0, 3}}, // as ChanegeRage, but only counted
    {ShowStrategyName, 0, ShowStrategy},
    // style, percent of stamina needed to stop the ball; Value1 to 4: 1, attribute, weight
    {AddRageParamByBall, 1, Owned<PutOnBall>, HasFormula},
    {VoluationRoutine, 1, Owned<PutPowerOnBall>}, // 2 also powers the player's body; Value1: share in 1/10000
    {RoutineBuff, 1, Owned<GiveBuffs>, HasBuffs}, // buffs
    // touch level, ms; Value2: side, rule and its numbers
    {PlayerChangeBodyCollider, 2, ChangeTouchLevels, nullptr, {2, 2}},
    // 0 adds to the team's routines, 1 to the opponents', 2 sets the player's own part; Value1: percent
    {ModifyRoutinePower, 1, ChangeRoutinePower, HasValue},
    {TripOpp, 1, TripOpponent}, // how much more easily the opponent falls
    // how much less easily the player falls
    {SuperArmor, 1, Owned<[](const Context& c, MatchPlayer& owner) { owner.SetContestBonus(-c.Value(0) * 0.3_fix); }>},
    {WingEffect, 1, Owned<ShowWings>}, // ms
    // routine buffs, those above 3 for the opponents; Value1: ms for each
    {TacticBuff, 1, GiveRoutineBuffs, HasRoutineBuffs},
    {ScreenEffect, 0, ShowScreenEffect, HasTimedEffect}, // text: prefab; Value1: ms
    // technique
    {ActiveTechnich, 1, Owned<[](const Context& c, MatchPlayer& owner) { owner.TriggerTechnique(c.Value(0)); }>,
     HasOnly<1>},
    // as TacticChangeRage, but only counted
    {CalculateTacticRage, 3, StaminaActions::CalculateByRoutine, HasWeight, {0, 3}},
};

std::string LimitRuleParameters(Record& action, Rule rule)
{
    constexpr size_t kMax = 7;
    std::vector<int32_t>& list = rule.list == 0 ? action.ActionValues : action.Values[rule.list - 1];
    if (list.size() <= rule.first + kMax) return "";
    list.resize(rule.first + kMax);
    return "has more than " + std::to_string(kMax) + " rule parameters; the rest is left out";
}

} // namespace

std::string SkillActions::Prepare(SkillActionRecord& action)
{
    const auto row = std::ranges::find(kRows, action.Kind, &Row::kind);
    if (row == std::end(kRows)) return "has an unknown ID";
    if (action.ActionValues.size() < row->least) return "has too few values in ActionValue";
    if (row->isValid && !row->isValid(action)) return "has invalid values for its ID";
    action.Do = row->act;
    return row->rule.list >= 0 ? LimitRuleParameters(action, row->rule) : "";
}

void SkillActions::Run(const SkillContext& context, MatchPlayer* target)
{
    for (const SkillActionRecord& action : context.event.Actions)
        if (action.Do) action.Do({context, action, target});
}

} // namespace drevan
