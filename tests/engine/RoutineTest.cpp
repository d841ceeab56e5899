/*
 * Checks when routines resume, how they wait for each other, how they are stopped and where their
 * exceptions go. The tests call Frame by hand while a Worker and its routines write to one string,
 * so that the place of a routine's step between OnFrame ("f") and OnLateFrame ("l") can be read
 * from the text.
 */
#include "engine/Routine.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace drevan::engine;

namespace {

struct Worker : Component {
    void OnFrame() override { steps += "f"; }
    void OnLateFrame() override { steps += "l"; }

    // The closing parenthesis is missing if the part throws or is stopped while it waits.
    Routine Wait(Routine part)
    {
        steps += "(";
        co_await std::move(part);
        steps += ")";
    }
    Routine Fail()
    {
        co_await NextFrame();
        throw std::runtime_error("no such file");
    }
    // The pointer is taken by value and so lives as long as the routine; its use count tells
    // whether the routine still exists. The value stays 1, so the wait never ends by itself.
    Routine Hold(std::shared_ptr<int> resource)
    {
        co_await Until([&] { return *resource < 0; });
    }
    std::string steps;
};

class RoutineTest : public testing::Test {
protected:
    Engine engine;
    Worker& worker = engine.scene.Create("Worker").AddComponent<Worker>();
};

} // namespace

TEST_F(RoutineTest, ResumesAtTheRightTime)
{
    // A coroutine doesn't copy the captures of its lambda, so the lambda has to exist for as long
    // as the routine runs.
    const auto run = [&]() -> Routine {
        co_await NextFrame();
        worker.steps += "1";
        co_await EndOfFrame();
        worker.steps += "2";
        co_await EndOfFrame();
        worker.steps += "3";
        co_await Seconds(1);
        worker.steps += "4";
        co_await RealSeconds(1);
        worker.steps += "5";
    };
    worker.StartRoutine(run());
    engine.clock.timeScale = 0.5f;
    // NextFrame resumes after OnFrame, EndOfFrame after OnLateFrame, and a second EndOfFrame waits
    // for the following frame. Seconds(1) starts at the end of frame 2, at game time 1; each frame
    // adds 0.5, so it ends in frame 4. RealSeconds ignores the time scale and needs one frame.
    for (const char* expected : {"f1l2", "fl3", "fl", "f4l", "f5l"}) {
        worker.steps.clear();
        engine.Frame(1);
        EXPECT_EQ(worker.steps, expected);
    }
}

TEST_F(RoutineTest, AwaitsOtherRoutines)
{
    bool ready = false;
    worker.StartRoutine(worker.Wait(worker.Wait(Until([&] { return ready; }))));
    engine.Frame(0);
    EXPECT_EQ(worker.steps, "((fl");
    ready = true;
    engine.Frame(0);
    // Both routines end in the same frame: the outer one goes on as soon as the inner one is done.
    EXPECT_EQ(worker.steps, "((flf))l");
}

TEST_F(RoutineTest, StoppingDestroysItsLocals)
{
    const auto resource = std::make_shared<int>(1);
    const auto start = [&] { return worker.StartRoutine(worker.Wait(worker.Hold(resource))); };
    // The first entry starts its routine while the array is built, since it needs the id.
    // Destroying the worker has to come last.
    const std::function<void()> ways[] = {
        [&, id = start()] { worker.StopRoutine(id); },
        [&] { worker.StopRoutines(); },
        [&] { worker.Object().SetActive(false); },
        [&] { worker.Destroy(), engine.Frame(0); },
    };
    for (const auto& stop : ways) {
        worker.Object().SetActive(true);
        // A count of 1 means that no routine holds the resource. The routine of the first entry
        // already does, and a second one would outlive the stop by id.
        if (resource.use_count() == 1) start();
        engine.Frame(0);
        EXPECT_GT(resource.use_count(), 1);
        stop();
        // Stopping the outer routine also destroys the one it waits for, at once and not in the
        // next frame.
        EXPECT_EQ(resource.use_count(), 1);
    }
}

TEST_F(RoutineTest, MayStopItself)
{
    const auto run = [&]() -> Routine {
        co_await NextFrame();
        // The running routine isn't cut off here: it writes "1" and ends at its next wait, so "2"
        // is never written.
        worker.StopRoutines();
        worker.steps += "1";
        co_await NextFrame();
        worker.steps += "2";
    };
    worker.StartRoutine(run());
    engine.Frame(0);
    engine.Frame(0);
    EXPECT_EQ(worker.steps, "f1lfl");
}

TEST_F(RoutineTest, ExceptionsReachTheWaitingRoutineOnly)
{
    const auto careful = [&]() -> Routine {
        try {
            co_await worker.Fail();
        } catch (const std::runtime_error&) {
            worker.steps += "caught";
        }
    };
    worker.StartRoutine(worker.Wait(worker.Fail()));
    worker.StartRoutine(careful());
    LogCapture log;
    engine.Frame(0);
    // The first routine has no closing parenthesis, because the exception passes through Wait and
    // ends up in the log. The second catches it at its co_await, so only one error is logged.
    EXPECT_EQ(worker.steps, "(fcaughtl");
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_TRUE(log.Contains("no such file"));
}
