#pragma once

#include "data/MatchEnums.h"
#include "data/TeamData.h"
#include "math/Rollback.h"

namespace drevan {

/// The statistics of a match. Arrays hold one value per side.
struct MatchStats {
    using BySide = std::array<int32_t, 2>;

    BySide goals = {}, assists = {};
    BySide pass = {}, passSuccess = {}, passFails = {}, steals = {};
    BySide shots = {}, shotsForGoal = {}, shotsJudged = {};
    BySide fouls = {}, offsides = {}, corners = {}, freekicks = {};

    // Possession in ms. A side's round value rises while it has the ball and falls while the other side has it. Its
    // mark is the possession that it had when it last lost the ball.
    std::array<uint64_t, 2> possessionMs = {}, roundMarkMs = {};
    BySide roundPossessionMs = {}, roundTouchPossessionMs = {};
    BySide attackRounds = {}; ///< how often a side has had the ball for at least 2 s
    SFix momentum; ///< falls by 1 per second while side 0 has the ball and rises while side 1 has it, from -60 to 60

    // For matches that are scored by damage
    int32_t hitCount = 0;
    SFix maxDamage, totalDamage;
};

enum class DamageCategory { Shot = 0, Dribble = 1, Pass = 2, Defense = 3, AllDamage = 4 };

/// The statistics and the result of a match, with both teams. It doesn't follow the match itself: callers report what
/// happens. A report for a side other than 0 or 1 is ignored and logged as an error.
class MatchData : public Rollback<MatchStats> {
public:
    MatchData(int32_t homeTeamId, int32_t awayTeamId);
    MatchData(std::shared_ptr<TeamData> home, std::shared_ptr<TeamData> away);

    const std::shared_ptr<TeamData>& GetTeamData(int32_t side) const { return teams[side == 1]; }
    void SetTeamData(int32_t side, std::shared_ptr<TeamData> team);
    /// Saves copies of both teams before the match changes them.
    void SaveTeams();
    /// Restores a team from the copy that SaveTeams made.
    void RestoreTeam(int32_t side);

    // Events
    void AddGoalCount(int32_t side);
    void SetGoalCount(int32_t side, int32_t goals);
    void AddAssists(int32_t side) { Count(&MatchStats::assists, side); }
    void AddPass(int32_t side) { Count(&MatchStats::pass, side); }
    void AddPassSuccess(int32_t side) { Count(&MatchStats::passSuccess, side); }
    void AddPassFails(int32_t side, PlayerData& player);
    void AddSteals(int32_t side) { Count(&MatchStats::steals, side); }
    void AddShot(int32_t side) { Count(&MatchStats::shots, side); }
    void AddShotForGoal(int32_t side) { Count(&MatchStats::shotsForGoal, side); }
    void AddFoul(int32_t side) { Count(&MatchStats::fouls, side); }
    void AddOffSide(int32_t side);
    void AddCorners(int32_t side) { Count(&MatchStats::corners, side); }
    void AddFreekicks(int32_t side) { Count(&MatchStats::freekicks, side); }
    void AddFreeKickOrCorner(int32_t side, PlayerData& taker);
    /// Counts a tick in which the side had the ball. `touchedLast` tells whether it was also the last side to touch it.
    void AddPossessionTime_10ms(int32_t side, bool touchedLast);
    void AddPossessionTime_ms(int32_t side, uint64_t ms);
    /// Judges the side's shots since the last call. If there was one and `onGoal` is set, counts a shot on target and
    /// returns true.
    bool ShotForGoalJudge(int32_t side, bool onGoal);
    /// Counts damage if the match is scored by this kind. Returns false if it isn't.
    bool AddScoreDamage(DamageCategory kind, SFix damage);

    // Statistics
    int32_t GetGoalCount(int32_t side) const { return state.goals[side == 1]; }
    int32_t GetAttackRounds(int32_t side) const { return state.attackRounds[side == 1]; }
    /// Returns the momentum as a number from 0, if side 0 has dominated, to 1, if side 1 has.
    SFix GetPossessionFactor_60seconds() const { return state.momentum / 120 + SFix::kHalf; }
    int32_t GetTeamPossessionPercent(int32_t side) const;

    // End of the match
    /// The match time at which scripts want the match to end early, or 0 if they don't.
    uint64_t matchEndTimems = 0;
    MatchEndType matchEndType = MatchEndType::Pause;
    void SetMatchEndTime(uint32_t time, int32_t type);
    /// Has the scripts simulate the rest of a match that ends early, at the given minute of the match clock.
    static void SimGameData(int32_t minute);
    /// Determines the winner and the best player, and reports the result to the scripts. `side` is the side of this
    /// device's user; `type` tells whether the user or the rival ended the match.
    void GameOver(int32_t side, MatchEndType type, uint64_t time);
    bool SendResultToLua = true;
    std::array<bool, 3> TasksDone = {}; ///< tasks that the user has completed in a story match
    /// Determines and reports the result again, with the arguments of the last GameOver.
    void ReGameOver();
    int32_t WinTeamID = -1; ///< the side that won, in spite of the name; -1 before the end, 2 for a draw
    int32_t MVPSideID = -1; ///< the side of the best player; -1 before the end
    std::vector<int32_t> FakeTeamPossessionPercent{0, 0}, FakeTeamPassPercent{0, 0}; ///< used by scripts only

    /// Clears the statistics and the result. With `newAwayTeam` side 1 gets an empty team; otherwise both teams are
    /// restored to their state before the match.
    void Reset(bool newAwayTeam);
    /// Resets the momentum and the round values of possession, for a set piece.
    void ResetSituation();
    /// Gives the side 2 s of possession, for the start of a recorded situation in which it has the ball.
    void ResetForRecording(int32_t side);

private:
    struct EndRecord {
        int32_t side = 0;
        MatchEndType type = MatchEndType::None;
        uint64_t time = 0;
    };

    static bool IsSide(int32_t side);
    void Count(MatchStats::BySide MatchStats::*counter, int32_t side, int32_t amount = 1);
    void ReportResult() const;

    std::array<std::shared_ptr<TeamData>, 2> teams;
    std::array<std::shared_ptr<const TeamData>, 2> teamsBefore; ///< copies made by SaveTeams, or null
    EndRecord end;
};

} // namespace drevan
