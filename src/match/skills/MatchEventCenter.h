#pragma once

#include "data/PlayerAction.h"
#include "match/skills/SkillKinds.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <span>

namespace drevan {

class Match;

/// What an ability has done to the stamina of one player.
struct RageChange {
    PlayerIndex target = kNobody;
    SFix change;
};

/// A tactic routine that has just come off. Abilities may change the bonuses, one for each participant.
struct RoutineActivation {
    int32_t team = 0;
    int32_t poolGroup = 0;
    FixedList<PlayerIndex, 4> participants; ///< the one who finishes it last
    FixedList<SFix, 4> bonuses;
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

/// Lets abilities hear what happens.
class MatchEventCenter : public Rollback<EventCenterState> {
public:
    explicit MatchEventCenter(Match& match) : match(match) {}

    void Tick();
    void Dispatch(const MatchEvent& event);
    void RaiseClickButton();
    /// After a restart the periodic events come in the next tick.
    void ResetTickPhase() { state.periodicCountdown = 0; }

private:
    Match& match;
};

} // namespace drevan
