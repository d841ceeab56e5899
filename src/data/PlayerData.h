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

/// A place for a technique.
struct TechSlotInfo {
    int32_t SlotType = 0, UnlockLevel = 0;
    bool Lock = false;
    std::shared_ptr<drevan::TechInfo> TechInfo; ///< none while the slot is empty
};

/// One footballer for one match: who he is, his attributes with all that a match adds to them, and what he does in it.
/// The scripts make him, and read after the match how he did. What a rollback brings back is in PlayerMatchCounters.
class PlayerData : public IsDirtyClass, public PlayerMatchCounters, public std::enable_shared_from_this<PlayerData> {
public:
    /// Just room for a player.
    PlayerData() = default;
    explicit PlayerData(int32_t id);
    explicit PlayerData(const script::Table& data);
    /// For scripts that pass all of his tables: only the id is taken from them.
    PlayerData(int32_t id, int32_t playerType, const script::Table& playerData, const script::Table& basicData);

    // Who he is
    int32_t DatabaseID = 0;
    std::string LastName;
    int32_t ClubID = 0; ///< -1 for none
    int32_t PlayerGroup = 0;
    int32_t Level = 0;
    int32_t RPPlayerID = 0; ///< in story matches; -1 or 0 for none
    std::string Number;     ///< on his shirt

    // How he looks
    SFix Height = 180; ///< cm
    int32_t Headnum = 0;
    std::string HeadMesh;
    int32_t BodyType = 0;
    engine::Colour Skincolor;
    std::string HeadIcon, HeadIconAtlas;
    static constexpr SFix kUsualHeight = 178; ///< cm
    /// Bodies differ a little less than their heights.
    SFix ShownHeight() const;

    // His card
    int32_t CardBG = 0;
    int32_t BaseStat = 0; ///< the rating that is shown
    std::array<int32_t, 3> PlayerDSP = {};
    int32_t PlayerStyle = 0;

    // His place in the team
    int32_t FormationOrder = 0;
    std::vector<int32_t> RoleList; ///< what he can play
    int32_t Currole = 0;           ///< what he plays (PlayerRole)
    std::string CurroleName;
    int32_t FormationRole = 0;
    int32_t AdaptValue = 0; ///< how well his role suits him
    int32_t Power = 0, BasicPower = 0;
    int32_t SwitchState = 0; ///< 2 when he was moved between line-up and bench

    // What he can do
    int32_t SkillID = 0;
    std::vector<int32_t> SubSkillID;
    int32_t InitTechID = 0, RestrainTechID = 0;
    std::array<std::shared_ptr<TechSlotInfo>, 6> TechSlotInfos;

    // The most stamina that he can have; FatigueFactorInv is what he has now.
    SFix FatigueFactorInvMax = 1;
    SFix FatigueFactorInvHalfMaxEx = 50;
    SFix FatigueFactorInvOneFourthMaxEx = 25;
    SFix FatigueFactorInvMaxEx = 100;

    // How he did
    float Socre = 0;
    bool MVP = false;
    uint64_t ActiveMatchTimeStamp = 0; ///< ms + 1 at which he came on; 0 for never

    // Attributes. The original value is the one without what a match has added for a time. Green ones are kept in
    // hundredths, those that are percentages in ten-thousandths, and read as what they stand for. An id that is no
    // attribute reads as 0 and isn't written.
    SFix GetStat(PlayerStat stat, bool origValue) const;
    void SetStat(PlayerStat stat, SFix value, bool origValue);
    SFix GetGreenStat(StatKind stat, bool origValue) const;
    void SetGreenStat(StatKind stat, SFix value, bool origValue);
    SFix GetWhiteAddStat(PlayerStat stat) const;
    SFix GetGreenAddStat(StatKind stat) const;
    SFix GetFormationAddWhiteStat(PlayerStat stat) const;
    SFix GetFormationAddGreenStat(StatKind stat) const;
    static bool IsPercentageStat(StatKind stat);
    /// Changes one of the attributes after PropSize for the rest of the match.
    void SetSpecialStat(PlayerStat stat, SFix value);
    void ClearAddStat();
    void CleanTeamBuff() { teamBuffStats = {}; }

    /// Gives him what his slot of the formation holds.
    void ActiveAddFormationValue(const FormationEntry& entry);
    /// A bonus when he plays for the club that the user supports, or in its league.
    void ActiveAddSupportClubValue(int32_t supportClubID);

    /// Finds the most stamina that he can have. Before the match he then has it all.
    void CalculateFatigue();
    float GetFatigues() const { return SFix::ToFloat(FatigueFactorInv); }
    int32_t GetMaxStamina() const;

    /// The second yellow card is a red one.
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
    /// Finds once how long he has played.
    void CalculatePlayerMinutes(uint64_t matchEndTime);
    void SetMinutes(uint32_t value) { Minutes = value; }

    /// -1, 0 or 1: by the order in the line-up, then the stronger one first.
    int32_t CompareTo(const PlayerData& other) const;
    /// -1 without a club.
    int32_t GetLeagueID() const;
    /// Where the user interface finds his picture; empty when he has none.
    std::string GetHeadIcon() const;

    /// Makes him ready for another match. His cards, his injury and some of the counters stay.
    void Reset() override;

    void TakeSnap();
    void RestoreSnap(bool front);
    void DiscardSnap(bool front);
    void ResetSnap();

private:
    /// Adds a bonus that the configuration names by its id.
    void AddWhiteProperty(int32_t id, int32_t value);
    void AddGreenProperty(int32_t id, int32_t value);

    WhiteStats whiteStats = {};
    GreenStats greenStats = {};
    WhiteStats whiteAddFormationStats = {}; ///< from his slot of the formation and the supported club
    GreenStats greenAddFormationStats = {};
    GreenStats teamBuffStats = {};

    SnapRing<PlayerMatchCounters> snaps;
};

} // namespace drevan
