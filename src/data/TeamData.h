#pragma once

#include "data/CoachTacticRoutineInfo.h"
#include "data/FormationEntry.h"
#include "data/ParamTable.h"
#include "data/PlayerData.h"

#include <map>

namespace drevan {

struct CoachData {
    explicit CoachData(const script::Table& data);

    int32_t DatabaseID = 0;
    int32_t SPTactic = 0; ///< special tactic

    /// Always returns 0: coaches have no order.
    int32_t CompareTo(const CoachData&) const { return 0; }
};

/// The part of a team's data that changes during a match and that a rollback restores.
struct TeamDataLists {
    // One entry for each goal
    std::vector<int32_t> GoalPlayerID;
    std::vector<std::string> GoalPlayName; ///< displayed name of the scorer
    std::vector<std::string> GoalTime;     ///< minute on the match clock
    uint64_t LastGoalTime = 0;             ///< ms of playing time

    int32_t Cards = 0;
    int32_t UseSkillTimes = 0;
    int32_t freekicks = 0, corners = 0; ///< the team's totals when a taker was last credited

    int32_t pauseApply = 0;         ///< above 0 if a time-out has been requested
    int32_t pauseApplysHistory = 0; ///< time-outs that have been used; the maximum if no more are allowed
    uint64_t lastAnswerTime = 0;    ///< PauseApplyEffectTimems of the last answer that has taken effect

    friend bool operator==(const TeamDataLists&, const TeamDataLists&) = default;
};

/// A team's data for one match: players, coaches, formation, tactic, shirts and statistics. Scripts create it before
/// the match and read the statistics afterwards.
class TeamData : public TeamDataLists, public std::enable_shared_from_this<TeamData> {
public:
    TeamData();
    explicit TeamData(int32_t teamDatabaseID);
    explicit TeamData(const script::Table& data);
    /// Returns a copy with its own players and formation.
    std::shared_ptr<TeamData> Copy() const;

    /// Whether the team has changed and has to be fetched from the scripts again.
    bool IsDirty = true;

    std::string Name;
    int32_t DatabaseID = 0; ///< 0 for no team
    int32_t Icon = 0;       ///< the crest, a row of UserPic
    int32_t TeamPower = 0;
    int32_t TeamPowerServerInGame = -1; ///< the team's power according to the server; -1 if unknown
    SFix teamChemistry;
    std::vector<int32_t> ActivateClubTitle; ///< active honours, rows of ClubHonour
    std::string Wings;                      ///< the effect that some skills show as wings on a player's back

    // Shirts. The colours of shirts and numbers come from a row of TeamShirt.
    std::vector<int32_t> ShirtIDPool; ///< the first is worn unless it looks like the opponents'
    int32_t ShirtID = 0;
    engine::Colour ShirtColor;
    std::string Shirt, KeeperShirt;
    engine::Colour ShirtNoColor, ShortNoColor, KeeperShirtNoColor, KeeperShortNoColor;

    // Players with special duties, by DatabaseID
    int32_t LeaderDatabaseID = 0;
    int32_t PenaltyPlayerDatabaseID = 0;
    int32_t FreeKickPlayerDatabaseID = 0;
    int32_t LeftCornerPlayerDatabaseID = 0;
    int32_t RightCornerPlayerDatabaseID = 0;

    std::array<int16_t, 6> perks = {};       ///< selected groups of tactic routines
    std::array<int32_t, 5> onlineCoach = {}; ///< the first coach brings his own tactic routines
    std::map<int32_t, std::shared_ptr<CoachTacticRoutineInfo>> CoachTacticRoutine;

    // The best player, determined after the match
    int32_t MvpType = 0; ///< 1 if there is one
    int32_t MvpIndex = 0, MvpPower = 0;
    float MvpScore = 0;

    // The answer to the team's request for a time-out. The main thread sets it, so a rollback doesn't undo it.
    uint64_t PauseApplyEffectTimems = 0; ///< match time at which the answer takes effect; 0 if there is none
    int32_t PauseApplyType = 0;          ///< 1 if the time-out is granted

    // Tactic
    void ChangeTactic(int32_t tactic);
    int32_t TacticsType() const { return tacticsType[0]; } ///< a row of TeamTactic
    const TeamTactics& GetTactics() const { return tactics; }

    // Appearance
    void SetTeamName(const std::string& name) { Name = name; }
    void SetTeamIconId(const std::string& id);
    /// Sets the available shirts and puts on the first. Fewer than three ids are ignored.
    void SetTeamShirtPool(const std::vector<int32_t>& pool);
    void SetTeamShirtData(int32_t shirtID);
    /// Returns the UI address of the crest.
    std::string GetTeamLogo() const;
    bool CheckClubTitleActive(int32_t id) const;
    /// Returns the effect of the team's highest title, or an empty text if it has none.
    std::string GetClubTitleEffect() const;

    // Formation: eleven slots, the n-th for the n-th player. GetFormationEntry returns null for an invalid slot.
    const std::shared_ptr<FormationEntry>& GetFormationEntry(int32_t slot) const;
    void SetFormationEntry(int32_t slot, const FormationEntry& entry);
    std::vector<int32_t> GetRoleDefineIds(PlayerRoleDefine line) const;
    /// Moves the slots of outfield players apart if they are too close together.
    void ChangePos();

    // Players, in line-up order. Lookups return null if no player fits.
    const std::vector<std::shared_ptr<PlayerData>>& GetPlayers() const { return playerData; }
    int32_t GetPlayerNum() const { return static_cast<int32_t>(playerData.size()); }
    PlayerData* GetPlayerData(int32_t index) const;
    PlayerData* GetPlayerDataByDatabaseID(int32_t id, bool logError) const;
    /// Returns the strongest player with another role who hasn't been sent off, or the first player if there is none.
    PlayerData* GetMaxPowerPlayer(int32_t otherThanRole) const;
    /// Returns the DatabaseID of the strongest other player who hasn't been sent off, or 0. The role is ignored.
    int32_t GetMaxPowerPlayer(PlayerRole role, int32_t otherThanPlayer) const;
    /// Swaps two players of the list. Type 1 marks an index into this list; if only one of the players is in it, he
    /// isn't swapped but only marked as moved.
    void SwitchPlayers(int32_t index1, int32_t type1, int32_t index2, int32_t type2);
    /// Swaps two players of the list, given by their DatabaseIDs.
    void SwapPlayers(int32_t databaseId1, int32_t databaseId2);
    const CoachData* GetCoachData(int32_t coachID) const;

    // Events
    void AddGoal(int32_t playerID, const std::string& playerName, uint64_t time, int32_t minute, bool isOwnGoal);
    void AddLoseGoal();
    /// Credits the taker with a free kick or corner if the team's total has grown since the last credit.
    void AddFreeKickOrCorner(PlayerData& taker, int32_t matchFreeKicks, int32_t matchCorners);
    void AddCards() { ++Cards; }
    void AddUseSkillTimes() { ++UseSkillTimes; }
    void SetPauseApplyCount(int32_t count) { pauseApply = count; }
    /// Returns 1 if a time-out has been requested, and counts it as used.
    int32_t GetPauseApplyCount();
    /// Returns whether the team may request a time-out: 1 yes, 0 no, 2 already requested. `special` lifts the limit.
    int32_t GetPauseApplyType(bool special) const;
    /// Allows no further time-outs.
    void UseUpTimeouts();
    /// Stores the answer to a request: `type` 1 grants the time-out, and `time` is when the answer takes effect.
    void SetPauseApplyData(uint64_t time, int32_t type);
    /// Returns true once for each answer to a request, as soon as it takes effect.
    bool TakeDueTimeout(uint64_t now);
    /// Returns whether a time-out has been granted, and clears the answer. Only for matches with a rival, in which
    /// other answers aren't stored.
    bool TakeGrantedTimeout() { return std::exchange(PauseApplyEffectTimems, 0) != 0; }

    /// Rates the players and determines the best one. `result` is 0 if the team won, 1 if it lost and 2 for a draw.
    void GameOver(int32_t result, uint64_t matchEndTime);
    void GiveMvp();
    void ReSetMvp();

    /// Prepares the team and its players for another match.
    void Reset();

    // Snapshots of the TeamDataLists, as in Rollback
    void TakeSnap();
    void RestoreSnap(bool front);
    void DiscardSnap(bool front);
    void ResetSnap();

private:
    void InitTactics();
    /// Returns the formation slot of the n-th player, or null if he has none.
    const FormationEntry* SlotOf(size_t player) const;
    /// Returns the strongest player who meets the condition and hasn't been sent off, or null if none has any power.
    PlayerData* Strongest(auto&& fits) const;

    static constexpr int32_t kMaxTimeouts = 3;

    std::vector<CoachData> coachData;
    std::vector<std::shared_ptr<PlayerData>> playerData;
    std::array<std::shared_ptr<FormationEntry>, 11> formation;
    std::array<int32_t, 2> tacticsType = {}; ///< scripts pass two tactics, but only the first is used
    TeamTactics tactics;

    SnapRing<TeamDataLists> snaps;
};

} // namespace drevan
