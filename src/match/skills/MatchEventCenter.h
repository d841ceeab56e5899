#pragma once

#include "data/PlayerAction.h"
#include "match/MatchTypes.h"
#include "match/skills/SkillKinds.h"
#include "math/FixedList.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <span>
#include <vector>

namespace drevan {

class EventSkill;

/// How an ability has changed the stamina of one player, in percentage points.
struct RageChange {
    PlayerIndex target = kNobody;
    SFix change{};
};

/// A tactic routine that has just been completed. There is one bonus for each participant, which abilities may change.
struct RoutineActivation {
    int32_t team = 0;
    int32_t poolGroup = 0;                    ///< the pool times 100 plus the group's number in it
    FixedList<PlayerIndex, 4> participants{}; ///< the player who completed it comes last
    FixedList<SFix, 4> bonuses{};
    BehaviorKind kind = BehaviorKind::None;
};

/// Something that happens in a match, to which abilities may react.
struct MatchEvent {
    SkillTrigger trigger = SkillTrigger::None;
    PlayerIndex player = kNobody, other = kNobody;
    SpecialMove move = SpecialMove::None;
    PlayerAction action = PlayerAction::None;
    SpecialRole role = SpecialRole::None;
    MatchPhase phase = MatchPhase::PreMatch;
    int32_t skill = 0;
    std::span<const RageChange> changes = {};
    RoutineActivation* routine = nullptr;
};

struct EventCenterState {
    int32_t periodicCountdown = 3; ///< ticks until RageInspect and AtkDefState are raised again
};

/// Passes events on to the abilities, which react at once.
class MatchEventCenter : public Rollback<EventCenterState> {
public:
    MatchEventCenter();

    void Tick();
    void Dispatch(const MatchEvent& event);
    void RaiseClickButton() { Dispatch({.trigger = SkillTrigger::ClickButton}); }
    /// Makes the periodic events come in the next tick. Called at a restart.
    void ResetTickPhase() { state.periodicCountdown = 0; }

    /// Returns whether anything ever raises the trigger.
    static bool CanHappen(SkillTrigger trigger);
    /// Returns whether even temporary events react to the trigger at any time.
    static bool IsAlwaysHandled(SkillTrigger trigger);
    /// Adds an ability and returns its number. Abilities react to an event in the order in which they were added.
    int32_t Add(EventSkill& ability);
    EventSkill& Ability(int32_t number) const { return *abilities[number]; }

    /// Abilities can set each other off. A chain of such reactions is cut when it has fired too many events.
    class Chain {
    public:
        explicit Chain(MatchEventCenter& center) : center(center) { ++center.chainDepth; }
        ~Chain()
        {
            if (--center.chainDepth == 0) center.chainLength = 0;
        }
        Chain(const Chain&) = delete;
        Chain& operator=(const Chain&) = delete;

        bool IsCut() const { return center.chainLength >= kMax; }
        /// Counts one more event that fires.
        void Grow(const EventSkill& ability);

    private:
        static constexpr int32_t kMax = 256;
        MatchEventCenter& center;
    };

private:
    struct Listener {
        EventSkill* ability;
        bool isAlways; ///< also between two activations
    };

    std::vector<EventSkill*> abilities;
    std::vector<std::vector<Listener>> listeners; // by trigger
    std::vector<EventSkill*> receivers;           // of the current events; those of the innermost event come last
    int32_t chainDepth = 0, chainLength = 0;
};

} // namespace drevan
