#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

#include <atomic>
#include <thread>

using namespace drevan;

namespace {

class LaunchTest : public LaunchedMatch {
protected:
    LaunchTest()
    {
        state.Run("Network = {OnCSGameResult = function(left, kind) result = tostring(left) .. kind end}", "test");
        MatchSetting::Instance().SetReplaySkip(true);
    }

    Launch& Start(bool threaded, bool isWatched = false)
    {
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        launch.threaded = threaded;
        launch.InitGame(NewData(), DemoContent(), {.seed = 7, .isWatched = isWatched});
        launch.GameStart();
        return launch;
    }
};

/// The same inputs at the same match times lead to the same match: with and without a thread, at any frame rate and
/// with replays of any length.
TEST_F(LaunchTest, IsDeterministic)
{
    MatchSetting::Instance().SetReplaySkip(false);
    const auto play = [this](bool threaded, int framesPerSecond, std::optional<int> replayFrames = {}) {
        Launch& launch = Start(threaded);
        launch.showsPauses = replayFrames > 0;
        std::map<uint64_t, uint64_t> values;
        int steered = 0, shown = 0;
        uint64_t steps = 0; ///< match time in units of 90 ms, as a frame has at 10 frames a second
        const TestWatcher watcher(launch, [&](Match& match) {
            values[match.SimTime()] = match.CheckValue();
            steps = (match.SimTime() + 30) / 90;
            const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
            steered += player && player->Velocity().x > 20000;
            if (!replayFrames || match.SimTime() != 9000 || match.IsGoalScored()) return;
            State(match).isGoalScored = true;
            State(match).scoringTeamIndex = 0;
            State(match).timeSinceGoal = 2500; // the replay begins after 3000 ms
        });
        const auto hold = [this](const char* key, bool on) {
            if (on != engine.input.IsHeld(key)) on ? engine.input.Press(key) : engine.input.Release(key);
        };
        while (values.empty() || values.rbegin()->first < 17970) {
            hold("Right", steps % 40 < 30);
            hold("E", steps % 50 < 20);
            hold("S", steps % 25 < 4);
            engine.Frame(1.0 / framesPerSecond);
            if (launch.IsShowingReplay() && ++shown == replayFrames) launch.LeavePause();
        }
        EXPECT_GT(steered, 20);
        EXPECT_EQ(shown, replayFrames.value_or(0));
        launch.Destroy();
        engine.Frame(0);
        return values;
    };
    const auto first = play(false, 30);
    EXPECT_EQ(first.size(), 600);
    EXPECT_EQ(play(true, 30), first);
    EXPECT_EQ(play(true, 10), first);
    EXPECT_EQ(play(true, 30, 50), play(true, 30, 0));
}

/// There is no replay of the last goal of a half, since the half would end with it, and a watched match has to end as
/// it is reported. Nor is there one if the user skips replays.
TEST_F(LaunchTest, ShowsReplaysToSpectators)
{
    MatchSetting::Instance().SetReplaySkip(false);
    MatchSetting::Instance().SetOnlineSync(true); // neither side gets a handicap
    for (const auto& [isLast, skips] : {std::pair(false, false), {true, false}, {false, true}}) {
        Launch& launch = Start(false, true);
        launch.showsPauses = true;
        Frames(300);
        MatchSetting::Instance().SetReplaySkip(skips);
        launch.Do([&](Match& match) {
            match.ClearBallInPlay();
            State(match.referee).active = true;
            State(match.referee).placeTime = State(match.referee).resumeTime = match.SimTime() + 5000;
            if (isLast) State(match).shownClock = GameDefines::kFirstHalfTime + 10;
            State(match).isGoalScored = true;
            State(match).scoringTeamIndex = 0;
            State(match).timeSinceGoal = 2500;
        });
        Frames(30);
        EXPECT_EQ(launch.IsShowingReplay(), !isLast && !skips);
        launch.Destroy();
        Frames(1);
    }
}

TEST_F(LaunchTest, ScriptsCanStopTheClock)
{
    Launch& launch = Start(false, true);
    Frames(300);
    // Despite its name, IsTimeEclipse is true while the match clock runs.
    MatchSetting::Instance().IsTimeEclipse = false;
    Frames(2); // finishes the ticks that were under way
    const uint64_t held = launch.Clocks().shownClock;
    EXPECT_GT(held, 0);
    Frames(30);
    EXPECT_EQ(launch.Clocks().shownClock, held);
}

TEST_F(LaunchTest, ReadsInputEvenWhileNoTickRuns)
{
    Launch& launch = Start(false);
    uint64_t time = 0;
    uint32_t pressed = 0;
    const TestWatcher watcher(launch, [&](Match& match) {
        time = match.SimTime();
        pressed |= match.LocalInput().buttons;
    });
    const auto push = [&] {
        engine.input.Press("S");
        Frames(1);
        engine.input.Release("S");
    };
    Frames(30);
    push();
    Frames(90);
    EXPECT_GT(time, 3000);
    EXPECT_EQ(pressed, 0);

    launch.ProcessNum = 0; // ticks per frame
    Frames(1);
    const uint64_t stopped = time;
    push();
    Frames(2);
    EXPECT_NE(pressed, 0);
    EXPECT_EQ(time, stopped);
    launch.ProcessNum = 3;
    Frames(2);
    EXPECT_EQ(time, stopped + 30);

    launch.Hold(true);
    engine.input.Press("E");
    Frames(2);
    launch.Hold(false);
    Frames(2);
    EXPECT_TRUE(pressed & 1u << e_ButtonFunction_Sprint) << "the button was held before the menu closed";
}

/// A tutorial asks for a button and waits for it.
TEST_F(LaunchTest, WaitsForTheRequestedButton)
{
    Launch& launch = Start(false);
    const Match* match = nullptr;
    const TestWatcher watcher(launch, [&](const Match& now) { match = &now; });
    Frames(110);
    launch.Do([](Match& match) { State(match).simTime += 10100; }); // so late that the referee would press a button
    engine.input.Press("S");
    Frames(1);
    launch.ProcessNum = 0;
    const InputState& device = match->inputs.devices[0];
    for (const auto& [button, key] :
         {std::pair(e_ButtonFunction_ShortPass, "D"), {e_ButtonFunction_Pressure, "S"}, {e_ButtonFunction_Shot, "D"}})
    {
        launch.userInput.AwaitButton(button);
        Frames(10);
        EXPECT_EQ(device.buttons | device.previousButtons, 0) << "what was pressed before doesn't count";
        engine.input.Release(key);
        Frames(1);
        engine.input.Press(key);
        Frames(1);
        EXPECT_EQ(device.Pressed(button), button != e_ButtonFunction_ShortPass); // D is no pass
        engine.input.Release(key);
        Frames(2);
    }
    EXPECT_EQ(device.idleTimer, InputState::kIdleSteps);
}

TEST_F(LaunchTest, StartsANewMatchForARecord)
{
    Launch& launch = Start(true);
    std::vector<uint64_t> times;
    const TestWatcher watcher(launch, [&](Match& match) { times.push_back(match.SimTime()); });
    engine.Frame(1 / 30.0);
    const auto steps = std::make_shared<std::atomic<int>>(0); // shared, because the match ticks until it is destroyed
    launch.BeginAnew(5, SFix::kHalf, [&](Match& next) {
        next.inputs.beforeTick = [steps] { ++*steps; };
        next.inputs.recorder = RecorderState::Playing;
        next.referee.StartRecordedSituation({.ball = {}, .time = 60000, .owner = 2010});
    });
    Frames(3);
    EXPECT_EQ(times, (std::vector<uint64_t>{0, 0, 60000, 60000, 60030, 60060}));
    EXPECT_GE(*steps, 6);
    EXPECT_EQ(launch.userInput.Layout().Type(), ControlType::Defending); // the opponents have the ball
}

/// Each restart is taken soon: if the user doesn't take it, it is done for them.
TEST_F(LaunchTest, TakesEveryRestartInTime)
{
    for (const bool isWatched : {true, false}) {
        Launch& launch = Start(false, isWatched);
        uint64_t time = 0;
        const TestWatcher watcher(launch, [&](Match& match) {
            time = match.SimTime();
            const RefereeState& restart = match.referee.State();
            if (!match.IsSetPieceRunning()) return;
            // For an idle user the button is pressed after 10 s, or after 2 s if they are known to be away. Then the
            // taker still has to run up.
            const uint64_t longest = isWatched ? 6000 : restart.resumeTime < 20000 ? 11300 : 3300;
            ASSERT_LE(time - restart.resumeTime, longest) << "kind " << static_cast<int>(restart.setPieceType);
        });
        while (!launch.IsOver() && time < 600000 && !HasFailure())
            engine.Frame(1 / 30.0);
        EXPECT_TRUE(launch.IsOver());
        launch.Destroy();
        engine.Frame(0);
    }
}

/// The user loses the story by not scoring within a minute. The second story begins in the last minute, so that the
/// match ends at the same time.
TEST_F(LaunchTest, RetriesALostStory)
{
    state.Run("Game = {CheckClubTitleActive = function() end}", "test");
    state.Run("MatchModule.SetKind('IfHaveMatchTask', true) MatchModule.SetKind('IsRolePlay', true)", "test");
    for (const int minute : {46, 89}) {
        state.Run(fmt::format("MatchSetting.Instance:InitMatchBG {{StartTime = {{{}, 1, 1, 0}}, InitScore = {{0, 1}},"
                              "BackCondition = 1, BackParameter = {{{}, 3, 1, 0}}}}",
                              minute, minute + 1),
                  "test");
        Launch& launch = Start(true);
        int setPieces = 0;
        std::vector<uint64_t> starts;
        uint64_t last = UINT64_MAX;
        TestWatcher watcher(launch, [&](Match& match) {
            if (match.SimTime() < last) starts.push_back(match.SimTime());
            last = match.SimTime();
        });
        watcher.On<SetPieceBegun>([&](const SetPieceBegun&) { ++setPieces; });
        int setPiecesOfFirst = 0;
        for (int i = 0; i < 600 && setPieces == setPiecesOfFirst; ++i) {
            engine.Frame(1 / 30.0);
            if (starts.size() < 2) setPiecesOfFirst = setPieces;
        }
        const uint64_t start = GameDefines::GetMatchTimeByShowTime(minute);
        EXPECT_EQ(starts, (std::vector<uint64_t>{start, start}));
        EXPECT_GT(setPiecesOfFirst, 0);
        EXPECT_GT(setPieces, setPiecesOfFirst) << "the watcher still gets messages";
        EXPECT_EQ(allData.back()->GetGoalCount(1), 1);
        launch.Destroy();
        engine.Frame(0);
    }
}

TEST_F(LaunchTest, CanSkipALostStoryBeforeItsRetry)
{
    Launch& launch = Start(true);
    std::set<const Match*> matches;
    const TestWatcher watcher(launch, [&](Match& match) { matches.insert(&match); });
    launch.Do([&](Match& match) { match.outbox.Send(StoryProgress{.kind = StoryProgress::Kind::Failed}); });
    engine.Frame(1 / 30.0);
    launch.Do([&](Match& match) { match.outbox.Send(MatchEnded{MatchEndType::MatchEnd}); });
    for (int i = 0; i < 3; ++i)
        engine.Frame(1 / 30.0);
    EXPECT_TRUE(launch.IsOver());
    EXPECT_EQ(matches.size(), 1);
}

/// In any callback a watcher may create others, and destroy them or itself.
TEST_F(LaunchTest, WatchersCanComeAndGoAtAnyTime)
{
    struct Screen : MatchWatcher {
        explicit Screen(Launch& launch) : MatchWatcher(launch) { Watch(); }
        using MatchWatcher::On;
        void OnMatch(Match&) override { calls += 'm'; }
        void OnHandOver(Match&) override
        {
            calls += 'h';
            if (act) std::exchange(act, nullptr)();
        }
        std::string calls;
        std::function<void()> act;
    };
    Launch& launch = Start(true);
    Screen first(launch);
    std::optional<Screen> second(std::in_place, launch), third(std::in_place, launch);
    std::deque<Screen> others;
    first.act = [&] {
        second.reset();
        for (int i = 0; i < 50; ++i)
            others.emplace_back(launch);
    };
    third->On<AdvantageShown>([&](const AdvantageShown&) { third.reset(); });
    launch.Do([](Match& match) { match.outbox.Send(AdvantageShown{}); });
    engine.Frame(1 / 30.0);
    EXPECT_EQ(others.back().calls, "mh") << "a new watcher is called at once";
    EXPECT_EQ(third->calls, "mhh");
    engine.Frame(1 / 30.0);
    EXPECT_FALSE(third);
    EXPECT_EQ(first.calls, "mhhh");
    EXPECT_EQ(others.back().calls, "mhh");
}

TEST_F(LaunchTest, DeliversMessagesAtTheNextHandOver)
{
    Launch& launch = Start(true);
    TestWatcher watcher(launch, [](Match&) {});
    std::vector<int> received;
    watcher.On<int>("Number", [&](int number, Match&) {
        received.push_back(number);
        if (number == 1) engine.facade->SendMessageCommand("Number", 3);
    });
    watcher.On("Sign", [&] { received.push_back(0); });
    engine.facade->SendMessageCommand("Number", 1);
    std::thread([this] { engine.facade->SendMessageCommand("Sign"); }).join();
    engine.facade->SendMessageCommand("Number", std::string("none"));
    engine.facade->SendMessageCommand("Number", 2);
    EXPECT_TRUE(received.empty());
    engine.Frame(1 / 30.0);
    EXPECT_EQ(received, (std::vector{1, 0, 2})) << "a message that is sent in the meantime waits";
    engine.Frame(1 / 30.0);
    EXPECT_EQ(received, (std::vector{1, 0, 2, 3}));
    watcher.On("End", [&] { launch.EndMatch(MatchEndType::MatchEnd); });
    engine.facade->SendMessageCommand("End");
    engine.facade->SendMessageCommand("Number", 4);
    engine.Frame(1 / 30.0);
    EXPECT_EQ(received.back(), 3) << "the match is over";
}

TEST_F(LaunchTest, PausesAndReportsTheResult)
{
    const engine::LogCapture log;
    Launch& launch = Start(true);
    const TestWatcher bad(launch, [](Match&) { throw std::runtime_error("a bad watcher"); });
    uint64_t time = 0;
    const TestWatcher watcher(launch, [&](Match& match) { time = match.SimTime(); });
    Frames(31);
    EXPECT_EQ(time, 900);
    EXPECT_TRUE(log.Contains("TestWatcher failed between two batches of ticks: a bad watcher"));
    int messages = 0, actions = 0;
    launch.connection.receive = [&] { ++messages; };
    launch.Hold(true);
    launch.Do([&](Match&) { ++actions; });
    Frames(30);
    EXPECT_EQ(time, 930) << "with the ticks that were under way";
    EXPECT_EQ(messages, 30) << "actions and network messages are still handled";
    EXPECT_EQ(actions, 1);
    launch.Hold(false);
    Frames(2);
    EXPECT_EQ(time, 960);
    launch.Do([](Match& match) { // a time-out just after the rival has gone
        State(match).isPaused = true;
        match.outbox.Send(TimeoutBegun{});
    });
    Frames(4);
    EXPECT_GT(time, 1000);

    // The rival gives up and loses 0:3.
    struct View : engine::MessageView {
        void OnMessage(const engine::Message& message) override { end = std::any_cast<int>(message.body); }
        int end = 0;
    } view;
    engine.facade->controller.RegisterViewCommand(view, {"MatchEnd"});
    allData.back()->SetMatchEndTime(2000, static_cast<int32_t>(MatchEndType::MatchOppoForceEnd));
    Frames(60);
    EXPECT_TRUE(launch.IsOver());
    EXPECT_EQ(allData.back()->GetGoalCount(0), 3);
    EXPECT_EQ(state.Globals().Get<std::string>("result"), "true3"); // whether somebody has left, and the MatchEndType
    EXPECT_EQ(view.end, 3);
}

/// The next match's players, who have to be fresh, are created while the scene of this match still exists.
TEST_F(LaunchTest, NextMatchStartsWithFreshPlayers)
{
    Launch& launch = Start(false, true);
    MatchSetting::Instance().SetMatchTag(MatchTag::Gameing);
    Frames(300);
    EXPECT_TRUE(MatchSetting::Instance().IsPlaying());
    launch.SetEnabled(false);
    EXPECT_FALSE(MatchSetting::Instance().IsPlaying());
}

/// An online match has a server to notify even if it doesn't run in lockstep.
TEST_F(LaunchTest, NotifiesTheServerOfAnOnlineMatchWhenAReplayEnds)
{
    state.Run("MatchModule.SetKind('IsOnline', true) Network.MatchEventNotify = function() end", "test");
    Launch& launch = Start(false);
    std::vector<uint8_t> sent;
    launch.connection.sendTcp = [&](const ByteBuffer& message) { sent = message.ToBytes(); };
    launch.Do([](Match& match) { match.outbox.Send(ReplayRequested{}); });
    Frames(3);
    EXPECT_EQ(sent, (std::vector<uint8_t>{107, 0})); // Protocal::Continue
}

/// The quality was lowered for this match only; the user's own setting hasn't changed.
TEST_F(LaunchTest, RestoresTheGraphicsQuality)
{
    MatchSetting::Instance().SetQualitySettings(0);
    state.Run("MatchModule = setmetatable({}, {__index = function(_, kind) "
              "return function() return kind == 'IsFirstMatch' end end})",
              "test");
    engine.clock.targetFrameRate = 30;
    Launch& launch = Start(false);
    for (int i = 0; i < 100; ++i)
        engine.Frame(0.1);
    EXPECT_LT(engine.quality.shadows, 2) << "the machine was too slow for shadows";
    launch.Object().Destroy();
    Frames(1);
    EXPECT_EQ(engine.quality.shadows, 2);
}

TEST(FrameRateWatchdogTest, AdvisesOnlyAfterALongSlowdown)
{
    using Advice = FrameRateWatchdog::Advice;
    FrameRateWatchdog watchdog;
    watchdog.Arm(true, true); // both the frame rate and the quality may be lowered
    const auto run = [&](double seconds, int framesPerSecond, bool isSlowMotion = false) {
        for (int i = 0; i < seconds * framesPerSecond; ++i)
            if (const Advice advice = watchdog.Watch(1.0 / framesPerSecond, 30, isSlowMotion); advice != Advice::None)
                return advice;
        return Advice::None;
    };
    EXPECT_EQ(run(10, 30), Advice::None);
    EXPECT_EQ(run(3, 20), Advice::None);
    EXPECT_EQ(run(3, 30), Advice::None);
    EXPECT_EQ(run(3, 20), Advice::None) << "the frame rate had recovered";
    EXPECT_EQ(run(20, 20, true), Advice::None);
    EXPECT_EQ(run(7, 20), Advice::LowerFrameRate);
    EXPECT_EQ(run(7, 20), Advice::LowerQuality);
    EXPECT_EQ(run(30, 20), Advice::None);
}

} // namespace
