/*
 * Runs an ability as a list of events, each with a trigger, conditions and actions. HandleEvent
 * takes in what happens in the match and DoEvent finds the events with that trigger; when one
 * fires, FireOutEvent may set off the next, so events form chains. OnActive starts the cooldown
 * and the active time and turns the temporary events on, and EndActivation turns them off, at the
 * latest when Tick finds the active time over. What changes during play is kept in `state`, where
 * each event has its run at its OrderIndex.
 */
#include "match/skills/EventSkill.h"

#include "engine/Log.h"
#include "match/skills/SkillContext.h"
#include "match/skills/SkillEventXmlReader.h"
#include "match/skills/SkillUtil.h"

namespace drevan {

// Doesn't load the events. The derived constructors call LoadEvents, once they have finished
// adjusting the profile.
EventSkill::EventSkill(MatchTeam& team, PlayerIndex owner, AbilityProfile theProfile)
    : team(team), match(team.GetMatch()), profile(std::move(theProfile))
{
    state.owner = owner;
    if (profile.initCooldown != 0) state.cooldownEnd = Now() + profile.initCooldown;
}

// Looks the player up by index on each call, since ActivateWith can change the owner. An inactive
// player counts as none.
MatchPlayer* EventSkill::Owner() const
{
    MatchPlayer* owner = team.PlayerByIndex(state.owner);
    return owner && owner->IsActive() ? owner : nullptr;
}

uint64_t EventSkill::Now() const { return match.PlayingTime(); }

void EventSkill::LoadEvents()
{
    SkillEventXmlReader::KeepTime keepTime;
    // Uses PlayerByIndex and not Owner(), so that an inactive player's keep times are found too.
    // With no player, keepTime stays empty.
    if (const MatchPlayer* owner = team.PlayerByIndex(state.owner))
        keepTime = [owner](SkillUtil::Parameters p) { return SkillUtil::GetKeepTime(*owner, p); };
    SetEvents(SkillEventXmlReader::LoadEvents(profile.id, profile.kind, keepTime));
}

// Gives every event a fresh run before registering with match.events, so that an incoming event
// finds its entry. Each OrderIndex must be below the number of events.
void EventSkill::SetEvents(std::vector<SkillEvent> newEvents)
{
    events = std::move(newEvents);
    state.eventRuns.assign(events.size(), {});
    hasConstantEvents = std::ranges::find(events, SkillTrigger::ConstantBuff, &SkillEvent::Trigger) != events.end();
    number = match.events.Add(*this);
}

// Events

bool EventSkill::AreTemporaryEventsOn(SkillTrigger trigger) const
{
    // Collisions with the line count for the whole active time, even if EndActivation has already
    // turned the other temporary events off.
    return state.areTemporaryEventsOn || (trigger == SkillTrigger::LineCollision && IsActiveTimeRunning());
}

// Asked for events from outside and for constant ones. Steps within a chain skip it, so an event
// without a PreEvent can be reached only as such a step or by a direct lookup with FindEvent.
bool EventSkill::ReactsTo(const SkillEvent& event) const
{
    if (event.PreEvent == SkillTrigger::None) return false;
    return !event.IsTemporary() || MatchEventCenter::IsAlwaysHandled(event.Trigger) ||
           AreTemporaryEventsOn(event.Trigger);
}

void EventSkill::HandleEvent(const MatchEvent& event)
{
    // A team strategy may react without an owner; a player's ability may not.
    if (profile.kind != SkillKind::TeamStrategy && !Owner()) return;
    switch (event.trigger) {
    case SkillTrigger::ClickButton:
        if (!IsPressedByUser()) return;
        break;
    case SkillTrigger::BodyCollisionSP: return HandleCollision(event);
    default: break;
    }
    DoEvent(event, true);
}

/// Returns whether the user activates the ability. A player with a quarter of his stamina or less can't use any.
bool EventSkill::IsPressedByUser() const
{
    const MatchPlayer* owner = Owner();
    // SkillCooldownUntil belongs to the player. The ability's own cooldown isn't looked at here
    // but in OnActive.
    return owner && owner->UserSlotControlled() && Now() >= owner->SkillCooldownUntil() && IsButtonTriggered() &&
           owner->StaminaPercent() > owner->GetPlayerData().FatigueFactorInvOneFourthMaxEx;
}

SkillContext EventSkill::ContextOf(const SkillEvent& event, const MatchEvent& cause)
{
    return {*this, state, event, state.eventRuns[event.OrderIndex], cause, match, team, Owner()};
}

void EventSkill::DoEvent(const MatchEvent& cause, bool isFromOutside)
{
    MatchEventCenter::Chain chain(match.events);
    for (const SkillEvent& event : events) {
        SkillEventRun& run = state.eventRuns[event.OrderIndex];
        if (event.Trigger != cause.trigger || !run.Armed || (isFromOutside && !ReactsTo(event))) continue;
        if (chain.IsCut()) return;
        const SkillContext context = ContextOf(event, cause);
        if (!SkillConditions::AllHold(context)) continue;

        chain.Grow(*this);
        // Counted before the actions run, so that a chain leading back to this event already finds
        // it fired, and disarmed if it is done.
        if (++run.FireCount == 1) run.FirstFireTime = Now();
        run.LastFireTime = Now();
        // With a limit of 3, the third firing disarms the event until ResetRuns. A limit of 0 is
        // never equal to the count, which is at least 1 here, so it means no limit.
        const bool isDone = event.DoCountLimit == 1 || event.DoCountLimit == run.FireCount;
        if (event.IsTemporary() && isDone) run.Armed = false;

        const bool hitsPlayer =
            cause.trigger == SkillTrigger::LineCollision || cause.trigger == SkillTrigger::PiercedEvent;
        SkillActions::Run(context, hitsPlayer ? context.Player() : nullptr);
        FireOutEvent(event, cause.player, cause.move);
    }
}

// Passes on only what the next trigger needs. AtkDefState and PerfectPreActive get the owner, not
// the player who caused the event. A trigger without a case ends the chain.
void EventSkill::FireOutEvent(const SkillEvent& event, PlayerIndex player, SpecialMove move)
{
    const SkillTrigger next = event.OutEvent;
    switch (next) {
    case SkillTrigger::Active: return OnActive();
    // The EventEnd events go first, because EndActivation clears the found teammate and the runs
    // that they may still use.
    case SkillTrigger::EventEnd: DoEvent({.trigger = next}, false); return EndActivation();
    case SkillTrigger::BallOwnerInDistance: return DoEvent({.trigger = next, .player = player}, false);
    case SkillTrigger::AtkDefState:
    case SkillTrigger::PerfectPreActive: return DoEvent({.trigger = next, .player = state.owner}, false);
    case SkillTrigger::PerfectActive: return DoEvent({.trigger = next, .player = player, .move = move}, false);
    case SkillTrigger::PreActive:
    case SkillTrigger::RageInspect:
    case SkillTrigger::DoActiveAction: return DoEvent({.trigger = next}, false);
    default: return;
    }
}

/// Reacts to a collision with an opponent, who is the target of the actions.
void EventSkill::HandleCollision(const MatchEvent& event)
{
    constexpr int32_t kShoulderCharge = 998;
    // Only the first event with this trigger reacts. Its run isn't touched, so DoCountLimit has no
    // effect on collisions.
    const SkillEvent* reaction = FindEvent(event.trigger);
    MatchEventCenter::Chain chain(match.events);
    if (!reaction || chain.IsCut()) return;
    const MatchEvent cause = {.trigger = event.trigger, .other = event.other};
    const SkillContext context = ContextOf(*reaction, cause);
    MatchPlayer* opponent = context.Other();
    if (!opponent || !SkillConditions::AllHold(context)) return;
    const bool isWithKeeper = context.owner->IsGoalkeeper() || opponent->IsGoalkeeper();
    // Technique 998 does nothing if either of the two players is a goalkeeper.
    if (profile.kind == SkillKind::Technich && profile.id == kShoulderCharge && isWithKeeper) return;
    chain.Grow(*this);
    SkillActions::Run(context, opponent);
    FireOutEvent(*reaction, state.owner, SpecialMove::None);
}

const SkillEvent* EventSkill::FindEvent(SkillTrigger trigger) const
{
    const auto found = std::ranges::find(events, trigger, &SkillEvent::Trigger);
    return found == events.end() ? nullptr : &*found;
}

// Activation and cooldown

void EventSkill::Tick()
{
    // Ends the active time in the last tick before it runs out: with a frame time of 50 and an end
    // at 1000, that is the tick at 950. 0 means that none is running. It is cleared first, so that
    // an activation set off by the events below can set a new end.
    if (state.activeUntil != 0 && state.activeUntil <= Now() + GameDefines::kLogicFrameTime) {
        state.activeUntil = 0;
        EndActivation();
        // Comes after EndActivation and counts as from outside, so a temporary event hears it only
        // if its trigger is always handled.
        DoEvent({.trigger = SkillTrigger::ActiveTimeEnd, .player = state.owner}, true);
        match.events.Dispatch({.trigger = SkillTrigger::SkillEnd, .player = state.owner, .skill = profile.id});
    }
    if (hasConstantEvents) RunConstantEvents();
}

/// Fires the constant events. They may fire in every tick and any number of times; a condition can space them out.
void EventSkill::RunConstantEvents()
{
    const MatchEvent cause = {.trigger = SkillTrigger::ConstantBuff, .player = state.owner};
    MatchEventCenter::Chain chain(match.events);
    for (const SkillEvent& event : events) {
        SkillEventRun& run = state.eventRuns[event.OrderIndex];
        if (event.Trigger != cause.trigger || !run.Armed || !ReactsTo(event)) continue;
        const SkillContext context = ContextOf(event, cause);
        if (!SkillConditions::AllHold(context)) continue;
        // FireCount isn't raised here, so a time of 0 marks the first firing, and DoCountLimit
        // doesn't disarm constant events.
        if (run.FirstFireTime == 0) run.FirstFireTime = Now();
        run.LastFireTime = Now();
        chain.Grow(*this);
        SkillActions::Run(context, nullptr);
        FireOutEvent(event, state.owner, SpecialMove::None);
    }
}

void EventSkill::OnActive()
{
    MatchEventCenter::Chain chain(match.events);
    // The chain is checked first because BecomeReady changes the state. Its changes remain even if
    // the conditions below fail.
    if (chain.IsCut() || !BecomeReady()) return;
    if (events.empty()) return; // unused in this kind of match, or the file is invalid, which has been logged
    const SkillEvent* event = FindEvent(SkillTrigger::Active);
    if (!event) return engine::Log::Warning("Ability {} can't be activated: it has no Active event", profile.id);
    const MatchEvent cause = {.trigger = SkillTrigger::Active};
    const SkillContext context = ContextOf(*event, cause);
    if (!SkillConditions::AllHold(context)) return;

    chain.Grow(*this);
    if (context.owner) context.owner->SetDecisionRequested(true);
    // Done before the actions, so that what they change in these times isn't overwritten.
    StartCooldownAndActiveTime();
    SkillActions::Run(context, nullptr);
    FireOutEvent(*event, state.owner, SpecialMove::None);
    // Turned on last, so it holds even if the chain above has passed through EndActivation.
    // Firings during that chain are wiped from the runs and don't use up any limit.
    state.areTemporaryEventsOn = true;
    ResetRuns();
}

void EventSkill::StartCooldownAndActiveTime()
{
    state.activationTime = Now();
    state.cooldownEnd = Now() + profile.cooldown;
    // With an activeTime of 0 this is the current time, so the next Tick ends the activation.
    state.activeUntil = Now() + profile.activeTime;
    state.buttonWindowEnd = 0;
}

// More than a query: the first call after a cooldown also clears what the previous activation left
// behind. Setting cooldownEnd to 0 keeps later calls from doing so again.
bool EventSkill::BecomeReady()
{
    if (!IsReady()) return false;
    if (state.cooldownEnd != 0) {
        EndActivation();
        state.cooldownEnd = 0;
    }
    return true;
}

float EventSkill::CooldownRemainingRatio() const
{
    if (IsReady()) return 0;
    // Up to the time initCooldown, the initial cooldown is the whole. If that is 20000, the ratio
    // at 5000 is 15000 / 20000 = 0.75. Later the whole is the normal cooldown.
    const uint64_t whole = profile.initCooldown >= Now() ? profile.initCooldown : profile.cooldown;
    return whole == 0 ? 1 : std::min(static_cast<float>(state.cooldownEnd - Now()) / static_cast<float>(whole), 1.0f);
}

bool EventSkill::IsInputLocked(SkillInputKind input) const
{
    const uint64_t until = state.inputLocks[static_cast<size_t>(input)];
    // The lock still holds at its end time itself; 0 means no lock.
    return until != 0 && until >= Now();
}

// Leaves cooldownEnd and activeUntil alone, so the cooldown runs on.
void EventSkill::EndActivation()
{
    state.foundTeammate = kNobody;
    state.eventFrameCount = 0;
    state.inputLocks = {};
    state.areTemporaryEventsOn = false;
    ResetRuns();
}

void EventSkill::ResetRuns()
{
    for (const SkillEvent& event : events)
        if (event.PreEvent != SkillTrigger::None) state.eventRuns[event.OrderIndex] = {};
}

// Milder than EndActivation: the found teammate and the input locks stay, but the owner loses his
// special move.
void EventSkill::ResetSituation()
{
    if (MatchPlayer* owner = Owner()) owner->SetSpecialMove(nullptr, 0);
    state.areTemporaryEventsOn = false;
    ResetRuns();
}

// Drops the cooldown as well, including the initial one. The owner and the loaded events stay.
void EventSkill::ResetForRecording()
{
    EndActivation();
    state.cooldownEnd = state.activationTime = state.activeUntil = 0;
    state.buttonWindowEnd = state.useTipsWindowEnd = 0;
    state.routinePower = 0;
}

} // namespace drevan
