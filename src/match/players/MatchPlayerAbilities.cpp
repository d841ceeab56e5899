// A footballer's abilities, and what abilities do to him.

#include "match/Match.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

void MatchPlayer::BuildAbilities()
{
    // The player's own ability has to come first, because IsSkillAvailable() and
    // ActiveSkillButton() look only at the front of the list. If he has none, the first
    // sub-ability or a default one takes that place. The order of both lists also matters to
    // ForEachState(), which pairs the abilities of several players by index. Nothing is cleared
    // here, so a second call would add everything twice.
    if (data.SkillID != 0) skills.emplace_back(*this, data.SkillID);
    for (const int32_t id : data.SubSkillID)
        if (id != 0) skills.emplace_back(*this, id);
    // Players without an ability for a swipe on these two buttons get a default one.
    const auto hasSwipeOn = [this](ControlButton button) {
        return std::ranges::any_of(skills, [button](const PlayerSkill& skill) {
            return skill.Profile().triggerType == 2 && skill.GetControlButton() == button;
        });
    };
    // Both answers are taken before a default is added, so ability 995 can't influence whether 996
    // is needed.
    const bool hasSprint = hasSwipeOn(ControlButton::Sprint_Offense), hasShot = hasSwipeOn(ControlButton::Shot_Offense);
    if (!hasSprint) skills.emplace_back(*this, 995);
    if (!hasShot) skills.emplace_back(*this, 996);

    for (const int32_t id : {999, 998, 997}) // every player has these; PlayerTechList.csv names them
        techniques.emplace_back(*this, id);
    // Empty and locked slots give the player no technique.
    for (const auto& slot : data.TechSlotInfos)
        if (slot && slot->TechInfo && !slot->Lock) techniques.emplace_back(*this, slot->TechInfo->ID);
    for (const int32_t id : {data.InitTechID, data.RestrainTechID})
        if (id != 0) techniques.emplace_back(*this, id);
    // The list of the home slot's entry is optional; without one, the loop runs over an empty
    // vector.
    for (const int32_t id : GetFormationEntry().addTechIDs.value_or(std::vector<int32_t>()))
        techniques.emplace_back(*this, id);

    // The attributes from SpecialShotAngle (49) on
    for (int32_t slot = 1; slot < static_cast<int32_t>(state.specialKickStats.size()); ++slot)
        state.specialKickStats[slot] = data.GetStat(static_cast<PlayerStat>(48 + slot), false);
    const int32_t tactic = team.GetTeamData().TacticsType();
    // A tactic without a row in the table adds no buff.
    if (const auto* row = match.skillConstants.table->GetTeamTacticByID(tactic))
        effects.AddBuff(row->BuffID, *this, tactic, 0);
}

// Lists what the player's slots hold, locked ones included. That differs from Techniques(), for
// which BuildAbilities() skips locked slots but adds the techniques from other sources.
std::vector<int32_t> MatchPlayer::TechniqueIds() const
{
    std::vector<int32_t> ids;
    for (const auto& slot : data.TechSlotInfos)
        if (slot && slot->TechInfo) ids.push_back(slot->TechInfo->ID);
    return ids;
}

void MatchPlayer::TriggerTechnique(int32_t id)
{
    // The loop goes on after a match, since the same ID can come from a slot and from the
    // formation. BecomeReady() is only asked once the ID fits, so other techniques stay untouched.
    for (PlayerTechnique& technique : techniques)
        if (technique.Id() == id && technique.BecomeReady()) technique.Activate();
}

// Controls

bool MatchPlayer::IsSkillAvailable(SkillInputKind input) const
{
    // Of the abilities only the first can lock an input, but a single technique is enough to lock
    // it. Without abilities, the techniques alone decide.
    if (!skills.empty() && skills.front().IsInputLocked(input)) return false;
    return std::ranges::none_of(techniques, [input](const auto& technique) { return technique.IsInputLocked(input); });
}

ButtonFunction MatchPlayer::ActiveSkillButton() const
{
    const bool isActive = !skills.empty() && skills.front().IsActiveTimeRunning();
    // The enum's size stands for "no button".
    return isActive ? skills.front().GetButtonFunction() : e_ButtonFunction_Size;
}

void MatchPlayer::ExtendSkillCooldown(uint64_t ms)
{
    // With 3000 ms at playing time 10000, the cooldown ends at 13000. A call at 12000 changes
    // nothing, while one at 13000 starts a new cooldown.
    if (match.PlayingTime() >= state.skillCooldownUntil) state.skillCooldownUntil = match.PlayingTime() + ms;
}

// Moves

void MatchPlayer::SetSpecialMove(const SkillActionRecord* action, uint64_t ms)
{
    // Everything is reset before the action is read. So null leaves no move behind, and an action
    // without a row for the charge or the aim doesn't inherit those of the move before.
    state.specialMove = SpecialMove::None;
    state.specialMoveUntil = match.PlayingTime() + ms;
    state.specialMoveAim = SpecialMoveAim::None;
    state.specialMoveAimParam = 0;
    SetSpecialMoveValue(0, 0);
    if (!action) return;
    // The action must have at least one value here, as the index isn't checked.
    state.specialMove = SkillUtil::AnimationCommandBit(action->ActionValues[0]);
    // A row holds either 1 and the charge, or any other number, the aim and the aim's parameter.
    for (const std::vector<int32_t>& row : action->Values) {
        if (row.empty()) continue;
        // For example, {1, 600} sets a charge of 600 ms that lasts as long as the move, and {2, 3,
        // 40} sets aim 3 with parameter 40. So a row needs two numbers after a leading 1 and three
        // otherwise. If several rows set the same thing, the last one counts.
        if (row[0] == 1) {
            SetSpecialMoveValue(row[1], ms);
        } else {
            state.specialMoveAim = static_cast<SpecialMoveAim>(row[1]);
            state.specialMoveAimParam = row[2];
        }
    }
}

SpecialMove MatchPlayer::ActiveSpecialMove() const
{
    return match.PlayingTime() < state.specialMoveUntil ? state.specialMove : SpecialMove::None;
}

void MatchPlayer::SetSpecialMoveValue(int32_t value, uint64_t ms)
{
    state.specialMoveValue = value;
    // A duration of 0 ends the charge at once, because SpecialMoveValue() requires the time to be
    // before this end. SetSpecialMove() relies on that to remove an old charge.
    state.specialMoveValueUntil = match.PlayingTime() + ms;
}

int32_t MatchPlayer::SpecialMoveValue() const
{
    return match.PlayingTime() < state.specialMoveValueUntil ? state.specialMoveValue : 0;
}

void MatchPlayer::OnAnimStart(SpecialMove move)
{
    match.events.Dispatch({.trigger = SkillTrigger::AnimationBegin, .player = index, .move = move});
}

void MatchPlayer::OnAnimEnd(SpecialMove move)
{
    match.events.Dispatch({.trigger = SkillTrigger::AnimationEnd, .player = index, .move = move});
}

void MatchPlayer::OnAnimTouch(SpecialMove move)
{
    match.events.Dispatch({.trigger = SkillTrigger::TouchBall, .player = index, .move = move});
}

void MatchPlayer::OnLineCollision(MatchPlayer& other)
{
    match.events.Dispatch({.trigger = SkillTrigger::LineCollision, .player = index, .other = other.index});
}

const SkillEventRecord* MatchPlayer::ActiveSkillEventRecord(PlayerAction action) const
{
    static constexpr std::pair<PlayerAction, SkillRecordKind> kKinds[] = {
        {PlayerAction::Movement, SkillRecordKind::Move},     {PlayerAction::BallControl, SkillRecordKind::Dribble},
        {PlayerAction::ShortPass, SkillRecordKind::Pass},    {PlayerAction::ThroughPass, SkillRecordKind::Through},
        {PlayerAction::HighPass, SkillRecordKind::HighPass}, {PlayerAction::CrossPass, SkillRecordKind::CrossPass},
        {PlayerAction::Header, SkillRecordKind::Header},     {PlayerAction::Shot, SkillRecordKind::Shot},
        {PlayerAction::Deflect, SkillRecordKind::Deflect},   {PlayerAction::Interfere, SkillRecordKind::Steal},
        {PlayerAction::Sliding, SkillRecordKind::Sliding},
    };
    const SkillEventRecord* best = nullptr;
    // Only records with a priority number below 100 can be returned.
    int32_t priority = 100;
    for (const SkillEventRecord& record : state.skillEventRecords) {
        // Both ends count, so a record still runs at its end time, unlike a special move.
        const bool isRunning = record.startTime <= match.PlayingTime() && match.PlayingTime() <= record.endTime;
        // An action that isn't in the table fits no record, whereas None fits them all.
        const bool fits = action == PlayerAction::None ||
                          std::ranges::find(kKinds, std::pair(action, record.kind)) != std::end(kKinds);
        // Equal priorities are skipped, so the earlier record wins: of the priorities 5, 3 and 3,
        // the second record is returned.
        if (!isRunning || !record.enabled || !fits || record.priority >= priority) continue;
        best = &record;
        priority = record.priority;
    }
    // This points into the player's state, so it must not be kept once the list changes.
    return best;
}

// Touch rights

void MatchPlayer::SetTouchLevel(int16_t level, int32_t ms)
{
    state.touchLevel = level;
    // TouchLevel() and ResolveTouchLevel() don't compare this time with the clock; they go by the
    // level alone.
    state.touchLevelUntil = match.SimTime() + ms;
}

void MatchPlayer::SetPierceUntil(int32_t ms) { state.pierceUntil = match.SimTime() + ms; }

void MatchPlayer::SetModelPower(SFix power, uint64_t ms)
{
    state.modelPower = power;
    state.modelPowerUntil = match.SimTime() + ms;
}

void MatchPlayer::ClearModelPower()
{
    // A power of 0 is what ResolveTouchLevel() takes as "none"; it doesn't look at the end time.
    state.modelPower = 0;
    state.modelPowerUntil = 0;
}

int16_t MatchPlayer::ResolveTouchLevel(int16_t incoming, MatchPlayer* giver)
{
    constexpr int16_t kPierced = -1;
    constexpr int32_t kPierceMs = 500;
    // Without a giver, or with a teammate as the giver, the player's own level is returned and no
    // event is raised.
    const bool isOpponents = giver && &giver->team != &team;
    if (isOpponents && !IsGoalkeeper()) {
        // While the giver's right to pierce lasts, this comes before the levels and raises no
        // further event.
        if (giver->state.pierceUntil > match.SimTime()) return kPierced;
        if (giver->state.modelPower > 0) {
            // The power is used up by the first outfield opponent, whether or not it weakens him.
            // It has to be applied before it is cleared from the ball and the giver.
            const bool isWeakened = SkillUtil::ApplyStunDamage(*giver, giver->state.modelPower, *this);
            match.ball.TryResetModelPower(*giver);
            giver->ClearModelPower();
            if (isWeakened) {
                // A weakened opponent opens the way for 500 ms: at SimTime 20000, the ball and the
                // giver get their rights until 20500, and the check above then lets the giver past
                // other outfield opponents too. If he isn't weakened, the ordinary levels below
                // decide.
                match.ball.SetSpecialTouchLevel(*giver, kPierceMs);
                giver->SetPierceUntil(kPierceMs);
                Raise(SkillTrigger::PiercedEvent);
                return kPierced;
            }
        }
    }
    // A level of 0 against an incoming 2 raises the event and returns 0; the caller has to compare
    // the two. Goalkeepers get here as well, since only piercing and the power spare them.
    if (state.touchLevel < incoming && isOpponents) Raise(SkillTrigger::PiercedEvent);
    return state.touchLevel;
}

} // namespace drevan
