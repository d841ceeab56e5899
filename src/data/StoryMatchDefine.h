#pragma once

#include "data/ConfigRows.h"

namespace drevan {

namespace script {
class Table;
}

/// A match of a story, as the scripts define it: where it starts, what it asks of the user, and when it ends.
struct StoryMatchDefine {
    static constexpr int32_t kHeroId = 1000; ///< the DatabaseID of the footballer whom the stories are about

    explicit StoryMatchDefine(const script::Table& data);

    int32_t ID = 0, PCTeam = 0, NPCTeam = 0, Host = 0, EventType = 0, StoryID = 0;
    int32_t Difficult = 0;
    int32_t EndTime = 0; ///< shown minute; 0 for the normal length

    // What has happened before. Goals are listed by scorer, from 1 in the player list or 99 for the hero, and minute.
    std::vector<int32_t> InitScore = {0, 0}; ///< by side
    std::vector<int32_t> PCGoalScorer = {0, 0}, PCGoalTime = {0, 0};
    std::vector<int32_t> NPCGoalScorer = {0, 0}, NPCGoalTime = {0, 0};

    // How play starts
    int32_t StartMinute = 0;
    int32_t StartSide = -1;      ///< 0 the user's, 1 the other; -1 follows from the minute
    int32_t StartSetPiece = 1;   ///< 1 kick-off, 2 throw-in, 3 corner, 4 penalty, 5 free kick, 6 goal kick
    int32_t StartBallHolder = 0; ///< from 1 in the player list, 99 for the hero, 0 for none
    std::vector<int32_t>
        FreeKickSpot; ///< metres from the centre spot toward the goal that the user attacks, and across

    std::vector<Config::RPMatchTaskDefine> Tasks; ///< what is asked of the user
    int32_t GoldTaskIcon = 0;                     ///< above 0 a counter shows how many are done

    // When it ends, when it is lost, and when the user may skip the rest: a rule and its parameters
    int32_t FinishCondition = 0, BackCondition = 0, SkipCondition = 0;
    std::vector<int32_t> FinishParameter = {0, 0}, BackParameter = {0, 0}, SkipParameter = {0, 0};
    int32_t SkipType = 0;
    bool UseFunctionSkipMatch = false;
    bool TimeSkipMatchUnlocked = false;
    int32_t SkipMatchSeconds = 0; ///< shown

    bool ReduceDifficulty = false; ///< after a defeat
    bool BecomeEasy = false, BecomeHard = false;
    std::vector<int32_t> CoachOff = {0, 0}; ///< the first and the last shown minute without coach mode
};

} // namespace drevan
