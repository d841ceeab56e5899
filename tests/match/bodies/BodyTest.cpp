/*
 * Plays short drills and whole matches tick by tick and checks how bodies run, turn, recover from
 * pushes and meet the ball. A test sets up a scene, may replace the players' decisions through the
 * drill callback of the match inputs, steps the match and then reads the body or the recorded
 * contacts. Two tests alter the animation clips first and build their own match from them. The
 * last ones check the timing and accuracy formulas directly.
 */
#include "match/bodies/ContactSearch.h"
#include "match/bodies/ContactTouch.h"
#include "match/Drill.h"

#include <gtest/gtest.h>

#include <set>

using namespace drevan;

namespace {

class BodyTest : public testing::Test, public Drill {
protected:
    using Drill::Run;

    /// Makes one player run at full speed, alone on the pitch.
    void StartRun(SFix agility = 1) { Fall(0, agility); }
    // Replaces the decisions of the match with one fixed candidate until the next call. The
    // callback ignores which player asks, which suits a scene with a single player. It keeps its
    // own copy of the candidate because it runs in later ticks, when the argument is gone.
    void Order(const ActionCandidate& candidate)
    {
        match->inputs.drill = [candidate](const MatchPlayerBase&, ActionCandidateList& list) {
            list.push_back(candidate);
            return true;
        };
    }
};

TEST_F(BodyTest, IsUnaffectedByPrediction)
{
    const auto other = MakeMatch();
    MakeWild(*match);
    MakeWild(*other);
    std::set<const MatchPlayer*> touchers;
    for (int tick = 0; tick < 4000; ++tick) {
        match->AdvanceTimeTarget();
        match->PreTick();
        // Every 20th tick this match plays ten ticks ahead and is then put back, while the other
        // one never looks ahead. Anything the snapshot fails to restore shows up as a difference
        // between them.
        if (tick % 20 == 0) {
            match->TakeSnap();
            match->Tick();
            Run(9);
            match->RestoreSnap(true);
            match->DiscardSnap(true);
            match->AdvanceTimeTarget();
        }
        match->Tick();
        touchers.insert(match->LastToucher());
        Run(*other, 1);
        // The matches are compared only in ticks with a look ahead. In the others an empty text is
        // compared with itself.
        ASSERT_EQ(tick % 20 ? "" : match->Difference(*other), "") << "after tick " << tick;
    }
    // Shows that the ball really went round, since two idle matches would be equal too.
    EXPECT_GT(touchers.size(), 8u);
}

TEST_F(BodyTest, RunsEvenlyWithAnyAgility)
{
    for (const int agility : {80, 83, 86, 90}) {
        StartRun(SFix::FromRatio(agility, 100));
        for (int tick = 0; tick < 200; ++tick) {
            Step();
            // Checked after each tick, so even a short dip in speed fails, which an average would
            // hide.
            EXPECT_NEAR(Player(kFirst).Velocity().Length(), Player(kFirst).TopSpeedInt(), 1500)
                << "agility " << agility;
        }
    }
}

TEST_F(BodyTest, TurnsRound)
{
    // A standing player turns round in little more than a quarter of a second. A sprinting one has to stop first.
    const struct {
        SFix speed;
        int least, most;
    } cases[] = {{0, 20, 40}, {8, 40, 100}};
    for (const auto& [speed, least, most] : cases) {
        StartRun();
        const MatchPlayer& player = Player(kFirst);
        Order(MakeCandidate(Movement, player, IntVector3::AxisX, speed));
        for (int tick = 0; tick < 200; ++tick)
            Step();
        Order(MakeCandidate(Movement, player, IntVector3::NegAxisX, speed));
        int ticks = 0;
        // Directions have a length of 10000, so -8000 means that he faces within about 37 degrees
        // of the new way. If he never gets there, the count ends at 300 and exceeds the upper
        // limit.
        for (; ticks < 300 && player.FacingDirection().x > -8000; ++ticks)
            Step();
        EXPECT_GE(ticks, least);
        EXPECT_LE(ticks, most);
    }
}

TEST_F(BodyTest, RecoversFromAPush)
{
    StartRun();
    Player(kFirst).Translate({100, 0, 0});
    // A push fades by 5 percent per tick, and ends below 50.
    for (const int64_t remaining : {95, 90, 85, 80, 76, 72, 68, 64, 60, 57, 54, 51, 0, 0}) {
        // Each value is rounded down: 95 becomes 90.25 and is kept as 90. After 51 comes 48, which
        // is below the limit and so becomes 0.
        Step();
        EXPECT_EQ(Player(kFirst).Body().PushStrength(), remaining);
    }
}

TEST_F(BodyTest, IgnoresABallBehindIt)
{
    StartRun();
    const MatchPlayer& player = Player(kFirst);
    // The case without a contact has to come first, because the contacts aren't cleared between
    // the two.
    for (const int64_t ahead : {-10000, 15000}) {
        Order(MakeCandidate(Movement, player, IntVector3::AxisX, 5));
        for (int tick = 0; tick < 100; ++tick)
            Step();
        PlaceBall(player.Position() + IntVector3(ahead, 0, BallFlight::kGroundHeight));
        Order(MakeCandidate(BallControl, player, {7071, 7071, 0}, 5));
        for (int tick = 0; tick < 40; ++tick)
            Step();
        EXPECT_EQ(contacts.size(), ahead > 0) << ahead;
    }
}

/// The keeper reaches every shot from 16 m, and holds nearly all that come near him.
TEST_F(BodyTest, SavesWhatItCanReach)
{
    int32_t shots = 0, met = 0, near = 0, held = 0;
    for (const int32_t speed : {15, 25, 32}) {
        for (const int64_t height : {2000, 9000, 16000, 22000}) {
            for (const int64_t aside : {-30000, -14000, 6000, 22000}) {
                Save(aside, height, speed);
                Player(kKeeper).GetPlayerData().SetStat(PlayerStat::KeeperAssault, SFix::kDotNine, true);
                for (int tick = 0; tick < 150 && contacts.empty(); ++tick)
                    Step();
                ++shots;
                met += Touches(kKeeper, Deflect);
                // Two of the four heights and two of the four offsets count as near, which makes
                // 12 of the 48 shots. At least 10 of them must be held, as 12 * 9 / 10 is rounded
                // down.
                const bool isNear = height < 16000 && std::abs(aside) < 15000;
                near += isNear;
                held += isNear && match->ForcedBallOwner();
            }
        }
    }
    EXPECT_EQ(met, shots);
    EXPECT_GE(held, near * 9 / 10);
}

TEST_F(BodyTest, CrossesWhenTheUserAsksForIt)
{
    Play(0, 1);
    MatchTeam& team = match->TeamAt(0);
    team.AddUserControl(0, UserSlotColor::Blue);
    UserControlSlot& slot = team.UserSlots().front();
    for (int tick = 0; tick < 1000 && Touches(kFirst, ShortPass) == 0; ++tick) {
        // Control and intent are set again before each step, so the test doesn't depend on how
        // long the match keeps them.
        slot.SwitchTo(kFirst);
        State(slot.Controller()).action.crossIntent = 1;
        Step();
    }
    EXPECT_NE(team.LastTouchQuality(), 0) << "the quality of the cross is recorded";
}

/// The ball stays in the keeper's hands even if clips name a bone that doesn't exist, so that no clip can follow them.
TEST_F(BodyTest, KeepsTheBallInItsHands)
{
    MatchContent content = DemoContent();
    for (const HumanoidAnimation& clip : content.animations.Animations()) {
        std::string& bone = const_cast<HumanoidAnimation&>(clip).properties.outgoingRetainState;
        if (!bone.empty()) bone = "third_elbow";
    }
    Match other(match->constants, match->data, content);
    State(other).isBallInPlay = true;
    State(other).shownClock = 1000;
    MatchPlayer& keeper = *other.PlayerByIndex(kKeeper);
    keeper.PlaceAt(IntVector3::AxisX * 20, {});
    keeper.StartIdleAnim();
    other.inputs.drill = [&](const MatchPlayerBase&, ActionCandidateList& list) {
        list.push_back(MakeCandidate(Movement, keeper, IntVector3::AxisX, 5));
        return true;
    };
    Run(other, 100);
    EXPECT_EQ(other.ForcedBallOwner(), &keeper);
    // Height is left out, so only the distance along the ground counts.
    EXPECT_LT(IntVector3::Distance(other.ball.CurrentPos().Flat(), keeper.Position()), 10000);
}

TEST_F(BodyTest, MeetsTheBallInAnyFrameOfAClip)
{
    MatchContent content = DemoContent();
    for (const HumanoidAnimation& clip : content.animations.Animations()) {
        KeyedAnimationExtension& track = *const_cast<HumanoidAnimation&>(clip).GetExtension("football");
        IntVector3 ball;
        int frame = 0;
        if (!track.FirstKey(ball, frame)) continue;
        // Copies the first ball position to all later frames of the clip, so that a contact may
        // come at any of them. Clips without a ball key stay as they are.
        while (++frame < clip.FrameCount())
            track.SetKey(frame, ball);
    }
    Match wild(match->constants, match->data, content);
    MakeWild(wild);
    Run(wild, 3000);
    EXPECT_GE(wild.LastTouchTeamIndex(), 0);
}

TEST(ContactSearch, ConvertsFramesToMs)
{
    const struct {
        int32_t agility, ms, scaledMs;
    } cases[] = {{100, 150, 110}, {90, 160, 130}, {80, 180, 140}};
    for (const auto& [agility, ms, scaledMs] : cases) {
        const SFix slowness = 1 / SFix::FromRatio(agility, 100);
        // Slower players need longer for the same 15 frames, and the result is a multiple of 10
        // ms: 150 / 0.9 is 166, which gives 160.
        EXPECT_EQ(ContactSearch::MsToContact(15, slowness, false), ms);
        EXPECT_EQ(ContactSearch::MsToContact(15, slowness, true), scaledMs);
    }
}

TEST(ContactTouch, DependsOnTheDistance)
{
    const struct {
        int64_t distance, error;
    } cases[] = {{0, 0}, {400, 826}, {1000, 6417}, {2000, 32566}, {3000, 58950}};
    // The error grows faster than the distance at first: from 400 to 1000 it rises almost
    // eightfold.
    for (const auto& [distance, error] : cases)
        EXPECT_EQ(ContactTouch::Error(distance, 4000).rawValue, error) << distance;
    // Some of the speed above the limit of 30 m/s turns into height.
    EXPECT_EQ(ContactTouch::CapKickPower({630000, 0, 0}, 30), IntVector3(300000, 0, 25000));
    EXPECT_EQ(ContactTouch::CapKickPower({0, 250000, 0}, 30), IntVector3(0, 250000, 0));
}

} // namespace
