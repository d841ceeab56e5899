/*
 * Checks that scripts run in step with the engine's frames. A component passes the engine's frame
 * callbacks on to the script state that it owns, and the scripts append words to the global text.
 * The fixture's Frame runs one engine frame, then returns and empties that text, so the tests
 * compare the words as well as their order.
 */
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Routine.h"
#include "engine/SceneObject.h"
#include "script/Class.h"
#include "script/State.h"

#include <gtest/gtest.h>

#include <thread>

using namespace drevan;

namespace {

/// Runs the scripts as an application does.
struct Loop : engine::Component {
    void OnFrame() override { state.Frame(GetEngine().clock.FrameTime()); }
    void OnLateFrame() override { state.LateFrame(); }
    void OnFixedStep() override { state.FixedStep(0.02); }

    engine::Routine Load(double seconds) { co_await engine::Seconds(seconds); }

    script::State state;
};

class FrameTest : public testing::Test {
protected:
    FrameTest()
    {
        loop.state.RunRoutinesOn(loop);
        script::Class<Loop>(loop.state, "Loop").Function("Load", &Loop::Load);
        loop.state.Globals().Set("loop", &loop);
        Run("text = '' function Say(word) text = text .. word .. ' ' end");
    }
    void Run(const std::string& script) { EXPECT_TRUE(loop.state.Run(script, "test")); }
    /// Runs a frame and returns what the scripts have said in it.
    std::string Frame(double seconds = 0.01)
    {
        // What was said since the last call is returned too, such as the "start" of a routine that
        // runs up to its first wait before any frame.
        engine.Frame(seconds);
        const std::string text = loop.state.Globals().Get<std::string>("text");
        Run("text = ''");
        return text;
    }

    engine::Engine engine;
    Loop& loop = engine.scene.Create("Loop").AddComponent<Loop>();
};

} // namespace

TEST_F(FrameTest, ScriptsFollowTheFrames)
{
    Run(R"(
        local owner = {Step = function(self, seconds) Say("fixed" .. seconds) end}
        FixedStepEvent:Add(owner.Step, owner)
        LateFrameEvent:Add(function() Say("late") end)
        local function once() Say("once") FrameEvent:Remove(once) end
        FrameEvent:Add(function() Say("frame") FrameEvent:Remove(last) end)
        FrameEvent:Add(once)
        FrameEvent:Add(function() error("oh") end)
        last = function() Say("never") end
        FrameEvent:Add(last)
    )");
    engine::LogCapture log;
    EXPECT_EQ(Frame(0.02), "fixed0.02 frame once late ");
    EXPECT_TRUE(log.Contains("test:8: oh"));
    EXPECT_EQ(Frame(0.01), "frame late ");
}

TEST_F(FrameTest, FinalizersOfScriptsWaitForTheNextFrame)
{
    // Nothing refers to the new userdata after this line, so the collection below finds it, but
    // its finalizer has to wait.
    Run("getmetatable(newproxy(true)).__gc = function() Say('collected') error('oh') end");
    loop.state.CollectGarbage();
    EXPECT_EQ(loop.state.Globals().Get<std::string>("text"), "");
    engine::LogCapture log;
    EXPECT_EQ(Frame(), "collected ");
    EXPECT_TRUE(log.Contains("test:1: oh"));
}

TEST_F(FrameTest, RoutinesSpreadOverFrames)
{
    Run(R"(
        Routine.Start(function() Routine.WaitFrame() error(setmetatable({}, {__tostring = error})) end)
        Routine.Start(function(name)
            Say(name)
            Routine.WaitFrame() Say("next")
            Routine.WaitFrameEnd() Say("end")
            Routine.WaitSeconds(1) Say("second")
            Routine.WaitUntil(function() return go end) Say("went")
            Routine.WaitFor(loop:Load(0.5)) Say("loaded")
            Routine.WaitFor(Routine.Start(function() Routine.WaitFrame() Say("inner") end)) Say("outer")
            error("oh")
        end, "start")
        local stopped = Routine.Start(function() Routine.WaitFrame() Say("never") end)
        Routine.Stop(stopped)
        LateFrameEvent:Add(function() Say("late") end)
    )");
    engine::LogCapture log;
    EXPECT_EQ(Frame(), "start next late end ");
    EXPECT_TRUE(log.Contains("an error object of type table"));
    EXPECT_EQ(Frame(0.5), "late ");
    EXPECT_EQ(Frame(0.5), "second late ");
    Run("go = true");
    EXPECT_EQ(Frame(), "went late ");
    // Load(0.5) began in the frame that said "went". These two frames of 0.25 seconds complete its
    // time, and the script that waits for it goes on one frame later.
    EXPECT_EQ(Frame(0.25), "late ");
    EXPECT_EQ(Frame(0.25), "late ");
    EXPECT_EQ(Frame(), "loaded late ");
    EXPECT_EQ(Frame(), "inner outer late ");
    EXPECT_TRUE(log.Contains("test:11: oh"));
    EXPECT_EQ(Frame(), "late ");
}

TEST_F(FrameTest, CallbacksOfOtherThreadsRunInTheNextFrame)
{
    std::function<void(const std::string&)> report;
    script::Class<FrameTest>(loop.state, "Worker")
        .Static("Start", [&report](std::function<void(const std::string&)> f) { report = std::move(f); });
    Run("Worker.Start(Say)");
    std::thread([&] {
        // The script function is both called and released on this thread. The join makes sure that
        // this is over before the text is checked.
        report("done");
        report = nullptr;
    }).join();
    EXPECT_EQ(loop.state.Globals().Get<std::string>("text"), "");
    EXPECT_EQ(Frame(), "done ");
}
