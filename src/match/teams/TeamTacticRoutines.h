#pragma once

#include "data/PlayerAction.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/Rollback.h"
#include "math/SFix.h"

namespace drevan {

class MatchPlayer;
class MatchTeam;

/// Something that a player did and of which routines are made.
struct RoutineBehaviorRecord {
    PlayerIndex player = kNobody;
    int32_t area = 0;
    PlayerIndex receiver = kNobody;
    int32_t receiverArea = 0, receiverRole = 0;
    int32_t skillId = 0; ///< the ability that made it; 0 for plain play
    PlayerAction action = PlayerAction::None;
    BehaviorKind kind = BehaviorKind::None;
    SFix value;
};

struct RoutineBuffRecord {
    int32_t buffId = 0, stacks = 0;
    int32_t stepBonus = 0, forceCount = 0, consumeCount = 0;
    uint64_t endTime = 0, duration = 0;
};

struct RoutinesState {
    bool isAttacking = true;
    BehaviorKind pendingKind = BehaviorKind::None;
    int32_t tickCountdown = 3;
    FixedList<RoutineBehaviorRecord, 4> history; ///< oldest first, one for each player
    RoutineBehaviorRecord key;                   ///< the behaviour that may finish a routine
    bool hasKey = false;
    uint64_t historyChangedAt = 0, activationShownAt = 0;
    FixedList<RoutineBuffRecord, 8> buffs;
    std::array<uint64_t, 6> cooldownEnds = {}; ///< by perk, in playing time
};

/// Watches how a side plays; a combination that it knows sets off strategies.
class TeamTacticRoutines : public Rollback<RoutinesState> {
public:
    explicit TeamTacticRoutines(MatchTeam& team) : team(team) {}

    void Tick();
    void ResetState();
    void ResetForRetry();

    void RecordPass(MatchPlayer& passer, PlayerAction action, MatchPlayer* receiver);
    void RecordBallAction(MatchPlayer& player, PlayerAction action, MatchPlayer* target);
    void RecordDeflect(MatchPlayer& keeper);
    void RecordSkillBehaviour(MatchPlayer& player, int32_t skill, SFix value);
    void ApplyRoutineBuff(int32_t buff, int32_t ms);
    uint64_t GetRoutineCooldownEnd(int32_t group) const;

private:
    MatchTeam& team;
};

} // namespace drevan
