/*
 * Builds the definition of a story match from a script's table. The constructor copies most fields
 * by name, splits the StartTime list into separate fields, replaces task ids by their config rows,
 * and asks the scripts whether the timed skip is unlocked.
 */
#include "data/StoryMatchDefine.h"

#include "data/ConfigMgr.h"
#include "data/ScriptFields.h"
#include "script/ScriptHost.h"

namespace drevan {

namespace {

bool IsFunctionUnlocked(int32_t function)
{
    // A call that returns nothing counts as locked.
    const auto results = script::ScriptHost::Call("Game.CheckClubTitleActive", {function});
    return !results.empty() && results[0].As<bool>();
}

} // namespace

StoryMatchDefine::StoryMatchDefine(const script::Table& data)
{
    const ScriptFields read(data, "Story match");
    const auto readList = [&](const char* key, std::vector<int32_t>& list) {
        read(key, list);
        // Replaces an empty list by two zeros, so that entries 0 and 1 exist. A list with a single
        // entry stays that short.
        if (list.empty()) list = {0, 0};
    };
    read("ID", ID);
    read("PCTeam", PCTeam);
    read("NPCTeam", NPCTeam);
    read("Host", Host);
    read("EventType", EventType);
    read("StoryID", StoryID);
    read("Difficult", Difficult);
    read("EndTime", EndTime);
    readList("InitScore", InitScore);
    readList("PCGoalScorer", PCGoalScorer);
    readList("PCGoalTime", PCGoalTime);
    readList("NPCGoalScorer", NPCGoalScorer);
    readList("NPCGoalTime", NPCGoalTime);
    read("GoldTaskIcon", GoldTaskIcon);
    read("FinishCondition", FinishCondition);
    readList("FinishParameter", FinishParameter);
    read("BackCondition", BackCondition);
    readList("BackParameter", BackParameter);
    read("SkipCondition", SkipCondition);
    readList("SkipParameter", SkipParameter);
    read("SkipType", SkipType);
    read("UseFunctionSkipMatch", UseFunctionSkipMatch);
    read("ReduceDifficulty", ReduceDifficulty);
    read("BecomeEasy", BecomeEasy);
    read("BecomeHard", BecomeHard);
    readList("CoachOff", CoachOff);

    std::vector<int32_t> start;
    read("StartTime", start);
    // The list {60, 0, 5, 7, 20, 10} means minute 60, the user's side, a free kick, player 7 and
    // the spot (20, 10). Fewer than four entries leave the defaults, and only exactly six set the
    // spot.
    if (start.size() >= 4) {
        StartMinute = start[0];
        StartSide = start[1];
        StartSetPiece = start[2];
        StartBallHolder = start[3];
    }
    if (start.size() == 6) FreeKickSpot = {start[4], start[5]};

    const auto tables = ConfigMgr::Instance().Table();
    // An id without a row is skipped, so Tasks may hold fewer than three entries.
    for (const char* key : {"Task_1", "Task_2", "Task_3"})
        if (const auto* row = tables->GetRPMatchTaskByID(data.Get<int32_t>(key))) Tasks.push_back(*row);
    TimeSkipMatchUnlocked = IsFunctionUnlocked(tables->Variables.FunctionSkipMatch);
    SkipMatchSeconds = tables->Variables.SkipMatch;
}

} // namespace drevan
