/*
 * Runs the program as a whole, either inside the test's process or as child processes, and judges
 * it by its exit code, log, printed report and the state of the match. The fixture supplies a
 * folder with short matches and a fixed seed, so that runs can be compared. Tests that need to
 * step in drive the frames themselves and watch Launch::Instance(), which is null until there is a
 * match; the others leave the loop to Run().
 */
#include "app/Program.h"
#include "data/ConfigMgr.h"

#include "app/boot/LoadResource.h"
#include "app/MainManager.h"
#include "app/OtherThreads.h"
#include "app/scenes/LevelManager.h"
#include "app/ShortGame.h"
#include "app/SmallProgram.h"
#include "data/GameDefines.h"
#include "driver/Launch.h"
#include "driver/TestWatcher.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "relay/MatchServer.h"
#include "services/MatchDataManager.h"

#include <gtest/gtest.h>
#include <SDL.h>

#ifdef __SANITIZE_ADDRESS__
/// Keeps libraries from being unloaded. Otherwise memory that a graphics driver holds in its own variables would count
/// as leaked.
extern "C" int dlclose(void*) noexcept { return 0; }
#endif

using namespace drevan;

namespace {

// The log level and the match times are shared by the whole process. Without the reset, the short
// times of this fixture's matches would carry over into later tests.
class ProgramTest : public testing::Test {
protected:
    ProgramTest() { engine::Log::minLevel = engine::LogLevel::Warning; } // as in the program itself
    ~ProgramTest() override { GameDefines::CalculateMatchTime({}); }     // back to the default times
    ProgramOptions Options() const { return {.folder = game.folder.path.string(), .seed = 7}; }

    const ShortGame game;
};

/// This includes matches that ask the user something or let them try again.
TEST_F(ProgramTest, AWatchedMatchEqualsItsReport)
{
    for (const char* match : {"friendly", "first", "story"}) {
        SCOPED_TRACE(match);
        ProgramOptions options = Options();
        options.match = match;
        options.isReport = true;
        // GoogleTest allows one capture of the output at a time, so each has to be fetched before
        // the next begins.
        testing::internal::CaptureStdout();
        engine::LogCapture log;
        EXPECT_EQ(Program(options).Run(), 0);
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 0u);
        const std::string reported = testing::internal::GetCapturedStdout();
        // Without this check, two runs that print nothing would count as equal below.
        EXPECT_NE(reported.find("Possession"), std::string::npos);

        // Folder, seed and match stay as they were, so just the way of running differs.
        options.isReport = false;
        options.isWatched = true;
        testing::internal::CaptureStdout();
        {
            // The block ends the program before its output is fetched.
            SmallProgram program(options);
            const auto isOver = [] { return Launch::Instance() && Launch::Instance()->IsOver(); };
            // The limit of 1000 frames, about 333 seconds of game time, keeps a match that never
            // ends from blocking the test.
            for (int i = 0; i < 1000 && !isOver(); ++i)
                program.engine.Frame(1.0 / 3);
            // Gives the program one more update after the end of the match without letting time
            // pass.
            program.engine.Frame(0);
        }
        EXPECT_EQ(testing::internal::GetCapturedStdout(), reported);
    }
}

TEST_F(ProgramTest, AnImpossibleMatchEndsTheProgram)
{
    // There is no match "chess", and the tutorial "first" can't be played against a rival.
    constexpr std::pair<const char*, const char*> kCases[] = {{"chess", ""}, {"first", "127.0.0.1"}};
    for (const auto& [match, host] : kCases) {
        ProgramOptions options = Options();
        options.match = match;
        options.host = host;
        engine::LogCapture log;
        EXPECT_EQ(Program(options).Run(), 1);
        // The message has to name the match that was asked for; other lines may be in the log as
        // well.
        EXPECT_TRUE(std::ranges::any_of(log.Lines(),
                                        [&](const auto& line) { return line.text.find(match) != std::string::npos; }));
    }
}

TEST_F(ProgramTest, AMatchWithoutTeamsEndsTheProgram)
{
    ProgramOptions options = Options();
    options.match = "friendly";
    SmallProgram program(options);
    MatchDataManager* manager = nullptr;
    // The manager can be null during the first frames, so it is fetched again after each one. The
    // loop stops as soon as there is data, to remove it before the match starts.
    for (int i = 0; i < 1000 && !(manager && manager->MatchData()); ++i) {
        program.engine.Frame(0.05);
        AwaitOtherThreads();
        manager = MainManager::Instance()->MatchDataManager();
    }
    manager->UnloadData(); // as if the scripts had failed to make the teams
    const engine::LogCapture log;
    EXPECT_EQ(program.Run(), 1);
    EXPECT_TRUE(log.Contains("Can't start a match"));
}

/// Without options, only the first start asks for consent and copies the game's data. In any case the user plays after
/// a few seconds of waiting.
TEST_F(ProgramTest, AsksForConsentOnceAndStartsQuickly)
{
    // The folder of the fixture already holds complete data, so this test needs one with nothing
    // but the resources. Both rounds share it, which makes the second a later start.
    const TestFolder folder;
    std::filesystem::create_symlink(DREVAN_BUILD_DIR "/game/resources", folder.path / "resources");
    for (const bool isFirst : {true, false}) {
        SmallProgram program({.folder = folder.path.string()});
        engine::Engine& engine = program.engine;
        // The frame between pressing and releasing lets the program see the key held down.
        const auto press = [&] {
            engine.Frame(0.05);
            engine.input.Press("Return");
            engine.Frame(0.05);
            engine.input.Release("Return");
        };
        // Adds up over all waits of a round, while the frames of press and those before the
        // consent don't count. The limit below is therefore for menu and match together.
        double waited = 0;
        const auto waitFor = [&](const std::function<bool()>& condition) {
            // The condition alone isn't enough, as the loading screen may still cover what was
            // found.
            for (; waited < 100 && !(condition() && !engine.scene.Find("Loading")); waited += 0.05) {
                engine.Frame(0.05);
                AwaitOtherThreads();
            }
            return waited < 100;
        };
        const auto waitForMenu = [&] { return waitFor([&] { return engine.scene.Find("MainPanel"); }); };
        const auto waitForMatch = [&] { return waitFor([] { return Launch::Instance(); }); };

        // On the first start, 60 frames of 0.05 seconds give the program 3 seconds in which it
        // must not begin without consent. On the second, no frame has run yet when this is
        // checked.
        for (int i = 0; isFirst && i < 60; ++i)
            engine.Frame(0.05);
        EXPECT_FALSE(LoadResource::Instance()->resStarted);
        if (isFirst) press(); // gives the consent
        ASSERT_TRUE(waitForMenu());
        press();
        ASSERT_TRUE(waitForMatch());
        EXPECT_LT(waited, isFirst ? 12 : 8);
        EXPECT_FALSE(engine.scene.Find("Tools")); // only shown with the option --tools

        LevelManager::inst->LeaveMatch();
        ASSERT_TRUE(waitForMenu());
        press();
        EXPECT_TRUE(waitForMatch());
    }
}

/// The user passes at kick-off, pauses the match, resumes it, unplugs the controller and closes the window.
TEST_F(ProgramTest, CanBePlayedWithAController)
{
    SmallProgram program(Options());
    const int pad = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                              SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(pad, 0) << SDL_GetError();
    // The test needs a handle of its own to set the buttons of the virtual controller.
    SDL_Joystick* stick = SDL_JoystickOpen(pad);

    /// The state of the match at its last hand-over.
    struct {
        // Changes only when the watcher is called, so during a pause the last values stay.
        uint64_t time = 0;
        bool isKickOff = false, isPlaying = false;
    } seen;
    // Checks the condition before each frame and returns whether it holds at the end. Without a
    // condition, it runs the full number of frames.
    const auto run = [&](
                         int frames, const std::function<bool()>& end = [] { return false; }) {
        for (int i = 0; i < frames && !end(); ++i)
            program.engine.Frame(1 / 30.0);
        return end();
    };
    const auto waitForKickOff = [&] { // with longer frames, to draw fewer pictures
        for (int i = 0; i < 60 && !seen.isKickOff; ++i)
            program.engine.Frame(1 / 6.0);
        return seen.isKickOff;
    };
    // Two frames down and two frames up make each push a separate one, even for the same button
    // twice.
    const auto push = [&](SDL_GameControllerButton button) {
        SDL_JoystickSetVirtualButton(stick, button, 1);
        run(2);
        SDL_JoystickSetVirtualButton(stick, button, 0);
        run(2);
    };
    // Empty at first because a watcher needs an existing match. It is declared after the program
    // and the values it writes, so it is destroyed before them.
    std::optional<TestWatcher> watcher;
    const auto watch = [&] {
        ASSERT_TRUE(run(1000, [] { return Launch::Instance(); }));
        watcher.emplace(*Launch::Instance(), [&](const Match& match) {
            seen = {match.SimTime(), match.IsBallInPlay() && match.IsSetPieceRunning(), match.IsOpenPlay()};
        });
    };
    watch();
    ASSERT_TRUE(waitForKickOff());
    push(SDL_CONTROLLER_BUTTON_A);
    EXPECT_TRUE(run(30, [&] { return seen.isPlaying; }));
    EXPECT_TRUE(Launch::Instance()->userInput.UseJoystick());

    push(SDL_CONTROLLER_BUTTON_START);
    // Read after the push has run its four frames, so the pause has had time to take effect.
    const uint64_t stopped = seen.time;
    run(10);
    EXPECT_EQ(seen.time, stopped);
    push(SDL_CONTROLLER_BUTTON_START);
    run(80);
    EXPECT_GT(seen.time, stopped);

    // The handle is closed before its device goes away, and the two frames let the program notice
    // the loss.
    SDL_JoystickClose(stick);
    SDL_JoystickDetachVirtual(pad);
    run(2);
    EXPECT_FALSE(Launch::Instance()->userInput.UseJoystick());

    SDL_Event close{};
    close.type = SDL_QUIT;
    SDL_PushEvent(&close);
    // Run() has to find the waiting event and return after exactly one more frame.
    const int64_t frames = program.engine.clock.FrameCount();
    EXPECT_EQ(program.Run(), 0);
    EXPECT_EQ(program.engine.clock.FrameCount(), frames + 1);
}

/// Runs two processes, which end with the test, and a server between them like one on the internet.
TEST_F(ProgramTest, TwoProgramsPlayOneMatch)
{
    // Each program gets a folder of its own, so they don't share files.
    const ShortGame other;
    MatchServer server;
    const auto start = [&](int side, const TestFolder& folder) {
        // With exec, the program replaces the shell, so the kill signal reaches it and pclose
        // returns its exit code. The variables are removed because children inherit them, and
        // SmallProgram sets SDL_VIDEODRIVER in this process.
        const std::string command = fmt::format(
            "exec setpriv --pdeathsig KILL env -u SDL_VIDEODRIVER -u DISPLAY -u WAYLAND_DISPLAY \"{}/drevan\" --join "
            "127.0.0.1:{} --side {} --watch {}",
            DREVAN_BUILD_DIR, server.Port(), side, folder.path.string());
        return popen(command.c_str(), "r");
    };
    // Both have to be started before either is read to its end, since neither can play without the
    // other.
    const std::array programs = {start(0, game.folder), start(1, other.folder)};
    std::array<std::string, 2> reports;
    for (const int side : {0, 1}) {
        char line[256];
        // Lines longer than 255 characters arrive in pieces, which are simply joined again.
        while (fgets(line, sizeof line, programs[side]))
            reports[side] += line;
        EXPECT_EQ(pclose(programs[side]), 0);
    }
    EXPECT_EQ(reports[0], reports[1]);
    EXPECT_NE(reports[0].find("Possession"), std::string::npos) << reports[0];
}

} // namespace
