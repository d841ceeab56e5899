#pragma once

#include "data/PlayerMatchCounters.h"
#include "engine/Colour.h"
#include "math/RecyclePool.h"
#include "math/SnapRing.h"

#include <memory>
#include <string>
#include <vector>

namespace drevan {

struct FormationEntry;
namespace script {
class Table;
}

/// A technique that a player has learnt.
struct TechInfo {
    int32_t ID = 0, TechType = 0, TrainingType = 0, UnlockLevel = 0, Equip = 0;
};

/// A slot in which a player can equip a technique.
struct TechSlotInfo {
    int32_t SlotType = 0, UnlockLevel = 0;
    bool Lock = false;
    std::shared_ptr<drevan::TechInfo> TechInfo; ///< null if the slot is empty
};

/// A footballer's data for one match: identity, attributes with everything that the match adds to them, and statistics.
/// Scripts create it before the match and read the statistics afterwards. PlayerMatchCounters holds the part that a
/// rollback restores.
class PlayerData : public IsDirtyClass, public PlayerMatchCounters, public std::enable_shared_from_this<PlayerData> {
public:
    /// Creates an empty record.
    PlayerData() = default;
    explicit PlayerData(int32_t id);
    explicit PlayerData(const script::Table& data);
    /// For scripts that pass all tables of a player. Only the id is used.
    PlayerData(int32_t id, int32_t playerType, const script::Table& playerData, const script::Table& basicData);

    // Identity
    int32_t DatabaseID = 0;
    std::string LastName;
    int32_t ClubID = 0;      ///< -1 if he has no club
    int32_t PlayerGroup = 0; ///< selects a variant of the tutorial (TutorialProcess::Branch)
    int32_t Level = 0;
    int32_t RPPlayerID = 0; ///< id in story matches; -1 or 0 if he has none
    std::string Number;     ///< shirt number

    // Appearance
    SFix Height = 180; ///< cm
    int32_t Headnum = 0;
    std::string HeadMesh;
    int32_t BodyType = 0;
    engine::Colour Skincolor;
    std::string HeadIcon, HeadIconAtlas;
    static constexpr SFix kUsualHeight = 178; ///< cm
    /// Returns the height of the displayed body in cm, which is a third closer to the usual height than the real one.
    SFix ShownHeight() const;

    // Player card
    int32_t CardBG = 0;                    ///< the quality that its background shows
    int32_t BaseStat = 0;                  ///< the displayed rating
    std::array<int32_t, 3> PlayerDSP = {}; ///< only for scripts, like PlayerStyle
    int32_t PlayerStyle = 0;

    // Place in the team
    int32_t FormationOrder = 0;    ///< position in the list of players; from 11 on he is on the bench
    std::vector<int32_t> RoleList; ///< roles that he can play
    int32_t Currole = 0;           ///< current role (PlayerRole)
    std::string CurroleName;
    int32_t FormationRole = 0; ///< the role of his formation slot (PlayerRole); set by the match
    int32_t AdaptValue = 0;    ///< how well the current role suits him
    int32_t Power = 0, BasicPower = 0;
    int32_t SwitchState = 0; ///< 2 if he was moved between line-up and bench

    // Skills and techniques
    int32_t SkillID = 0;
    std::vector<int32_t> SubSkillID;
    int32_t InitTechID = 0, RestrainTechID = 0; ///< techniques that need no slot; 0 for none
    std::array<std::shared_ptr<TechSlotInfo>, 6> TechSlotInfos;

    // Maximum stamina. The names ending in Ex hold all, half and a quarter of it in hundredths. FatigueFactorInv is the
    // current stamina.
    SFix FatigueFactorInvMax = 1;
    SFix FatigueFactorInvHalfMaxEx = 50;
    SFix FatigueFactorInvOneFourthMaxEx = 25;
    SFix FatigueFactorInvMaxEx = 100;

    // Result of the match
    float Socre = 0;
    bool MVP = false;
    uint64_t ActiveMatchTimeStamp = 0; ///< match time in ms at which he came on, plus 1; 0 if he hasn't

    // Attributes. `origValue` means the base value, without the temporary bonuses of the match. The base values of
    // green attributes are stored in hundredths, those of percentages in ten-thousandths: the getter converts them, the
    // setter takes them as stored. An invalid attribute reads as 0 and is never written.
    SFix GetStat(PlayerStat stat, bool origValue) const;
    void SetStat(PlayerStat stat, SFix value, bool origValue);
    SFix GetGreenStat(StatKind stat, bool origValue) const;
    void SetGreenStat(StatKind stat, SFix value, bool origValue);
    SFix GetWhiteAddStat(PlayerStat stat) const;
    SFix GetGreenAddStat(StatKind stat) const;
    SFix GetFormationAddWhiteStat(PlayerStat stat) const;
    SFix GetFormationAddGreenStat(StatKind stat) const;
    static bool IsPercentageStat(StatKind stat);
    /// Overrides a special attribute (one after PropSize) for the rest of the match.
    void SetSpecialStat(PlayerStat stat, SFix value);
    void ClearAddStat();
    void CleanTeamBuff() { teamBuffStats = {}; }

    /// Applies the skill and the bonuses of the player's formation slot.
    void ActiveAddFormationValue(const FormationEntry& entry);
    /// Adds a bonus if the player's club is the one that the user supports, or belongs to the same league.
    void ActiveAddSupportClubValue(int32_t supportClubID);

    /// Recalculates the maximum stamina. Outside of a running match the player also regains all of it.
    void CalculateFatigue();
    float GetFatigues() const { return SFix::ToFloat(FatigueFactorInv); }
    int32_t GetMaxStamina() const;

    /// Books the player. His second yellow card becomes a red one.
    void GiveYellowCard();
    void GiveRedCard() { ++RedCards; }
    void SendOffPlayer() { SendOff = true; }
    void SetInjuryState(int32_t injury) { InjuryState = injury; }
    void SetSwitchState(int32_t state) { SwitchState = state; }
    void SetFormationRole(int32_t role) { FormationRole = role; }
    void SetSkillID(int32_t skillID) { SkillID = skillID; }

    void AddGoalCount(uint64_t time)
    {
        ++GoalCount;
        LastGoalTime = time;
    }
    void AddGoalCountEx(int32_t time) { AddGoalCount(static_cast<uint64_t>(int64_t{time})); }
    void AddOwnGoalCount() { ++OwnGoalCount; }
    void AddPass(int32_t count) { Passs += count; }
    void AddPassSuccess(int32_t count) { PassSuccess += count; }
    void AddPassFails() { ++PassFails; }
    void AddDribble(int32_t count) { Dribble += count; }
    void AddDribbleSuccess(int32_t count) { DribbleSuccess += count; }
    void AddShot(int32_t count) { Shots += count; }
    void AddShotForGoal(int32_t count) { ShotsForGoal += count; }
    void AddFoul(int32_t count) { Fouls += count; }
    void AddOffSide(int32_t count)
    {
        Offsides += count;
        Fouls += count;
    }
    void AddCorners(int32_t count) { Corners += count; }
    void AddFreekicks(int32_t count) { Freekicks += count; }
    void AddAssists() { ++Assists; }
    void AddSteals() { ++Steals; }
    void AddSaves(int32_t count) { Saves += count; }
    void AddSaveFails() { ++SaveFails; }
    void AddLoseGoal() { ++LoseGoalCount; }
    void AddLoseGoalGK() { ++LoseGoalCountGK; }
    void SetScore(float score) { Socre = score; }
    void SetMvp() { MVP = true; }
    void ResetMVP() { MVP = false; }
    void SetActiveMatchTimeStamp(uint64_t stamp) { ActiveMatchTimeStamp = stamp + 1; }
    /// Calculates how long the player was on the pitch, unless that has been done already.
    void CalculatePlayerMinutes(uint64_t matchEndTime);
    void SetMinutes(uint32_t value) { Minutes = value; }

    /// Compares for sorting by line-up order, then by descending power. Returns -1, 0 or 1.
    int32_t CompareTo(const PlayerData& other) const;
    /// Returns -1 if the player has no club.
    int32_t GetLeagueID() const;
    /// Returns the UI address of the player's portrait, or an empty text if he has none.
    std::string GetHeadIcon() const;

    /// Prepares the player for another match. Cards, injury and some of the counters are kept.
    void Reset() override;

    // Snapshots of the PlayerMatchCounters, as in Rollback
    void TakeSnap();
    void RestoreSnap(bool front);
    void DiscardSnap(bool front);
    void ResetSnap();

private:
    /// Adds a bonus to the attribute that the configuration lists under a property id.
    void AddWhiteProperty(int32_t id, int32_t value);
    void AddGreenProperty(int32_t id, int32_t value);

    WhiteStats whiteStats = {};
    GreenStats greenStats = {};
    WhiteStats whiteAddFormationStats = {}; ///< from the formation slot and the supported club
    GreenStats greenAddFormationStats = {};
    GreenStats teamBuffStats = {};

    SnapRing<PlayerMatchCounters> snaps;
};

} // namespace drevan
