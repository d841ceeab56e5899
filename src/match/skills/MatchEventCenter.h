#pragma once

#include "data/PlayerAction.h"
#include "match/skills/SkillKinds.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <span>
#include <vector>

namespace drevan {

class EventSkill;

/// What an ability has done to the stamina of one player, in percent points.
struct RageChange {
    PlayerIndex target = kNobody;
    SFix change{};
};

/// A tactic routine that has just come off. Abilities may change the bonuses, one for each participant.
struct RoutineActivation {
    int32_t team = 0;
    int32_t poolGroup = 0;
    FixedList<PlayerIndex, 4> participants{}; ///< the one who finishes it last
    FixedList<SFix, 4> bonuses{};
    BehaviorKind kind = BehaviorKind::None;
};

/// Something that happens in a match and that abilities may answer.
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
    int32_t periodicCountdown = 3;
};

/// Lets abilities hear what happens, at once.
class MatchEventCenter : public Rollback<EventCenterState> {
public:
    MatchEventCenter();

    void Tick();
    void Dispatch(const MatchEvent& event);
    void RaiseClickButton() { Dispatch({.trigger = SkillTrigger::ClickButton}); }
    /// After a restart the periodic events come in the next tick.
    void ResetTickPhase() { state.periodicCountdown = 0; }

    /// Whether anything ever raises that trigger.
    static bool CanHappen(SkillTrigger trigger);
    /// Whether also temporary events of that trigger hear of it at any time.
    static bool IsAlwaysHeard(SkillTrigger trigger);
    /// Abilities hear of an event in the order in which they were added. Gives the number of this one.
    int32_t Add(EventSkill& ability);
    EventSkill& Ability(int32_t number) const { return *abilities[number]; }

    /// Abilities answer each other. What began with one trigger ends when it has fired too many events.
    class Chain {
    public:
        explicit Chain(MatchEventCenter& center) : center(center) { ++center.chainDepth; }
        ~Chain()
        {
            if (--center.chainDepth == 0) center.chainLength = 0;
        }
        Chain(const Chain&) = delete;
        Chain& operator=(const Chain&) = delete;

        bool IsCut() const { return center.chainLength >= kMost; }
        /// One more event fires.
        void Grow(const EventSkill& ability);

    private:
        static constexpr int32_t kMost = 256;
        MatchEventCenter& center;
    };

private:
    struct Hearer {
        EventSkill* ability;
        bool isAlways; ///< between two activations too
    };

    std::vector<EventSkill*> abilities;
    std::vector<std::vector<Hearer>> hearers; // by trigger
    std::vector<EventSkill*> called;          // by the events under way, the innermost last
    int32_t chainDepth = 0, chainLength = 0;
};

} // namespace drevan
