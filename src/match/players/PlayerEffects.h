#pragma once

#include "match/Words.h"
#include "math/FixedList.h"
#include "math/Rollback.h"
#include "math/SFix.h"

#include <array>
#include <string_view>

namespace drevan {

class Match;
class MatchPlayer;
struct BuffDefinition;

/// A buff on a player. Times are in ms of playing time.
struct BuffRecord {
    int32_t buffId = 0;
    uint64_t startTime = 0;
    uint64_t endTime = 0;                      ///< 0 for none
    MatchPhase phase = MatchPhase::PreMatch;   ///< it ends with this one
    std::array<int32_t, 2> roundsAtStart = {}; ///< the attack rounds of his side and of the other
    int32_t stacks = 1;
    PlayerIndex source = kNobody;
    int32_t skillId = 0;
    int32_t transformedValue = 0; ///< of the attribute that depends on who gave it
};

/// Two players who are bound to each other for a while. Times are in ms of playing time.
struct LinkRecord {
    uint64_t startTime = 0;
    uint64_t endTime = 0; ///< 0 for none
    PlayerIndex target = kNobody;
    bool toOpponent = false;
    std::string_view effect; ///< that shows it; the name stands in the ability or the code
};

struct PlayerEffectsState {
    FixedList<BuffRecord, 16> buffs; ///< in the order in which they were given
    uint64_t immuneUntil = 0;
    FixedList<LinkRecord, 8> links;
};

/// Buffs and links of a player.
class PlayerEffects : public Rollback<PlayerEffectsState> {
public:
    explicit PlayerEffects(MatchPlayer& owner) : owner(owner) {}

    void Tick();
    /// The value is what the giving ability puts into it.
    void AddBuff(int32_t buff, const MatchPlayer& source, int32_t skill, SFix value);
    void RemoveBuff(int32_t buff);
    bool HasBuff(int32_t buff) const;
    /// Of those that harm him, or of those that help. What he has all match long doesn't count.
    int32_t BuffCount(bool areHarmful) const;
    /// Takes all that harms him, and keeps it away for a while.
    void CleanseAndImmunize(int32_t ms);
    /// Whoever of the other side runs with the ball between the two is caught.
    void AddTeammateLinkEffect(std::string_view effect, int32_t ms, const MatchPlayer* teammate);
    /// He catches the one with the ball when he comes near enough.
    void AddOpponentLinkEffect(std::string_view effect, int32_t ms, const MatchPlayer* opponent);
    void ResetSituation();
    void ResetForRecording() { state = {}; }

private:
    Match& GetMatch() const;
    uint64_t Now() const;

    // Buffs
    bool TakeBuff(const BuffDefinition& buff, const MatchPlayer& source, int32_t skill, SFix value);
    bool MakeRoomInGroup(const BuffDefinition& buff);
    BuffRecord* FindBuff(int32_t buff);
    void StartBuff(BuffRecord& record, const BuffDefinition& buff) const;
    bool IsBuffOver(const BuffRecord& record, const BuffDefinition& buff) const;
    void ApplyBuff(const BuffRecord& record, const BuffDefinition& buff);
    void TickBuffs();

    // Links
    void AddLink(std::string_view effect, int32_t ms, const MatchPlayer* target, bool toOpponent);
    bool IsLinkOver(const LinkRecord& link) const;
    /// Whom the link catches now; null for nobody.
    MatchPlayer* CaughtBy(const LinkRecord& link) const;
    void TickLinks();
    /// Before its time is over.
    void HideLink(const LinkRecord& link);

    MatchPlayer& owner;
};

} // namespace drevan
