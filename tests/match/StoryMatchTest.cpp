#include "data/MatchData.h"
#include "data/StoryMatchDefine.h"
#include "match/PosedMatch.h"
#include "match/StoryMatchDirector.h"

using namespace drevan;

namespace {

/// The demonstration story. It begins with a free kick in minute 46 and the user one goal behind. The user has to take
/// the lead, and to score before minute 80.
class StoryMatchTest : public PosedMatch {
protected:
    StoryMatchTest()
    {
        state.Run("Game = {CheckClubTitleActive = function() return false end}", "test");
        // The user may skip the rest once all tasks are done. The free kick is 10 m off the long axis of the pitch.
        state.Run("story = require('logic.Stories')[1] story.SkipCondition = 3 story.StartTime[6] = 10", "test");
        state.Run("MatchSetting.Instance:InitMatchBG(story)", "test");
        match = MakeStory();
    }
    std::unique_ptr<Match> MakeStory(const std::function<void(MatchConstants&)>& change = [](MatchConstants&) {})
    {
        return MakeMatch([&](MatchConstants& constants) {
            constants.isRolePlay = constants.hasTasks = true;
            change(constants);
        });
    }
    /// Returns the progress that the match has reported since the last call.
    std::vector<StoryProgress> Progress()
    {
        std::vector<StoryProgress> progress;
        match->outbox.Take(match->outbox.Mark(), [&](const OutboxEntry& entry) {
            if (const auto* story = std::get_if<StoryProgress>(&entry)) progress.push_back(*story);
        });
        return progress;
    }
    using Kind = StoryProgress::Kind;
};

TEST_F(StoryMatchTest, BeginsAsDefined)
{
    Run(1);
    EXPECT_EQ(match->Period(), MatchPhase::SecondHalf);
    EXPECT_EQ(match->ShownMinute(), 46);
    EXPECT_EQ(match->referee.State().position, IntVector3(-199997, 99996, 0))
        << "the user attacks the left goal in the second half";
    EXPECT_EQ(match->referee.Taker()->GetPlayerData().DatabaseID, 1000);
    EXPECT_EQ(match->GoalCount(1), 1);
    const TeamData& away = *match->data.GetTeamData(1);
    EXPECT_EQ(away.GoalPlayerID, std::vector{2010});
    EXPECT_EQ(away.GoalTime, std::vector<std::string>{"30\""});
}

TEST_F(StoryMatchTest, EndsAMomentAfterTheLeadIsTaken)
{
    Run(400);
    match->data.AddGoalCount(0);
    match->data.AddGoalCount(0);
    Run(1);
    EXPECT_TRUE(match->StoryDirector()->Tasks()[0].Done);
    auto progress = Progress();
    ASSERT_EQ(progress.size(), 1);
    EXPECT_EQ(progress[0].kind, Kind::MayEnd);
    EXPECT_EQ(progress[0].value, 2); // the button that ends the match is enabled

    State(*match).shownClock = GameDefines::GetMatchTimeByShowTime(81);
    match->data.SetGoalCount(0, 0); // too late to fail
    Run(149);
    progress = Progress();
    ASSERT_EQ(progress.size(), 1);
    EXPECT_EQ(progress[0].value, 0); // the button is hidden again, as the tasks are no longer done
    Run(1);
    progress = Progress();
    ASSERT_EQ(progress.size(), 1);
    EXPECT_EQ(progress[0].kind, Kind::Over);

    match->data.SetGoalCount(0, 2);
    match->GameOver(MatchEndType::MatchEnd);
    EXPECT_TRUE(match->data.TasksDone[0]) << "for the scripts";
}

TEST_F(StoryMatchTest, BecomesEasierWhenBehind)
{
    state.Run("MatchSetting.Instance:InitMatchBG {InitScore = {0, 1}, BecomeEasy = true}", "test");
    match = MakeStory();
    // The difficulty falls from 0.5 by 0.02 every ten minutes. Due to rounding, the fifth step comes in minute 51. The
    // raw values are 0.42 and 0.4.
    for (const auto& [minute, difficulty] : {std::pair(50, 27528), std::pair(51, 26218)}) {
        State(*match).shownClock = GameDefines::GetMatchTimeByShowTime(minute);
        Run(1);
        EXPECT_EQ(match->GetDifficulty().rawValue, difficulty);
    }
    match->data.AddGoalCount(0);
    Run(1);
    EXPECT_EQ(match->GetDifficulty(), SFix::kHalf);
}

/// The user has to survive a penalty. The story ends with it, but not before it has been taken, and not if the user has
/// lost.
TEST_F(StoryMatchTest, WaitsForTheLastAttack)
{
    // StartTime: the minute, the side with the ball (1, the opponents), a penalty (4), and no particular taker
    for (const int32_t minuteOfDefeat : {90, 80}) { // the user fails if they haven't scored by then
        state.Run("MatchSetting.Instance:InitMatchBG {StartTime = {80, 1, 4, 0}, FinishCondition = 2, "
                  "BackCondition = 1, BackParameter = {" +
                      std::to_string(minuteOfDefeat) + ", 3, 1, 0}}",
                  "test");
        match = MakeStory();
        const uint64_t start = match->PlayingTime();
        bool isOver = false;
        for (int i = 0; i < 3000 && !isOver; ++i) {
            Run(1);
            isOver = std::ranges::count(Progress(), Kind::Over, &StoryProgress::kind) > 0;
        }
        EXPECT_EQ(isOver, minuteOfDefeat == 90);
        EXPECT_GT(match->PlayingTime(), start + 200);
        if (isOver) {
            EXPECT_LT(match->PlayingTime(), start + 10000);
        }
    }
}

TEST_F(StoryMatchTest, CanBeRetriedFromTheStart)
{
    Run(2000);
    Player(3).GiveRedCard(match->SimTime());
    Player(4).GetPlayerData().SetInjuryState(1);
    match->data.GetTeamData(0)->perks = {}; // the groups of tactic routines
    Run(10);
    EXPECT_FALSE(Player(3).IsActive());
    match->data.SetGoalCount(0, 0); // whatever the score was
    State(*match).shownClock = GameDefines::GetMatchTimeByShowTime(81);
    Run(10);
    const auto progress = Progress();
    ASSERT_EQ(progress.size(), 1) << "a defeat is reported once";
    EXPECT_EQ(progress[0].kind, Kind::Failed);

    const uint32_t random = match->State().randomState;
    match = match->RetryAfterDefeat();
    const auto fresh = MakeStory([random](MatchConstants& constants) {
        constants.seed = random;
        constants.difficulty = SFix::kHalf - SFix::FromRatio(10, 100); // easier after a defeat
    });
    EXPECT_EQ(match->Difference(*fresh), "");
    Run(*match, 500);
    Run(*fresh, 500);
    EXPECT_EQ(match->Difference(*fresh), "");
}

} // namespace
