/*
 * Checks that recorded input replays exactly and that a recorder pauses, hands over and ends as
 * its tutorial document says. Most tests take a record from Situation, wrap it in a document with
 * Process, start a match with Start and attach a recorder with AddRecorder. They then run frames
 * and look at the recorder's state and at Enable, which turns false once the recorder is finished.
 * Watch collects positions by match time, so two runs can be compared moment by moment. End
 * removes the match, so that one test can play several.
 */
#include "tutorial/MatchRecorder.h"
#include "data/AppConst.h"
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "engine/Files.h"
#include "engine/TestFolder.h"
#include "services/Util.h"

#include <cmath>
#include <numbers>

namespace drevan {
namespace {

/// A match that a recorder leads, without a screen.
class MatchRecorderTest : public LaunchedMatch {
protected:
    /// The positions of the ball and all players, by match time.
    using Play = std::map<uint64_t, std::vector<IntVector3>>;

    MatchRecorderTest()
    {
        // Gives the scripts a Network table whose result function does nothing.
        state.Run("Network = {OnCSGameResult = function() end}", "test");
        engine.persistentFolder = folder.path;
    }

    Launch& Start()
    {
        Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
        launch.InitGame(NewData(), DemoContent(), {.skipsKickOff = true});
        launch.GameStart();
        return launch;
    }
    /// Returns a record that starts from the current situation, with a user who runs about and presses various buttons.
    InputRecord Situation()
    {
        // A match whose clock still shows 0 is run first, so that the record starts in the middle
        // of play.
        if (match->ShownClock() == 0) Run(1000);
        InputRecord record = InputRecord::Of(*match);
        record.seed = 5;
        for (int i = 0; i < 500; ++i) {
            // The stick changes x every 30 steps and y every 50, at different times. In step 60, x
            // is 2 * 10000 - 8000 = 12000 and y is 1 * 10000 - 3000 = 7000. Neither is ever 0, so
            // the fallback for a zero direction isn't needed.
            const IntVector3 direction{i / 30 % 3 * 10000 - 8000, i / 50 % 2 * 10000 - 3000, 0};
            // A button is held for the first 8 of every 40 steps, and then it is the next one's
            // turn. In step 45, 45 % 40 = 5 is below 8 and 45 / 40 = 1, so the button after the
            // long pass is down.
            record.steps.push_back({.buttons = i % 40 < 8 ? 1u << (e_ButtonFunction_LongPass + i / 40 % 5) : 0,
                                    .direction = direction.NormalizedOr({})});
        }
        return record;
    }
    static std::shared_ptr<TutorialProcess> Process(InputRecord input, const std::string& events = "",
                                                    const std::string& about = "")
    {
        // The document has a single record, A. The text in `about` becomes its attributes and
        // `events` its content.
        const std::string document = "<Process><Record ID='A' " + about + ">" + events + "</Record></Process>";
        // The reader asks for files by name: A.txt is the input, and any other name gets the
        // document.
        return TutorialProcess::Read("Test",
                                     [&](std::string_view name) { return name == "A.txt" ? input.Write() : document; });
    }
    // Without a process, the recorder records a set piece instead of playing a record.
    MatchRecorder& AddRecorder(Launch& launch, std::shared_ptr<const TutorialProcess> process)
    {
        return launch.Object().AddComponent<MatchRecorder>(launch, std::move(process));
    }

    /// Runs the match until `isOver`. Returns what was played while the recorder was in the given state.
    Play Watch(Launch& launch, RecorderState during, const std::function<bool()>& isOver)
    {
        Play play;
        const MatchRecorder& recorder = *launch.Object().GetComponent<MatchRecorder>();
        const TestWatcher watcher(launch, [&](Match& match) {
            if (recorder.State() != during) return;
            // The match time is the key, so a second call at the same time replaces the entry
            // instead of adding one.
            std::vector<IntVector3>& places = play[match.SimTime()];
            places = {match.ball.CurrentPos()};
            for (PlayerIndex player = 0; player < kMaxPlayers; ++player)
                places.push_back(match.PlayerByIndex(player)->Position());
        });
        // The limit keeps a condition that is never met from hanging the test. `isOver` is called
        // before each frame and once more after the loop, so a condition that counts its calls
        // must stay true once it has been met.
        for (int i = 0; i < 5000 && !isOver(); ++i)
            engine.Frame(1 / 30.0);
        EXPECT_TRUE(isOver());
        return play;
    }
    void End(Launch& launch)
    {
        launch.Object().Destroy();
        // A frame without duration lets the object go before another match is started.
        engine.Frame(0);
    }

    const TestFolder folder;
};

// A record must bring its whole situation with it, so what happened in the match before mustn't
// matter. The same record is played after nothing, after a red card and after a change of phase,
// and the times and positions must be equal. Slow motion may change how long playing takes, but
// not where anybody is.
TEST_F(MatchRecorderTest, ReplaysARecordIdentically)
{
    const InputRecord input = Situation();
    const auto play = [&](const std::string& events, const std::function<void(Match&)>& before) {
        Launch& launch = Start();
        launch.Do(before);
        engine.Frame(2);
        const MatchRecorder& recorder = AddRecorder(launch, Process(input, events));
        // The recorder is told that a set piece has begun, which gives it the occasion to start
        // the record.
        launch.Do([](Match& match) { match.outbox.Send(SetPieceBegun{}); });
        const Play seen = Watch(launch, RecorderState::Playing, [&] { return !recorder.Enable; });
        End(launch);
        return seen;
    };
    const Play first = play("", [](Match&) {});
    EXPECT_GE(first.size(), 500);
    EXPECT_EQ(first.begin()->first, input.time);
    EXPECT_EQ(play("", [](Match& match) { match.PlayerByIndex(3)->GiveRedCard(match.SimTime()); }), first);
    EXPECT_EQ(play("", [](Match& match) { match.referee.NextPhase(true); }), first);
    // In seconds of the match clock, of which 24 are a second of play
    const int32_t time = GameDefines::ShownSeconds(input.time);
    // The first event has no Time and ends 50 shown seconds after the start. The second lasts from
    // 150 to 200. Each covers 50 / 24, or about two seconds of play.
    const std::string events = fmt::format(
        R"(<Event Name="SlowMotion" PlayRate="0.3" EndTime="{}"/>
           <Event Name="SlowMotion" PlayRate="0.3" EndTime="{}" Time="{}"><Tip Time="{}"/></Event>)",
        time + 50, time + 200, time + 150, time + 160);
    const Play slow = play(events, [](Match&) {});
    // At 0.3 times the usual speed, two seconds of play take about 140 frames more.
    EXPECT_NEAR(int(slow.size()), int(first.size()) + 278, 20) << "slow motion twice, for two seconds each";
    // Slow motion can pass through other match times, so only the moments that both runs contain
    // are compared.
    for (const auto& [when, places] : first)
        EXPECT_TRUE(!slow.contains(when) || slow.at(when) == places) << when;
}

/// A developer records a set piece, and playing the record must lead to the same positions.
TEST_F(MatchRecorderTest, PlaysWhatWasRecorded)
{
    using enum SetPieceType;
    for (const SetPieceType kind : {KickOff, ThrowIn, FreeKick}) {
        const bool isKickOff = kind == KickOff;
        Launch& launch = Start();
        MatchRecorder& recorder = AddRecorder(launch, nullptr);
        if (!isKickOff) {
            // A kick-off is recorded from the start of the match, but the other kinds need six
            // seconds of play first.
            for (int i = 0; i < 60; ++i)
                engine.Frame(0.1);
            launch.Do([kind](Match& match) {
                // The ball is put far out to the side, at the height of a ball on the ground or
                // just above, and the referee makes it a throw-in.
                if (kind == ThrowIn) return match.ball.SetPosition({0, 360000, 1599});
                match.ClearBallInPlay();
                const uint64_t time = match.SimTime();
                // The whole state is cleared before the free kick is filled in, so nothing of an
                // earlier decision is left.
                RefereeState& referee = State(match.referee) = {};
                referee.setPieceType = kind;
                referee.position = {250000, 50000, 0};
                referee.stopTime = time;
                // Both times lie after the stop, so the recorder has time to notice the set piece
                // before play resumes.
                referee.placeTime = referee.resumeTime = time + 1000;
            });
        }
        launch.Do([](Match& match) { match.inputs.recordsNextSetPiece = true; });
        for (int i = 0; i < 300 && recorder.State() != RecorderState::Prepare; ++i)
            engine.Frame(1 / 30.0);
        for (int i = 0; i < 30; ++i) // the recorder waits for the stick
            engine.Frame(1 / 30.0);
        // Thirty idle frames must not have started the recording. Pressing Right below does.
        ASSERT_EQ(recorder.State(), RecorderState::Prepare);
        engine.input.Press("Right");
        int frames = 0;
        const Play recorded = Watch(launch, RecorderState::Recording, [&] {
            // Each key is held for ten frames in every period of its own. S goes down at frame 5
            // and up at 15, then down at 42 and up at 52. The differing periods make the keys
            // overlap in changing ways.
            for (const auto& [key, every] : {std::pair("S", 37), {"D", 90}, {"Up", 50}, {"E", 61}}) {
                if (frames % every == 5) engine.input.Press(key);
                if (frames % every == 15) engine.input.Release(key);
            }
            return ++frames > 500;
        });
        engine.input.Release("Right");
        recorder.StopRecord();
        engine.Frame(0.1);
        EXPECT_FALSE(recorder.Enable);
        End(launch);

        const auto file = engine::ReadFile(Util::DataPath() + "Art/SceneFirstMatchPrefab/record0.txt");
        const auto input = InputRecord::Read(file.value_or(""), "record0.txt");
        ASSERT_TRUE(input);
        // Only a record of the kick-off starts at match time 0, and it has no restart to name.
        EXPECT_EQ(input->time == 0, isKickOff);
        EXPECT_EQ(input->restart, isKickOff ? None : kind);
        Launch& again = Start();
        const MatchRecorder& playback = AddRecorder(again, Process(*input));
        const Play played = Watch(again, RecorderState::Playing, [&] { return !playback.Enable; });
        End(again);
        size_t compared = 0;
        for (const auto& [when, places] : recorded) {
            // The two runs needn't cover quite the same times. The count below makes sure that
            // enough moments were really compared.
            if (!played.contains(when)) continue;
            ASSERT_EQ(played.at(when), places) << when;
            ++compared;
        }
        EXPECT_GE(compared, 400);
    }
}

// The record is short and asks for two things in turn, a direction of the stick and a held button.
// At each, the recorder must pause until exactly that input comes.
TEST_F(MatchRecorderTest, WaitsForTheRequestedInput)
{
    InputRecord input = Situation();
    input.steps.resize(30);
    Launch& launch = Start();
    const MatchRecorder& recorder =
        AddRecorder(launch, Process(input, R"(<Event Name="Dialog" ID="0"/><Event Name="Joystick" Dir="1"/>
                                       <Event Name="HoldButton" Button="Shot"/>)"));
    const auto framesUntil = [&](RecorderState state) {
        int frames = 0;
        // Returns 0 if the state is already reached and 60 if it isn't reached in time, so a
        // result of 60 below means that the recorder kept waiting.
        while (recorder.State() != state && ++frames < 60)
            engine.Frame(1 / 30.0);
        return frames;
    };
    // Dir="1" asks for 90 degrees. The stick may be up to 30 degrees off.
    const auto push = [&](double degrees) {
        engine.input.SetAxis(TouchInputDevice::kStickX, float(std::cos(degrees * std::numbers::pi / 180)));
        engine.input.SetAxis(TouchInputDevice::kStickY, float(std::sin(degrees * std::numbers::pi / 180)));
    };
    EXPECT_LT(framesUntil(RecorderState::Paused), 60);
    engine.input.Press(TouchInputDevice::kPitch);
    // From 90 degrees, 59.9 is 30.1 away and must not count, while 61 is 29 away and must.
    push(59.9);
    EXPECT_EQ(framesUntil(RecorderState::Playing), 60);
    push(61);
    EXPECT_LE(framesUntil(RecorderState::Playing), 2);
    push(0);
    EXPECT_LT(framesUntil(RecorderState::Paused), 60);
    // The stick alone doesn't meet the second request, which is for a button.
    EXPECT_EQ(framesUntil(RecorderState::Playing), 60);
    engine.input.Press("Shot2");
    // Half a second is 15 frames at this rate. The button must be held that long before the record
    // goes on.
    EXPECT_EQ(framesUntil(RecorderState::Playing), 17) << "half a second";
    engine.input.Release("Shot2");
    engine.input.Release(TouchInputDevice::kPitch);
    push(0);
    End(launch);
}

/// Play may be stopped while the user has a task in slow motion.
TEST_F(MatchRecorderTest, AsksForNothingOnceItHasStopped)
{
    const InputRecord input = Situation();
    const int32_t end = GameDefines::ShownSeconds(input.time) + 300;
    Launch& launch = Start();
    const MatchRecorder& recorder = AddRecorder(
        launch, Process(input, fmt::format(R"(<Event Name="SlowMotion" PlayRate="0.3" EndTime="{}"/>)", end) +
                                   R"(<Event Name="ClickButton" Button="Shot"/>)"));
    for (int i = 0; i < 60 && recorder.State() != RecorderState::Paused; ++i)
        engine.Frame(1 / 30.0);
    EXPECT_EQ(launch.userInput.Layout().awaitedButton, e_ButtonFunction_Shot);
    launch.Do([](Match& match) { match.outbox.Send(RecorderCalled{RecorderCalled::For::SetPiece}); });
    engine.Frame(0.1);
    EXPECT_FALSE(recorder.Enable);
    // This value stands for no button, so the user is no longer asked to shoot.
    EXPECT_EQ(launch.userInput.Layout().awaitedButton, e_ButtonFunction_Size);
    End(launch);
}

/// In a coached record the computer plays for the user. Afterwards the user takes over the record's team by moving the
/// stick.
TEST_F(MatchRecorderTest, CoachesUntilTheUserRuns)
{
    InputRecord input = Situation();
    input.steps.resize(30);
    // The record belongs to side 1, which the user has to take over from the computer at the end.
    input.side = 1;
    Launch& launch = Start();
    // The goal with its long time limit keeps the recorder in charge after the 30 steps have been
    // played.
    AddRecorder(launch, Process(input, "<Event Name='Goal' TimeOut='99999'/>", "CoachMode='1'"));
    // It starts as true, so the first check can pass only if the watcher has really been called.
    bool hasUserControl = true;
    const TestWatcher watcher(launch, [&](const Match& match) { hasUserControl = match.UserTeam().HasUserControl(); });
    const auto run = [&] {
        for (int i = 0; i < 40; ++i)
            engine.Frame(1 / 30.0);
        return hasUserControl;
    };
    EXPECT_FALSE(run());
    EXPECT_FALSE(run()) << "the record has ended";
    engine.input.Press("Up");
    EXPECT_TRUE(run());
    engine.input.Release("Up");
    End(launch);
}

/// The players may only move to their places for the next half behind the mask, even if a restart has ended the record.
TEST_F(MatchRecorderTest, EndsAHalfBehindTheMask)
{
    Launch& launch = Start();
    const MatchRecorder& recorder = AddRecorder(launch, Process(Situation(), "", "NextID='NextPhase'"));
    bool isMasked = false;
    TestWatcher watcher(launch, [](Match&) {});
    watcher.On<RestartMask>(
        [&](const RestartMask&, const Match& match) { isMasked = match.referee.State().taker == kNobody; });
    for (int i = 0; i < 60 && recorder.State() != RecorderState::Playing; ++i)
        engine.Frame(1 / 30.0);
    launch.Do([](Match& match) {
        match.ClearBallInPlay();
        // The referee is made to wait for the recorder, as at the end of a half, and the call for
        // a set piece then ends the record.
        State(match.referee).waitsForRecorder = true;
        match.outbox.Send(RecorderCalled{RecorderCalled::For::SetPiece});
    });
    for (int i = 0; i < 60 && !isMasked; ++i)
        engine.Frame(1 / 30.0);
    EXPECT_TRUE(isMasked);
    End(launch);
}

/// If the task is to win the ball, the opponents' earlier touches mustn't count as losing it.
TEST_F(MatchRecorderTest, WaitsUntilTheBallIsWon)
{
    constexpr size_t kOpponent = 20;
    InputRecord input = Situation();
    input.steps.resize(10);
    input.ball = {0, 0, 0};
    // Clears the middle by moving everyone 150000 further from the line y = 0. A player at -20000
    // goes to -170000, and one at 0 goes to 150000.
    for (IntVector3& place : input.places)
        place.y += place.y < 0 ? -150000 : 150000;
    // This comes after the loop, which would otherwise move the opponent away from the ball as
    // well.
    input.places[kOpponent] = {4000, 0, 0};
    input.owner = match->PlayerByIndex(kOpponent)->GetPlayerData().DatabaseID;
    Launch& launch = Start();
    const MatchRecorder& recorder = AddRecorder(launch, Process(input, "<Event Name='FreeControl' TimeOut='99999'/>"));
    // Runs up to 60 frames and returns whether the recorder still leads. Before each one, the
    // ball, its last touch and the possession of the user's team are set again, because the
    // running match changes them.
    const auto stillLeads = [&](int32_t ownPossession) {
        for (int i = 0; i < 60 && recorder.Enable; ++i) {
            launch.Do([&](Match& match) { // the opponent has kicked the ball far away
                if (recorder.State() != RecorderState::None) return;
                match.ball.SetPosition({0, 300000, 0});
                State(match).lastTouchTeamIndex = 1 - match.UserSide();
                State(match.data).roundPossessionMs[match.UserSide()] = ownPossession;
            });
            engine.Frame(1 / 30.0);
        }
        return recorder.Enable;
    };
    EXPECT_TRUE(stillLeads(2000)) << "the match waits for the user";
    engine.input.Press("Up");
    // The user is running now, but the team hasn't had the ball yet, so it can't have lost it.
    // With 2000 ms of possession, the same touch ends the task.
    EXPECT_TRUE(stillLeads(0));
    EXPECT_FALSE(stillLeads(2000));
    engine.input.Release("Up");
    End(launch);
}

TEST_F(MatchRecorderTest, EndsARecordOnRequest)
{
    const InputRecord input = Situation();
    const auto process =
        Process(input, "<Event Name='ClickButton' Button='Pass'/><Event Name='Goal' TimeOut='99999'/>");
    // Both requests come while the recorder waits for the pass. Skipping finishes the recorder,
    // while stopping ends only the record and leaves the task to score a goal.
    for (const bool isSkipped : {true, false}) {
        Launch& launch = Start();
        MatchRecorder& recorder = AddRecorder(launch, process);
        const auto waitFor = [&](RecorderState state) {
            for (int i = 0; i < 100 && recorder.State() != state; ++i)
                engine.Frame(1 / 30.0);
            EXPECT_EQ(recorder.State(), state);
        };
        waitFor(RecorderState::Paused);
        isSkipped ? recorder.SkipRecord() : recorder.StopPlay();
        waitFor(RecorderState::None);
        EXPECT_EQ(recorder.Enable, !isSkipped) << "the user may still try to score";
        EXPECT_EQ(launch.ProcessNum, Lockstep::kStepTicks); // the match runs
        recorder.OnBallOwnerTeamSwitch();                   // when the ball is lost, the record begins again
        if (!isSkipped) waitFor(RecorderState::Playing);
        End(launch);
    }
}

/// A match must continue with any damaged record that can still be read.
TEST_F(MatchRecorderTest, SurvivesDamagedRecords)
{
    InputRecord input = Situation();
    input.steps.resize(10);
    const std::string bytes = input.Write();
    int played = 0;
    // Only the first 60 bytes are damaged, one in each round. Flipping the bits of 0x55 changes a
    // byte whatever its value.
    for (size_t at = 0; at < 60; ++at) {
        std::string changed = bytes;
        changed[at] = char(changed[at] ^ 0x55);
        const auto record = InputRecord::Read(changed, "changed.txt");
        // A record that is refused can't disturb a match, so only those that can be read are
        // played.
        if (!record) continue;
        Launch& launch = Start();
        const MatchRecorder& recorder = AddRecorder(launch, Process(*record));
        for (int i = 0; i < 60; ++i)
            engine.Frame(1 / 30.0);
        played += !recorder.Enable;
        EXPECT_FALSE(recorder.Enable) << at;
        End(launch);
    }
    // Without this, the test would also pass if every damaged record were refused.
    EXPECT_GT(played, 10);
}

} // namespace
} // namespace drevan
