#pragma once

#include "data/MatchWords.h"
#include "data/TeamData.h"
#include "math/Rollback.h"

namespace drevan {

/// What a match counts, by side.
struct MatchStats {
    using BySide = std::array<int32_t, 2>;

    BySide goals = {}, assists = {};
    BySide pass = {}, passSuccess = {}, passFails = {}, steals = {};
    BySide shots = {}, shotsForGoal = {}, shotsJudged = {};
    BySide fouls = {}, offsides = {}, corners = {}, freekicks = {};

    // Who has the ball, in ms. A side's round counts up while it has the ball and down while the other has it.
    std::array<uint64_t, 2> possessionMs = {}, roundMarkMs = {};
    BySide roundPossessionMs = {}, roundTouchPossessionMs = {};
    BySide attackRounds = {};
    SFix momentum; ///< of the last minute: -60 when side 0 had the ball all the time, 60 for side 1

    // The damage in a match that is scored by it
    int32_t hitCount = 0;
    SFix maxDamage, totalDamage;
};

enum class DamageCategory { Shot = 0, Dribble = 1, Pass = 2, Defense = 3, AllDamage = 4 };

/// The statistics and the result of a match, with both teams. It is told what happens and knows no match. A side that
/// is neither 0 nor 1 changes nothing but the log.
class MatchData : public Rollback<MatchStats> {
public:
    MatchData(int32_t homeTeamId, int32_t awayTeamId);
    MatchData(std::shared_ptr<TeamData> home, std::shared_ptr<TeamData> away);

    const std::shared_ptr<TeamData>& GetTeamData(int32_t side) const { return teams[side == 1]; }
    void SetTeamData(int32_t side, std::shared_ptr<TeamData> team);
    /// Remembers both teams as they are before a match changes them.
    void KeepTeams();
    /// Makes a team as it was before the match.
    void GiveTeamBack(int32_t side);

    // What happens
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
    /// A tick in which the side had the ball; `touchedLast` when it was also the last to touch it.
    void AddPossessionTime_10ms(int32_t side, bool touchedLast);
    void AddPossessionTime_ms(int32_t side, uint64_t ms);
    /// Whether the shots since the last question were on goal; then they are counted.
    bool ShotForGoalJudge(int32_t side, bool onGoal);
    /// Counts damage when the match is scored by that kind; false when it isn't.
    bool AddScoreDamage(DamageCategory kind, SFix damage);

    // What was counted
    int32_t GetGoalCount(int32_t side) const { return state.goals[side == 1]; }
    int32_t GetAttackRounds(int32_t side) const { return state.attackRounds[side == 1]; }
    /// From 0, when side 0 has had the ball for the whole last minute, to 1.
    SFix GetPossessionFactor_60seconds() const { return state.momentum / 120 + SFix::kHalf; }
    int32_t GetTeamPossessionPercent(int32_t side) const;

    // The end
    /// When the match shall end for a reason from outside; 0 for never.
    uint64_t matchEndTimems = 0;
    MatchEndType matchEndType = MatchEndType::Pause;
    void SetMatchEndTime(uint32_t time, int32_t type);
    /// Lets the scripts make up what would have happened in the rest of a match that ends at that shown minute.
    static void SimGameData(int32_t minute);
    /// Decides who has won, and the best player, and tells the scripts that wait for it. The side is the one whose user
    /// ended it, or whose rival did.
    void GameOver(int32_t side, MatchEndType type, uint64_t time);
    bool SendResultToLua = true;
    std::array<bool, 3> TasksDone = {}; ///< what the user of a story has achieved
    /// The same once more.
    void ReGameOver();
    int32_t WinTeamID = -1; ///< 2 for a draw
    int32_t MVPSideID = -1;
    std::vector<int32_t> FakeTeamPossessionPercent{0, 0}, FakeTeamPassPercent{0, 0}; ///< by scripts, for scripts

    /// Forgets the match. Side 1 gets an empty team, or both have theirs as they were before it.
    void Reset(bool newAwayTeam);
    void ResetSituation();
    void ResetForRecording(int32_t side);

private:
    struct EndRecord {
        int32_t side = 0;
        MatchEndType type = MatchEndType::None;
        uint64_t time = 0;
    };

    static bool IsSide(int32_t side);
    void Count(MatchStats::BySide MatchStats::*counter, int32_t side, int32_t more = 1);
    void ReportResult() const;

    std::array<std::shared_ptr<TeamData>, 2> teams;
    std::array<std::shared_ptr<const TeamData>, 2> teamsBefore; ///< the match; null when it hasn't changed them
    EndRecord end;
};

} // namespace drevan
