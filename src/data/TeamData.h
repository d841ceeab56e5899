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
    int32_t SPTactic = 0; ///< his special tactic

    /// Coaches have no order.
    int32_t CompareTo(const CoachData&) const { return 0; }
};

/// What a match changes about a team: all of its data that a rollback brings back.
struct TeamDataLists {
    // One entry for each goal
    std::vector<int32_t> GoalPlayerID;
    std::vector<std::string> GoalPlayName; ///< as shown
    std::vector<std::string> GoalTime;     ///< the minute as shown
    uint64_t LastGoalTime = 0;             ///< ms of playing time

    int32_t Cards = 0;
    int32_t UseSkillTimes = 0;
    int32_t freekicks = 0, corners = 0; ///< the side's counts when one was last credited to a taker

    int32_t pauseApply = 0;         ///< above 0 a pause was asked for
    int32_t pauseApplysHistory = 0; ///< pauses that the side has had, or all when there are no more
    uint64_t lastPauseBegun = 0;    ///< when the last granted pause began

    friend bool operator==(const TeamDataLists&, const TeamDataLists&) = default;
};

/// One side for one match: its players, coaches, formation, tactic and shirts, and what it does in the match. The
/// scripts hand it over, and read after the match how it did.
class TeamData : public TeamDataLists, public std::enable_shared_from_this<TeamData> {
public:
    TeamData();
    explicit TeamData(int32_t teamDatabaseID);
    explicit TeamData(const script::Table& data);
    /// A team of its own with all that this one has now.
    std::shared_ptr<TeamData> Copy() const;

    /// The scripts have changed the team, so that it must be fetched again.
    bool IsDirty = true;

    std::string Name;
    int32_t DatabaseID = 0; ///< 0 for no team
    int32_t Icon = 0;       ///< its crest, a row of UserPic
    int32_t TeamPower = 0;
    int32_t TeamPowerServerInGame = -1; ///< as the server has it; -1 when unknown
    SFix teamChemistry;
    std::vector<int32_t> ActivateClubTitle; ///< its honours, rows of ClubHonour
    std::string Wings;                      ///< the wings that some skills show

    // The shirts. They and their numbers have the colours of a row of TeamShirt.
    std::vector<int32_t> ShirtIDPool; ///< the first is worn unless it looks like that of the other side
    int32_t ShirtID = 0;
    engine::Colour ShirtColor;
    std::string Shirt, KeeperShirt;
    engine::Colour ShirtNoColor, ShortNoColor, KeeperShirtNoColor, KeeperShortNoColor;

    // Players by their DatabaseID
    int32_t LeaderDatabaseID = 0;
    int32_t PenaltyPlayerDatabaseID = 0;
    int32_t FreeKickPlayerDatabaseID = 0;
    int32_t LeftCornerPlayerDatabaseID = 0;
    int32_t RightCornerPlayerDatabaseID = 0;

    std::array<int16_t, 6> perks = {};       ///< groups of tactic routines
    std::array<int32_t, 5> onlineCoach = {}; ///< the coach who brings routines of his own comes first
    std::map<int32_t, std::shared_ptr<CoachTacticRoutineInfo>> CoachTacticRoutine;

    // The best player after the match
    int32_t MvpType = 0; ///< 1 when there is one
    int32_t MvpIndex = 0, MvpPower = 0;
    float MvpScore = 0;

    // The pause that was granted from outside the match: no rollback takes it back.
    uint64_t PauseApplyEffectTimems = 0; ///< when it begins; 0 for none
    int32_t PauseApplyType = 0;

    // Tactic
    void ChangeTactic(int32_t tactic);
    int32_t TacticsType() const { return tacticsType[0]; } ///< a row of TeamTactic
    const TeamTactics& GetTactics() const { return tactics; }

    // Looks
    void SetTeamName(const std::string& name) { Name = name; }
    void SetTeamIconId(const std::string& id);
    /// Takes over the shirts and puts on the first. Fewer than three ids change nothing.
    void SetTeamShirtPool(const std::vector<int32_t>& pool);
    void SetTeamShirtData(int32_t shirtID);
    /// Where the user interface finds the crest.
    std::string GetTeamLogo() const;
    bool CheckClubTitleActive(int32_t id) const;
    /// The effect of the highest title that the team has; empty without one.
    std::string GetClubTitleEffect() const;

    // Formation: eleven slots, the n-th for the n-th player. A number that is no slot gives none.
    const std::shared_ptr<FormationEntry>& GetFormationEntry(int32_t slot) const;
    void SetFormationEntry(int32_t slot, const FormationEntry& entry);
    std::vector<int32_t> GetRoleDefineIds(PlayerRoleDefine line) const;
    /// Moves field players apart whose slots are too close to each other.
    void ChangePos();

    // Players, in the order of the line-up. Null when there is none that fits.
    const std::vector<std::shared_ptr<PlayerData>>& GetPlayers() const { return playerData; }
    int32_t GetPlayerNum() const { return static_cast<int32_t>(playerData.size()); }
    PlayerData* GetPlayerData(int32_t index) const;
    PlayerData* GetPlayerDataByDatabaseID(int32_t id, bool logError) const;
    /// The strongest who is on the pitch and plays another role; the first of all when there is none.
    PlayerData* GetMaxPowerPlayer(int32_t otherThanRole) const;
    /// The id of the strongest other player on the pitch, whatever the role; 0 for none.
    int32_t GetMaxPowerPlayer(PlayerRole role, int32_t otherThanPlayer) const;
    /// Type 1 is the list of players. Others are of no list here: the player only notes that he was moved.
    void SwitchPlayers(int32_t index1, int32_t type1, int32_t index2, int32_t type2);
    /// Lets two players of the list change places.
    void SwapPlayers(int32_t databaseId1, int32_t databaseId2);
    const CoachData* GetCoachData(int32_t coachID) const;

    // What happens in the match
    void AddGoal(int32_t playerID, const std::string& playerName, uint64_t time, int32_t minute, bool isOwnGoal);
    void AddLoseGoal();
    /// Credits the player with a free kick or corner when the side has more of them than were credited before.
    void AddFreeKickOrCorner(PlayerData& taker, int32_t matchFreeKicks, int32_t matchCorners);
    void AddCards() { ++Cards; }
    void AddUseSkillTimes() { ++UseSkillTimes; }
    void SetPauseApplyCount(int32_t count) { pauseApply = count; }
    /// 1 when a pause was asked for, which is then used up.
    int32_t GetPauseApplyCount();
    /// Whether the side may ask for a pause: 1 yes, 0 no, 2 it already has.
    int32_t GetPauseApplyType(bool special) const;
    /// From now on there are none.
    void EndPauses();
    void SetPauseApplyData(uint64_t time, int32_t type);
    /// True once for each granted pause, when its time has come.
    bool BeginPause(uint64_t now);
    /// Whether one has been granted, which somebody else begins then.
    bool TakeGrantedPause() { return std::exchange(PauseApplyEffectTimems, 0) != 0; }

    /// Rates the players and finds the best. The result is that of this side: 0 won, 1 lost, 2 a draw.
    void GameOver(int32_t result, uint64_t matchEndTime);
    void GiveMvp();
    void ReSetMvp();

    /// Makes the team and its players ready for another match.
    void Reset();

    void TakeSnap();
    void RestoreSnap(bool front);
    void DiscardSnap(bool front);
    void ResetSnap();

private:
    void InitTactics();
    /// The slot that the n-th player plays; null when there is none.
    const FormationEntry* SlotOf(size_t player) const;
    /// Of those on the pitch who fit; null when nobody of them has any power.
    PlayerData* Strongest(auto&& fits) const;

    static constexpr int32_t kMostPauses = 3;

    std::vector<CoachData> coachData;
    std::vector<std::shared_ptr<PlayerData>> playerData;
    std::array<std::shared_ptr<FormationEntry>, 11> formation;
    std::array<int32_t, 2> tacticsType = {};
    TeamTactics tactics;

    SnapRing<TeamDataLists> snaps;
};

} // namespace drevan
