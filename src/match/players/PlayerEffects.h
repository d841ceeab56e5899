#pragma once

#include "match/MatchTypes.h"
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
    uint64_t endTime = 0;                      ///< 0 for no limit in time
    MatchPhase phase = MatchPhase::PreMatch;   ///< the buff ends with this phase; PreMatch for none
    std::array<int32_t, 2> roundsAtStart = {}; ///< attack rounds of the player's team and of the opponents
    int32_t stacks = 1;
    PlayerIndex source = kNobody;
    int32_t skillId = 0;
    int32_t transformedValue = 0; ///< of the first property, if it is worked out when the buff is given
};

/// A link that an ability creates between two players. Times are in ms of playing time.
struct LinkRecord {
    uint64_t startTime = 0;
    uint64_t endTime = 0; ///< 0 for no limit in time
    PlayerIndex target = kNobody;
    bool toOpponent = false;
    std::string_view effect; ///< name of the visual effect, owned by the ability or a literal
};

struct PlayerEffectsState {
    FixedList<BuffRecord, 16> buffs; ///< in the order in which they were given
    uint64_t immuneUntil = 0;        ///< until then the player gets no harmful buffs, and no links to opponents
    FixedList<LinkRecord, 8> links;
};

/// Buffs and links of a player.
class PlayerEffects : public Rollback<PlayerEffectsState> {
public:
    explicit PlayerEffects(MatchPlayer& owner) : owner(owner) {}

    void Tick();
    /// `value` is what the ability passes on to buffs that depend on it.
    void AddBuff(int32_t buff, const MatchPlayer& source, int32_t skill, SFix value);
    void RemoveBuff(int32_t buff);
    bool HasBuff(int32_t buff) const;
    /// Counts the harmful or the helpful buffs, except those that last for the whole match.
    int32_t BuffCount(bool areHarmful) const;
    /// Removes all harmful buffs, and blocks new ones for that time.
    void CleanseAndImmunize(int32_t ms);
    /// Links the player to a team-mate. An opponent who runs with the ball between the two is caught.
    void AddTeammateLinkEffect(std::string_view effect, int32_t ms, const MatchPlayer* teammate);
    /// Links the player to the opponent with the ball, who is caught when the player gets close enough.
    void AddOpponentLinkEffect(std::string_view effect, int32_t ms, const MatchPlayer* opponent);
    void ResetSituation();
    void ResetForRecording() { state = {}; }

private:
    Match& GetMatch() const;
    uint64_t Now() const;

    // Buffs
    bool ReceiveBuff(const BuffDefinition& buff, const MatchPlayer& source, int32_t skill, SFix value);
    bool MakeRoomInGroup(const BuffDefinition& buff);
    BuffRecord* FindBuff(int32_t buff);
    void StartBuff(BuffRecord& record, const BuffDefinition& buff) const;
    bool IsBuffOver(const BuffRecord& record, const BuffDefinition& buff) const;
    void ApplyBuff(const BuffRecord& record, const BuffDefinition& buff);
    void TickBuffs();

    // Links
    void AddLink(std::string_view effect, int32_t ms, const MatchPlayer* target, bool toOpponent);
    bool IsLinkOver(const LinkRecord& link) const;
    /// Returns the opponent whom the link catches now, or null.
    MatchPlayer* CaughtBy(const LinkRecord& link) const;
    void TickLinks();
    /// Removes the visual effect of a link that ends early.
    void HideLink(const LinkRecord& link);

    MatchPlayer& owner;
};

} // namespace drevan
