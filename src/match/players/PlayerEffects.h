#pragma once

#include "match/Words.h"
#include "math/FixedList.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <array>

namespace drevan {

class MatchPlayer;

/// A buff on a player: what it adds to his attributes, and how long.
struct BuffRecord {
    int32_t buffId = 0;
    uint64_t startTime = 0, endTime = 0; ///< playing time
    bool hasEnd = false;
    int32_t stacks = 1;
    PlayerIndex source = kNobody;
    int32_t skillId = 0;
    FixedList<int32_t, 8> values; ///< by the attributes that the buff's row lists
};

/// Two players who are bound to each other for a while.
struct LinkRecord {
    int32_t id = 0;
    uint64_t startTime = 0, endTime = 0;
    PlayerIndex target = kNobody;
    bool toOpponent = false;
};

struct PlayerEffectsState {
    FixedList<BuffRecord, 16> buffs; ///< in the order in which they were given
    uint64_t immuneUntil = 0;
    FixedList<LinkRecord, 8> links;
    int32_t linkCount = 0; ///< ever made
};

/// Buffs and links of a player.
class PlayerEffects : public Rollback<PlayerEffectsState> {
public:
    explicit PlayerEffects(MatchPlayer& owner) : owner(owner) {}

    void Tick();
    void AddBuff(int32_t buff, MatchPlayer* source, int32_t skill, SFix value);
    void RemoveBuff(int32_t buff);
    bool HasBuff(int32_t buff) const;
    void CleanseAndImmunize(uint64_t ms);
    void AddTeammateLinkEffect(int32_t ms, MatchPlayer* teammate);
    void AddOpponentLinkEffect(int32_t ms, MatchPlayer* opponent);
    void ResetSituation();
    void ResetForRecording();

private:
    MatchPlayer& owner;
};

} // namespace drevan
