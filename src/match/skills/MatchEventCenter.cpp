/*
 * Routes what happens in a match to the abilities that listen for it. A table gives each trigger a
 * row saying whose events an ability hears and whom it then finds in the event. Add files an
 * ability under its triggers, so abilities must be added before events can reach them. Dispatch
 * picks the receivers from that list and hands each its own adapted copy at once. A reaction may
 * dispatch again, so nested calls share `receivers` as a stack.
 */
#include "match/skills/MatchEventCenter.h"

#include "match/skills/EventSkill.h"
#include "math/GameLog.h"

#include <algorithm>

namespace drevan {

namespace {

using enum SkillTrigger;

/// Whose events an ability reacts to, as seen from its owner.
enum class By { Anybody, Owner, Others };
/// Whom the ability finds in the event's field `player`: nobody, its own owner, or the event's `player` or `other`.
/// With PlayerAsOther, the event's `player` moves to the field `other`.
enum class About { Nobody, Player, Owner, Other, PlayerAsOther };

// A row that names only its trigger reaches abilities whoever caused the event, and they get it
// with `player` cleared.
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
constexpr size_t kTriggerCount = 52; // one more than SkillEnd, the highest trigger in the table

/// Returns null if no ability can react to the trigger.
const TriggerRow* RowOf(SkillTrigger trigger)
{
    // Filled at compile time, so a row whose trigger number reached kTriggerCount would fail to
    // compile instead of writing past the end. Triggers without a row stay null.
    static constexpr auto kRows = [] {
        std::array<const TriggerRow*, kTriggerCount> rows = {};
        for (const TriggerRow& row : kTriggers)
            rows[static_cast<size_t>(row.trigger)] = &row;
        return rows;
    }();
    const auto index = static_cast<size_t>(trigger);
    return index < kRows.size() ? kRows[index] : nullptr;
}

bool Concerns(const TriggerRow& row, const MatchEvent& event, const EventSkill& ability)
{
    switch (row.by) {
    case By::Anybody: return true;
    case By::Owner: return event.player == ability.State().owner;
    // An event without a player also passes here for an ability that has an owner.
    case By::Others: return event.player != ability.State().owner;
    }
    return false;
}

// Works on a copy, so what one receiver sees doesn't alter the event for the next.
MatchEvent AsReceived(const TriggerRow& row, MatchEvent event, const EventSkill& ability)
{
    switch (row.about) {
    case About::Nobody: event.player = kNobody; break;
    case About::Player: break;
    case About::Owner: event.player = ability.State().owner; break;
    case About::Other: event.player = event.other; break;
    // With `player` 4 and `other` 7, the ability gets nobody and 4; the 7 is lost.
    case About::PlayerAsOther: event.other = std::exchange(event.player, kNobody); break;
    }
    return event;
}

} // namespace

MatchEventCenter::MatchEventCenter() : listeners(kTriggerCount) { receivers.reserve(256); }

bool MatchEventCenter::CanHappen(SkillTrigger trigger)
{
    // These have no row, so Dispatch drops them if they are passed to it.
    static constexpr SkillTrigger kOwn[] = {PreActive,     Active,         EventEnd,      PerfectPreActive,
                                            PerfectActive, DoActiveAction, ActiveTimeEnd, ConstantBuff};
    return RowOf(trigger) || std::ranges::find(kOwn, trigger) != std::end(kOwn);
}

bool MatchEventCenter::IsAlwaysHandled(SkillTrigger trigger)
{
    return trigger == ClickButton || trigger == AtkDefState || trigger == RageInspect;
}

int32_t MatchEventCenter::Add(EventSkill& ability)
{
    for (const SkillEvent& event : ability.Events()) {
        if (event.PreEvent == None || !RowOf(event.Trigger)) continue;
        std::vector<Listener>& list = listeners[static_cast<size_t>(event.Trigger)];
        // Abilities are added one at a time, so an entry for this one can only be the last.
        // Several events with the same trigger thus share one listener, and the ability is called
        // once.
        if (list.empty() || list.back().ability != &ability) list.push_back({&ability, false});
        // One such event is enough, and later temporary events don't take it back.
        if (!event.IsTemporary() || IsAlwaysHandled(event.Trigger)) list.back().isAlways = true;
    }
    abilities.push_back(&ability);
    return static_cast<int32_t>(abilities.size()) - 1;
}

void MatchEventCenter::Tick()
{
    RaiseClickButton();
    // Counting from 3, the third tick gets past this line. After ResetTickPhase the count goes
    // from 0 to -1, so the very next tick does.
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
    const size_t first = receivers.size();
    for (const Listener& listener : listeners[static_cast<size_t>(event.trigger)]) {
        const EventSkill& ability = *listener.ability;
        if (Concerns(*row, event, ability) && (listener.isAlways || ability.AreTemporaryEventsOn(event.trigger)))
            receivers.push_back(listener.ability);
    }
    const size_t end = receivers.size();
    // Uses indices and a fixed end because a nested Dispatch appends behind `end` and may
    // reallocate the vector.
    for (size_t i = first; i < end; ++i) {
        EventSkill& ability = *receivers[i];
        ability.HandleEvent(AsReceived(*row, event, ability));
    }
    // Drops only this call's entries: if an outer event holds 0 to 2, a nested one starts at 3 and
    // cuts back to 3.
    receivers.resize(first);
}

void MatchEventCenter::Chain::Grow(const EventSkill& ability)
{
    // Testing for equality logs the error once per chain, although the count may go on rising.
    if (++center.chainLength == kMax)
        GameLog::Error("Ability {} is part of an endless chain of reactions, which has been cut", ability.Id());
}

} // namespace drevan
