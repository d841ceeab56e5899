/*
 * Poses two equally strong opponents close to each other, resolves their contest once and checks
 * who is moved, tripped or left alone. The fixture switches off the other players, so nobody else
 * can push the pair. Each case sets the positions again, because resolving a contest changes them.
 */
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

class BodyContestsTest : public PosedMatch {
protected:
    BodyContestsTest()
    {
        for (int32_t i = 0; i < kMaxPlayers; ++i)
            State(Player(i)).isActive = i == 5 || i == 16;
        for (MatchPlayer* player : {&a, &b}) {
            for (const PlayerStat stat : {PlayerStat::TechBallControl, PlayerStat::PhyBalance, PlayerStat::Phystrength})
                player->GetPlayerData().SetStat(stat, SFix::kDotEight, true);
            for (const StatKind kind : {StatKind::Dribble, StatKind::Defence})
                player->GetPlayerData().SetGreenStat(kind, 6000, true);
        }
    }
    /// Places the two players, who are equally strong, side by side.
    void PoseBoth(int64_t distance)
    {
        // Both look along y: the second argument is a point 1 m ahead, which is why it moves with
        // the player.
        a.PlaceAt({0, 0, 0}, {0, 10000, 0});
        b.PlaceAt({distance, 0, 0}, {distance, 10000, 0});
    }
    int64_t Distance() { return IntVector3::Distance(a.Position(), b.Position()); }

    MatchPlayer &a = Player(5), &b = Player(16);
};

TEST_F(BodyContestsTest, SeparatesOverlappingPlayers)
{
    const struct {
        int64_t before, after;
    } cases[] = {{4000, 5600}, {5600, 5758}, {5800, 5800}};
    // One call doesn't remove the whole overlap. Players 4000 apart end at 5600, and only at 5800
    // are they left where they are.
    for (const auto& [before, after] : cases) {
        PoseBoth(before);
        match->bodyContests.Resolve();
        EXPECT_NEAR(Distance(), after, 2);
    }
    State(a).isFasterThanOpponents = true;
    PoseBoth(5000);
    match->bodyContests.Resolve();
    EXPECT_EQ(a.Position(), IntVector3()) << "the player who gets to the ball first keeps his place";
}

TEST_F(BodyContestsTest, TripsTheVictimOfASlide)
{
    const auto& clips = match->content.animations.Animations();
    const auto slide = std::ranges::find(clips, AnimationTag::sliding, &HumanoidAnimation::AnimationType);
    for (const auto& [frame, falls] : {std::pair{5, false}, {12, true}, {40, false}}) {
        // Cleared each time, or the trip from frame 12 would still be there in frame 40.
        State(b.Body()).pendingInterruption = InterruptionType::None;
        // At 6000 the bodies don't overlap, so it is the slide that reaches the victim. It does so
        // only in the middle of the clip, not in frame 5 or 40.
        PoseBoth(6000);
        AnimationPlan& plan = State(a.Body()).plan;
        plan.action = PlayerAction::Sliding;
        plan.animationIndex = static_cast<int32_t>(slide - clips.begin());
        plan.frame = frame;
        match->bodyContests.Resolve();
        EXPECT_EQ(State(b.Body()).pendingInterruption == InterruptionType::Trip, falls) << "in frame " << frame;
    }
}

TEST_F(BodyContestsTest, OnlyOnePlayerFallsInACollision)
{
    PoseBoth(4000);
    State(a.Body()).motion.velocity = {75000, 0, 0};
    State(b.Body()).motion.velocity = {-75000, 0, 0};
    // The two run at each other equally fast. The push and the bonus are what sets them apart.
    State(b.Body()).pushVector = {2000, 0, 0};
    b.SetContestBonus(SFix::kHalf);
    match->bodyContests.Resolve();
    EXPECT_NE(State(a.Body()).pendingInterruption, InterruptionType::Trip);
    EXPECT_EQ(State(b.Body()).pendingInterruption, InterruptionType::Trip);
    EXPECT_EQ(b.ContestBonus(), 0) << "used up";
}

} // namespace
