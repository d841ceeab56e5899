#pragma once

#include "data/MatchData.h"
#include "services/Base.h"

namespace drevan {

struct MatchContent;

/// Holds the data of the current or next match. The scripts hand over both teams here and read the results after the
/// match. If the match, team or player that a function needs doesn't exist, the function only logs that.
class MatchDataManager : public Manager {
public:
    MatchDataManager();
    ~MatchDataManager() override;

    /// The rig and clips that all matches need, which are read when they are first asked for. Null, with a logged
    /// error, if they can't be read.
    const MatchContent* Content();
    /// Discards the content, so that it is read again when it is needed. No match may still be using it.
    void ForgetContent();
    /// Waits for the running ticks and returns the match data, which no tick changes before the next hand-over.
    const std::shared_ptr<drevan::MatchData>& MatchData() const;
    /// Returns whether a match can be played: it needs the content, match data and a line-up on both sides. If one is
    /// missing, an error is logged.
    bool CanPlay();

    // Before and after a match
    void InitMatchTeamData(const script::Table& myTeam, const script::Table& otherTeam);
    void InitMatchData();
    void UnloadData();
    /// Resets everything except the user's team, which moves to side 0 and returns to its state from before the match.
    void ResetMatchData();
    /// Replaces both teams by empty ones with the same ids and names.
    void ResetDefaultTeamData();

    // Teams
    int32_t GetMySideID() const { return mySideID; }
    std::shared_ptr<TeamData> GetTeamData(int32_t side) const;
    int32_t GetTeamID(int32_t side) const;
    void ChangeTeamID(int32_t id, int32_t side);
    void ChangeTeamData(const script::Table& team);
    /// Has the scripts fetch the user's team again if it isn't on side 0 or has changed.
    void CheckTeamData();
    void ChangeTeamShirt(const std::vector<int32_t>& pool, int32_t side);
    /// Chooses shirts that can be told apart for the two sides.
    void InitTeamColor();
    /// See TeamData::SwitchPlayers.
    void SwitchPlayersIndex(int32_t side, int32_t index1, int32_t type1, int32_t index2, int32_t type2);
    void SwitchPlayers(int32_t side, int32_t databaseID1, int32_t databaseID2);

    // Texts for the user
    /// Returns twelve texts, two (for the two sides) for each of these: possession, shots (on target), fouls
    /// (offsides), corners, free kicks, pass accuracy.
    std::vector<std::string> GetMatchEndTeamStatistical() const;
    static std::vector<std::string> GetMatchEndTeamStatistical(const drevan::MatchData& data);
    /// Returns the simulated time of the match in ms, or 0 if there is no match.
    uint32_t GetMatchActualTimeMs() const;
    /// Returns the match clock, such as "67:30"; "90:00" if there is no match or it ended early.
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
