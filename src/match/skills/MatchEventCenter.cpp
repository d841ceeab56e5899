#include "match/skills/MatchEventCenter.h"

#include "match/skills/EventSkill.h"
#include "math/GameLog.h"

#include <algorithm>

namespace drevan {

namespace {

using enum SkillTrigger;

/// Whose events an ability reacts to, as seen from its owner.
enum class By { Anybody, Owner, Others };
/// Who then counts as the player of the event.
enum class About { Nobody, Player, Owner, Other, PlayerAsOther };

struct TriggerRow {
    SkillTrigger trigger;
    By by = By::Anybody;
    About about = About::Nobody;
};

/// The triggers that a match raises. Abilities raise some more by themselves.
constexpr TriggerRow kTriggers[] = {
    {BallOwnerInDistance, By::Anybody, About::Player},
    {ClickButton, By::Anybody, About::Owner},
    {TouchBall, By::Anybody, About::Player},
    {BallOwnerSwitch},
    {BallOwnerTeamSwitch},
    {GoalEvent, By::Anybody, About::Player},
    {BodyCollision, By::Owner, About::Owner},
    {OwnBehavior, By::Owner, About::Owner},
    {OtherBehavior, By::Others, About::Player},
    {AtkDefState, By::Anybody, About::Owner},
    {ShotSccess, By::Owner, About::Owner},
    {RageInspect},
    {PasssSccess, By::Owner, About::Owner},
    {DefenseSccess, By::Owner, About::Owner},
    {SaveSccess, By::Owner, About::Owner},
    {AnimationBegin, By::Owner, About::Owner},
    {AnimationEnd, By::Owner, About::Owner},
    {LineCollision, By::Owner, About::Other},
    {PiercedEvent, By::Anybody, About::Player},
    {CenterKickOff},
    {BodyCollisionSP, By::Owner, About::Owner},
    {RoutineActivated},
    {RageChange, By::Anybody, About::PlayerAsOther},
    {OwnSkill, By::Owner},
    {OtherSkill, By::Others},
    {SkillEnd, By::Anybody, About::PlayerAsOther},
};
constexpr size_t kTriggerCount = 52;

/// Returns null if no ability can react to the trigger.
const TriggerRow* RowOf(SkillTrigger trigger)
{
    static constexpr auto kRows = [] {
        std::array<const TriggerRow*, kTriggerCount> rows = {};
        for (const TriggerRow& row : kTriggers)
            rows[static_cast<size_t>(row.trigger)] = &row;
        return rows;
    }();
    const auto place = static_cast<size_t>(trigger);
    return place < kRows.size() ? kRows[place] : nullptr;
}

bool Concerns(const TriggerRow& row, const MatchEvent& event, const EventSkill& ability)
{
    switch (row.by) {
    case By::Anybody: return true;
    case By::Owner: return event.player == ability.State().owner;
    case By::Others: return event.player != ability.State().owner;
    }
    return false;
}

MatchEvent AsHeard(const TriggerRow& row, MatchEvent event, const EventSkill& ability)
{
    switch (row.about) {
    case About::Nobody: event.player = kNobody; break;
    case About::Player: break;
    case About::Owner: event.player = ability.State().owner; break;
    case About::Other: event.player = event.other; break;
    case About::PlayerAsOther: event.other = std::exchange(event.player, kNobody); break;
    }
    return event;
}

} // namespace

MatchEventCenter::MatchEventCenter() : hearers(kTriggerCount) { called.reserve(256); }

bool MatchEventCenter::CanHappen(SkillTrigger trigger)
{
    static constexpr SkillTrigger kOwn[] = {PreActive,     Active,         EventEnd,      PerfectPreActive,
                                            PerfectActive, DoActiveAction, ActiveTimeEnd, ConstantBuff};
    return RowOf(trigger) || std::ranges::find(kOwn, trigger) != std::end(kOwn);
}

bool MatchEventCenter::IsAlwaysHeard(SkillTrigger trigger)
{
    return trigger == ClickButton || trigger == AtkDefState || trigger == RageInspect;
}

int32_t MatchEventCenter::Add(EventSkill& ability)
{
    for (const SkillEvent& event : ability.Events()) {
        if (event.PreEvent == None || !RowOf(event.Trigger)) continue;
        std::vector<Hearer>& list = hearers[static_cast<size_t>(event.Trigger)];
        if (list.empty() || list.back().ability != &ability) list.push_back({&ability, false});
        if (!event.IsTemporary() || IsAlwaysHeard(event.Trigger)) list.back().isAlways = true;
    }
    abilities.push_back(&ability);
    return static_cast<int32_t>(abilities.size()) - 1;
}

void MatchEventCenter::Tick()
{
    RaiseClickButton();
    if (--state.periodicCountdown > 0) return;
    state.periodicCountdown = 3;
    Dispatch({.trigger = RageInspect});
    Dispatch({.trigger = AtkDefState});
}

void MatchEventCenter::Dispatch(const MatchEvent& event)
{
    const TriggerRow* row = RowOf(event.trigger);
    if (!row) return;
    // All receivers are chosen before the first of them reacts.
    const size_t first = called.size();
    for (const Hearer& hearer : hearers[static_cast<size_t>(event.trigger)]) {
        const EventSkill& ability = *hearer.ability;
        if (Concerns(*row, event, ability) && (hearer.isAlways || ability.HearsTemporary(event.trigger)))
            called.push_back(hearer.ability);
    }
    const size_t end = called.size();
    for (size_t i = first; i < end; ++i) {
        EventSkill& ability = *called[i];
        ability.Hear(AsHeard(*row, event, ability));
    }
    called.resize(first);
}

void MatchEventCenter::Chain::Grow(const EventSkill& ability)
{
    if (++center.chainLength == kMax)
        GameLog::Error("Ability {} is part of an endless chain of reactions, which has been cut", ability.Id());
}

} // namespace drevan
