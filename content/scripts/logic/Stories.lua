-- The matches of the demonstration's story, as MatchSetting.InitMatchBG takes them. src/data/StoryMatchDefine.h
-- explains the fields. StartTime holds StartMinute, StartSide, StartSetPiece, StartBallHolder and, if there is one, the
-- FreeKickSpot. Task_1, Task_2 and Task_3 are rows of RPMatchTask.
--
-- These are the conditions with their parameters. A test is a comparison (1 above, 2 equal to, 3 below) and a number;
-- goals are those of the team (0) or of the hero (1).
--   FinishCondition  1 {test} of the user's lead, 2 the first attack is over, 3 {test} of the hero's goals
--   BackCondition    1 {minute, test, goals} from that minute on, 2 {test, goals} when the first attack is over,
--                    3 {minute, test, goals} from whichever comes first
--   SkipCondition    1 {test} of the user's lead, 2 {minute} has been reached, 3 all tasks are done

return {
    -- One goal behind, with a free kick for the hero: score before minute 80, and take the lead. After minute 70 the rest
    -- may be skipped.
    {
        ID = 1, StartTime = {46, 0, 5, 99, 20, 5}, InitScore = {0, 1}, NPCGoalScorer = {21}, NPCGoalTime = {30},
        Task_1 = 7, Task_2 = 1, GoldTaskIcon = 1, FinishCondition = 1, FinishParameter = {1, 0},
        BackCondition = 1, BackParameter = {80, 3, 1, 0}, SkipCondition = 2, SkipParameter = {70}, ReduceDifficulty = true,
    },
}
