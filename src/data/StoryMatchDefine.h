#pragma once

#include "data/ConfigRows.h"

namespace drevan {

namespace script {
class Table;
}

/// A story match, as scripts define it: the situation in which it starts, the user's tasks, and when it ends. In
/// the names, PC stands for the user's side and NPC for the opponents.
struct StoryMatchDefine {
    static constexpr int32_t kHeroId = 1000; ///< DatabaseID of the stories' main character

    explicit StoryMatchDefine(const script::Table& data);

    int32_t ID = 0, PCTeam = 0, NPCTeam = 0, Host = 0, EventType = 0, StoryID = 0;
    int32_t Difficult = 0;
    int32_t EndTime = 0; ///< minute on the match clock; 0 for the normal length

    // Score and goals at the start. Scorers are line-up numbers from 1 to 11 (12 to 22 mean the same players), or 99
    // for the hero. Times are minutes on the match clock.
    std::vector<int32_t> InitScore = {0, 0}; ///< by side
    std::vector<int32_t> PCGoalScorer = {0, 0}, PCGoalTime = {0, 0};
    std::vector<int32_t> NPCGoalScorer = {0, 0}, NPCGoalTime = {0, 0};

    // Situation at the start
    int32_t StartMinute = 0;
    int32_t StartSide = -1;      ///< 0 the user's team, 1 the opponents, -1 depending on the minute
    int32_t StartSetPiece = 1;   ///< 1 kick-off, 2 throw-in, 3 corner, 4 penalty, 5 free kick, 6 goal kick
    int32_t StartBallHolder = 0; ///< line-up number, as for the scorers; 0 for nobody
    /// Metres from the centre spot: towards the goal that the user attacks, and across the pitch.
    std::vector<int32_t> FreeKickSpot;

    std::vector<Config::RPMatchTaskDefine> Tasks; ///< the user's tasks
    int32_t GoldTaskIcon = 0; ///< number of the icon beside the count of completed tasks; 0 to hide both

    // Conditions under which the match ends, the user has failed, and the rest may be skipped, each with its parameters
    int32_t FinishCondition = 0, BackCondition = 0, SkipCondition = 0;
    std::vector<int32_t> FinishParameter = {0, 0}, BackParameter = {0, 0}, SkipParameter = {0, 0};
    int32_t SkipType = 0;               ///< passed on to the scripts when they simulate the rest
    bool UseFunctionSkipMatch = false;  ///< the rest may also be skipped after SkipMatchSeconds, if that is unlocked
    bool TimeSkipMatchUnlocked = false; ///< the user has unlocked that
    int32_t SkipMatchSeconds = 0;       ///< time on the match clock

    bool ReduceDifficulty = false;          ///< easier after a defeat
    bool BecomeEasy = false;                ///< easier while the user is behind
    bool BecomeHard = false;                ///< harder while the user is ahead
    std::vector<int32_t> CoachOff = {0, 0}; ///< first and last minute in which coach mode is unavailable
};

} // namespace drevan
