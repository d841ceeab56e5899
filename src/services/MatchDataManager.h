#pragma once

#include "data/MatchData.h"
#include "services/Base.h"

namespace drevan {

struct MatchContent;

/// Keeps the data of the match that is played or comes next. The scripts hand both teams over here, and read after the
/// match how they did. What needs a match, a team or a player that isn't there does nothing but log it.
class MatchDataManager : public Manager {
public:
    MatchDataManager();
    ~MatchDataManager() override;

    /// What all matches need to move bodies, read when it is first asked for. Null, with an error line, when it can't
    /// be.
    const MatchContent* Content();
    /// The next one is read anew. No match may use it any more.
    void ForgetContent();
    /// Until the next hand-over no tick changes it.
    const std::shared_ptr<drevan::MatchData>& MatchData() const;
    /// Whether there is that, and on both sides somebody in the line-up. If not, an error line says so.
    bool CanPlay();

    // Before and after a match
    void InitMatchTeamData(const script::Table& myTeam, const script::Table& otherTeam);
    void InitMatchData();
    void UnloadData();
    /// Keeps the user's team, on side 0, as it was handed over.
    void ResetMatchData();
    void ResetDefaultTeamData();

    // Teams
    int32_t GetMySideID() const { return mySideID; }
    std::shared_ptr<TeamData> GetTeamData(int32_t side) const;
    int32_t GetTeamID(int32_t side) const;
    void ChangeTeamID(int32_t id, int32_t side);
    void ChangeTeamData(const script::Table& team);
    void CheckTeamData();
    void ChangeTeamShirt(const std::vector<int32_t>& pool, int32_t side);
    /// Lets the sides wear shirts that can be told apart.
    void InitTeamColor();
    void SwitchPlayersIndex(int32_t side, int32_t index1, int32_t type1, int32_t index2, int32_t type2);
    void SwitchPlayers(int32_t side, int32_t databaseID1, int32_t databaseID2);

    // What people read
    /// Twelve texts, for either side: possession, shots, fouls, corners, free kicks, passes that arrived.
    std::vector<std::string> GetMatchEndTeamStatistical() const;
    static std::vector<std::string> GetMatchEndTeamStatistical(const drevan::MatchData& data);
    uint32_t GetMatchActualTimeMs() const;
    std::string GetFormatMatchTimeMs() const;
    std::string GetUserTeamName() const;
    std::string GetTeamLogoUrl(int32_t icon) const;
    std::map<std::string, std::string> GetBattleHeadAtlas(const std::map<std::string, std::string>& atlases) const;

    struct Shirts {
        int32_t own = 1, other = 3;
    };
    static Shirts CalculateTeamShirtType(const std::vector<int32_t>& own, const std::vector<int32_t>& other);

private:
    std::unique_ptr<const MatchContent> content;
    std::shared_ptr<drevan::MatchData> matchData;
    int32_t mySideID = 0;
};

} // namespace drevan
