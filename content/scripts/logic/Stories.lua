-- The matches of the demonstration's story, as MatchSetting.InitMatchBG takes them. src/data/StoryMatchDefine.h
-- explains the fields, src/match/StoryMatchDirector.cpp the conditions and their parameters.

return {
    -- One goal behind, with a free kick for the hero: score before minute 80, and take the lead. After minute 70 the rest
    -- may be skipped.
    {
        ID = 1, StartTime = {46, 0, 5, 99, 20, 5}, InitScore = {0, 1}, NPCGoalScorer = {21}, NPCGoalTime = {30},
        Task_1 = 7, Task_2 = 1, GoldTaskIcon = 1, FinishCondition = 1, FinishParameter = {1, 0},
        BackCondition = 1, BackParameter = {80, 3, 1, 0}, SkipCondition = 2, SkipParameter = {70}, ReduceDifficulty = true,
    },
}
