/*
 * Checks that a match can be simulated repeatedly with the same result, and that single rules hold
 * in prepared situations. A test makes a match, writes straight into its state where it needs a
 * situation, runs ticks of 10 ms and looks at the state or the outbox. Matches are compared by
 * CheckValue, a number, or by Difference, a text that is empty when they agree. Taking entries
 * from the outbox consumes them, so a test can empty it before the step whose messages it wants to
 * see.
 */
#include "animation/AnimationPackage.h"
#include "data/ConfigMgr.h"
#include "data/DemoTables.h"
#include "data/MatchData.h"
#include "data/PitchAreaMgr.h"
#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/TestFolder.h"
#include "Folders.h"
#include "match/MatchContent.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

class MatchTest : public PosedMatch {};

TEST_F(MatchTest, PlaysThroughAMinute)
{
    Run(6000);
    EXPECT_EQ(match->SimTime(), 60000);
    EXPECT_EQ(match->TeamAt(0).Players().size(), 11);
    EXPECT_EQ(match->TeamAt(1).Players().size(), 11);
}

TEST_F(MatchTest, RollsBackIdentically)
{
    Run(500);
    // The snapshot lies between PreTick and Tick. The continuation therefore begins with Tick and
    // no second PreTick, after the snapshot as well as after its restoration.
    match->AdvanceTimeTarget();
    match->PreTick();
    match->TakeSnap();
    const auto finish = [&] {
        match->AdvanceTimeTarget();
        match->Tick();
        Run(300);
        return match->CheckValue();
    };
    const uint64_t before = match->CheckValue();
    const uint64_t first = finish();
    // Without this, a check value that never changed would pass the other comparisons.
    EXPECT_NE(first, before);
    match->RestoreSnap(true);
    EXPECT_EQ(match->CheckValue(), before);
    EXPECT_EQ(finish(), first);
}

TEST_F(MatchTest, IsDeterministicSideBySide)
{
    const auto second = MakeMatch();
    for (int i = 0; i < 1000; ++i) {
        if (i == 500) { // the server may send new data of the user's team at any time
            // Only the second match receives the other squad. Neither this nor the garbage
            // collection may influence the simulation, so the matches must agree in the remaining
            // 500 ticks, too.
            second->data.SetTeamData(0, Squad("Away"));
            state.Run("collectgarbage()", "test");
        }
        Run(*match, 1);
        Run(*second, 1);
        ASSERT_EQ(match->Difference(*second), "") << "after tick " << i;
    }
}

TEST_F(MatchTest, IsIndependentOfTheLastMatch)
{
    const auto play = [this](int32_t define) {
        const auto played = MakeMatch([](MatchConstants&) {}, define);
        Run(*played, 1000);
        return played->CheckValue();
    };
    // The match in between would reveal state that outlives a match: whatever it left behind would
    // change the result of the third call.
    const uint64_t first = play(1);
    EXPECT_NE(play(4), first); // a small-sided match
    EXPECT_EQ(play(1), first);
}

/// On a pitch without a size, players would find no free place at the kick-off.
TEST_F(MatchTest, UsesTheDefaultPitchWithoutASize)
{
    const auto tables = DemoTables();
    tables->MatchDefine[0].FieldWidth = tables->MatchDefine[0].FieldHeight = 0;
    // The changed tables must be in place before the match is made, as its constants already
    // contain the size of the pitch. The width expected below is 110 m, at 10000 units per metre.
    ConfigMgr::Instance().ReadBinDone(tables);
    PitchAreaMgr::Init(*tables);
    const auto played = MakeMatch();
    EXPECT_EQ(played->constants.pitch.width, 1100000);
    Run(*played, 10);
}

TEST_F(MatchTest, NotifiesScriptsEveryQuarterOfAnHour)
{
    match = MakeMatch([](MatchConstants& constants) { constants.isFriendMatch = false; });
    Run(301); // until the kick-off can be taken
    match->referee.EndSetPiece();
    // The match clock in ms, of which 2500 are a minute on the screen. Half-time is announced a tick early.
    const std::pair<uint64_t, int32_t> marks[] = {{37500, 15}, {75000, 30}, {112490, 45}, {150000, 60}, {187500, 75}};
    for (const auto& [clock, minute] : marks) {
        std::vector<std::pair<uint64_t, int64_t>> notified;
        auto& state = State(*match);
        state.period = minute > 45 ? MatchPhase::SecondHalf : MatchPhase::FirstHalf;
        // For minute 15, the clock starts at 37470 and the four ticks end at 37480, 37490, 37500
        // and 37510. A notification that comes twice or a tick late thus falls into the loop and
        // spoils the comparison.
        for (state.shownClock = clock - 30; state.shownClock < clock + 10;) {
            // Both flags are set again before each tick, so that an interruption of play can't
            // hold up the clock on which the loop depends.
            state.isBallInPlay = true;
            state.isSetPieceRunning = false;
            Run(1);
            match->outbox.Take(match->outbox.Mark(), [&](const OutboxEntry& entry) {
                const auto* call = std::get_if<ScriptCall>(&entry);
                if (call && call->arguments[0] == ScriptEvent::kMinuteMark)
                    notified.emplace_back(state.shownClock, call->arguments[4]);
            });
        }
        const std::vector<std::pair<uint64_t, int64_t>> once = {{clock, minute}};
        EXPECT_EQ(notified, once);
    }
}

TEST_F(MatchTest, PausesForARequestedTimeout)
{
    // Without lockstep, the match goes into a lone time-out, which EndLoneTimeout ends. In
    // lockstep it is paused instead, and EndReplay ends the pause.
    for (const bool hasRival : {false, true}) {
        const auto played = MakeMatch([=](MatchConstants& constants) { constants.isLockstep = hasRival; });
        played->TeamAt(1).GetTeamData().SetPauseApplyCount(1);
        State(*played).playingTime = GameDefines::kSecondHalfTime; // after a long first half, the match still goes on
        EXPECT_TRUE(played->TryPauseAtHalfTime());
        EXPECT_EQ(played->IsInLoneTimeout(), !hasRival);
        Run(*played, 1);
        EXPECT_EQ(played->IsPaused(), hasRival) << "both clients end the time-out together";
        EXPECT_FALSE(played->TryPauseAtHalfTime()) << "once for each request";
        played->SetPeriod(MatchPhase::FirstHalf);
        State(*played).shownClock = GameDefines::kFirstHalfTime + 10;
        State(played->referee).taker = kNobody;
        played->outbox.Cut(0);
        hasRival ? played->EndReplay() : played->EndLoneTimeout();
        int masks = 0;
        played->outbox.Take(played->outbox.Mark(), [&](const OutboxEntry& entry) {
            const auto* mask = std::get_if<RestartMask>(&entry);
            // The weight tells the kinds apart in one sum: 1 is a single plain mask, 2 would be a
            // repeated one, and 100 one that is marked as following a replay.
            if (mask) masks += mask->isAfterReplay ? 100 : 1; // there was no replay
        });
        EXPECT_EQ(masks, 1) << "a mask covers the placement of the players";
        EXPECT_EQ(played->Period(), MatchPhase::FirstHalf) << "the restart is still to come";
        played->TeamAt(1).GetTeamData().SetPauseApplyCount(1);
        played->SetPeriod(MatchPhase::FirstExtraTime);
        EXPECT_EQ(played->TeamAt(1).GetTeamData().GetPauseApplyType(false), 0) << "no time-outs in extra time";
    }
}

/// If a player who is sent off kept the ball, nobody would take the free kick.
TEST_F(MatchTest, SentOffPlayersLoseTheBall)
{
    Run(400);
    // Player 4 belongs to side 0, so the values stand for no side, his own and the other. The ball
    // needs an active owner even if the side in possession contradicts the old one.
    for (const int32_t possessing : {-1, 0, 1}) {
        State(Player(4)).isActive = false;
        State(*match).ballOwner = 4;
        State(*match).possessingSide = possessing;
        Run(1);
        ASSERT_TRUE(match->BallOwner());
        EXPECT_TRUE(match->BallOwner()->IsActive()) << possessing;
    }
}

TEST_F(MatchTest, ChecksumsRevealDifferences)
{
    const auto other = MakeMatch();
    State(other->PlayerByIndex(14)->Body()).motion.speed = 5;
    const auto verify = [](Match& verified) {
        // Older entries have to go first, as std::get throws on an entry of another type.
        verified.outbox.Take(verified.outbox.Mark(), [](const OutboxEntry&) {});
        verified.BuildStateVerification();
        std::array<uint32_t, 23> checksums{}; // of 22 players and the ball
        verified.outbox.Take(verified.outbox.Mark(),
                             [&](const OutboxEntry& entry) { checksums = std::get<StateVerified>(entry).checksums; });
        return checksums;
    };
    const auto own = verify(*match), others = verify(*other);
    for (size_t i = 0; i < own.size(); ++i)
        EXPECT_EQ(own[i] == others[i], i != 14) << i;
}

TEST_F(MatchTest, NamesTheFirstDifference)
{
    const auto other = MakeMatch();
    State(other->PlayerByIndex(14)->Body()).motion.velocity.x = 5;
    EXPECT_EQ(match->Difference(*other), "body 14.motion.velocity: 0 0 0 and 5 0 0");
    // Body 14 still differs, but the ball is named now, because Difference compares it before the
    // bodies.
    State(other->ball).predictedPositions[120].z += 7;
    EXPECT_TRUE(match->Difference(*other).starts_with("ball.predictedPositions[120]: ")) << match->Difference(*other);
}

TEST(MatchContent, NeedsAStandingClip)
{
    const auto whole = engine::AssetPackage::Open(DREVAN_BUILD_DIR "/PackagedAssets/animations.morva3d");
    engine::PackageWriter part;
    // With the rig copied from the whole package, only the clips are missing when the content is
    // read.
    part.Add(std::string(AnimationPackage::kRig), *whole->Find(AnimationPackage::kRig));
    const TestFolder folder;
    const std::string file = folder.path / "animations.morva3d";
    ASSERT_TRUE(part.Save(file));
    engine::LogCapture log;
    EXPECT_FALSE(MatchContent::Read(file));
    EXPECT_EQ(log.Lines().size(), 1u);
}

} // namespace
