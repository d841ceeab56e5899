#pragma once

#include "data/PlayerAction.h"
#include "match/MatchTypes.h"
#include "match/skills/EventSkill.h"
#include "math/FixedList.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <deque>
#include <vector>

namespace drevan {

class MatchPlayer;
class MatchTeam;
namespace Config {
struct TeamTacticRoutineDefine;
}

/// An action of a player that may be part of a tactic routine.
struct RoutineBehaviorRecord {
    PlayerIndex player = kNobody;
    int32_t area = 0; ///< the pitch area in which he acts
    PlayerIndex receiver = kNobody;
    int32_t receiverArea = 0, receiverRole = 0;
    int32_t skillId = 0; ///< the ability behind the action; 0 if there is none
    PlayerAction action = PlayerAction::None;
    BehaviorKind kind = BehaviorKind::None;
    SFix value{}; ///< energy that the ability adds; nothing reads it yet
};

/// What an ability adds to the team's routines. It is counted, but nothing reads it yet.
struct RoutineBuffRecord {
    int32_t buffId = 0, stacks = 0;
    int32_t stepBonus = 0, forceCount = 0, consumeCount = 0;
    uint64_t endTime = 0, duration = 0;
};

struct RoutinesState {
    bool isAttacking = true;
    BehaviorKind pendingKind = BehaviorKind::None; ///< kind of the key action until the routines have been checked
    int32_t tickCountdown = 3;                     ///< Tick works only every third time
    FixedList<RoutineBehaviorRecord, 4> history;   ///< oldest first, one for each player
    RoutineBehaviorRecord key;                     ///< the action that may complete a routine; player kNobody if none
    uint64_t historyChangedAt = 0;                 ///< nothing reads it yet
    FixedList<RoutineBuffRecord, 8> buffs;
    std::array<uint64_t, 6> cooldownEnds = {}; ///< by perk (a group of routines), in playing time
};

/// A tactic routine that the team can play.
struct TacticRoutineSlot {
    /// PreStep names the attribute that counts at each step. In spite of its name, Step holds conditions for the action
    /// that completes the routine; MatchesSteps shows what each of them refers to.
    const Config::TeamTacticRoutineDefine* routine = nullptr;
    int32_t groupId = 0;
    int32_t poolGroup = 0; ///< the pool times 100 plus the group's number in it
    size_t perk = 0;       ///< index into the team's perks
    int32_t cooldown = 0;
    /// Bits of the pitch areas in which the routine can be completed, for a team that attacks +x.
    uint64_t areas = 0;
    std::vector<TeamStrategySkill*> strategies{};
};

/// Watches the play of a team for its tactic routines, which are combinations of actions that trigger strategies.
class TeamTacticRoutines : public Rollback<RoutinesState> {
public:
    explicit TeamTacticRoutines(MatchTeam& team);

    void Tick();
    void ResetState();
    /// Resets the state and ends all cooldowns, before a recorded scene begins.
    void ResetForRecording();

    void RecordPass(MatchPlayer& passer, PlayerAction action, MatchPlayer* receiver);
    void RecordBallAction(MatchPlayer& player, PlayerAction action, MatchPlayer* target);
    void RecordDeflect(MatchPlayer& keeper);
    void RecordSkillBehaviour(MatchPlayer& player, const AbilityProfile& skill, SFix value);
    void ApplyRoutineBuff(int32_t buff, int32_t ms);
    /// Returns when the group can be used again. Works for a group that another one has replaced, too.
    uint64_t GetRoutineCooldownEnd(int32_t group) const;

    /// Returns the groups of routines that the team uses. Team buffs may have replaced some of the original ones.
    const std::array<int32_t, 6>& Perks() const { return perks; }
    const std::vector<TacticRoutineSlot>& Slots() const { return slots; }
    std::deque<TeamStrategySkill>& Strategies() { return strategies; }
    const std::deque<TeamStrategySkill>& Strategies() const { return strategies; }

private:
    // The team's routines
    std::vector<int32_t> TeamBuffs() const;
    void ReplacePerks();
    void AddGroup(size_t perk);
    void AddRoutine(const TacticRoutineSlot& slot);

    // Actions of the players
    void AddToHistory(const RoutineBehaviorRecord& record);
    void SetKey(const MatchPlayer& player, PlayerAction action, BehaviorKind kind, const MatchPlayer* receiver);
    void SetKeyAndRemember(const MatchPlayer& player, PlayerAction action, BehaviorKind kind,
                           const MatchPlayer* receiver);
    void ClearHistory();
    bool IsInHistory(PlayerIndex player) const;
    bool IsNearBallOwner(const MatchPlayer& player) const;
    bool HasCutOffPass(const MatchPlayer& player) const;

    // Activation
    bool UpdateAttackState();
    bool IsActivationAllowed() const;
    bool Matches(const TacticRoutineSlot& slot) const;
    bool MatchesSteps(const TacticRoutineSlot& slot) const;
    struct Participant {
        RoutineBehaviorRecord record;
        int32_t value = 0; ///< how good the player is at his step, in hundredths
    };
    using Participants = FixedList<Participant, 4>; ///< the player who completes the routine comes last
    Participants ChooseParticipants(const Config::TeamTacticRoutineDefine& routine) const;
    void Activate(const TacticRoutineSlot& slot);

    MatchTeam& team;
    Match& match;
    std::array<int32_t, 6> perks = {}, originalPerks = {}; // ids of groups of routines, after and before replacement
    std::vector<TacticRoutineSlot> slots;                  // by descending id
    std::deque<TeamStrategySkill> strategies;
};

} // namespace drevan
