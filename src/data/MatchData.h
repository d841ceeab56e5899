#pragma once

#include "data/MatchSetting.h"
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
    // Who has the ball, in ms
    std::array<uint64_t, 2> possessionMs = {}, roundMarkMs = {};
    BySide roundPossessionMs = {}, roundTouchPossessionMs = {};
    BySide attackRounds = {};
    SFix momentum; ///< of the last minute: -60 when side 0 had the ball all the time, 60 for side 1

    // The damage of a match that is scored by it
    int32_t hitCount = 0;
    SFix maxDamage, totalDamage;
};

enum class DamageCategory { Shot = 0, Dribble = 1, Pass = 2, Defense = 3, AllDamage = 4 };

/// The statistics and the result of a match, with both teams. Scripts make it and read it afterwards.
class MatchData : public Rollback<MatchStats> {
public:
    MatchData(int32_t homeTeamId, int32_t awayTeamId);
    MatchData(std::shared_ptr<TeamData> home, std::shared_ptr<TeamData> away) : teams{std::move(home), std::move(away)}
    {
    }

    const std::shared_ptr<TeamData>& GetTeamData(int32_t side) const { return teams[side]; }
    int32_t GetGoalCount(int32_t side) const { return state.goals[side]; }

    /// Settles whether the side's latest shot was on goal. Gives false when it was settled before.
    bool ShotForGoalJudge(int32_t side, bool onGoal);

private:
    std::array<std::shared_ptr<TeamData>, 2> teams;
};

} // namespace drevan
