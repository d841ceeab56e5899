/*
 * Runs an Engine frame by frame and then through Run to check its clock, its pauses and its end.
 * Further tests cover the saving of settings, the names of resources and the order in which an
 * ObjectPool reuses its objects.
 */
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/ObjectPool.h"
#include "engine/SceneObject.h"
#include "engine/TestFolder.h"

#include <gtest/gtest.h>

using namespace drevan::engine;
using std::chrono::seconds;

namespace {

// Collects its calls in a static string, because the component is gone by the time the last of
// them is checked.
struct CallRecorder : Component {
    void OnFrame() override
    {
        // Makes Run return. The single Frame(4) before it was the first frame, so Run adds four.
        if (GetEngine().clock.FrameCount() == 5) GetEngine().Quit();
    }
    void OnPause(bool paused) override { calls += paused ? "paused " : "resumed "; }
    void OnQuit() override { calls += "quit "; }
    void OnDestroy() override { calls += "destroyed "; }
    static inline std::string calls;
};

} // namespace

TEST(Engine, AdvancesItsClockWithTheFrames)
{
    {
        Engine engine;
        engine.scene.Create("Recorder").AddComponent<CallRecorder>();
        engine.clock.SetNow(Clock::WallTime(seconds(1000)));
        engine.clock.timeScale = 0.5f;
        // 4 real seconds at a time scale of 0.5 are 2 seconds of game time, while the wall time
        // goes from 1000 to 1004.
        engine.Frame(4);
        EXPECT_EQ(engine.clock.FrameTime(), 2);
        EXPECT_EQ(engine.clock.Time(), 2);
        EXPECT_EQ(engine.clock.RealTime(), 4);
        EXPECT_EQ(engine.clock.Now(), Clock::WallTime(seconds(1004)));
        engine.Pause(true);
        engine.Pause(false);

        engine.clock.targetFrameRate = 200;
        engine.Run();
        EXPECT_EQ(engine.clock.FrameCount(), 5);
        // Four frames at 200 per second take at least 0.02 s more; 1e-6 allows for rounding.
        EXPECT_GE(engine.clock.RealTime(), 4 + 4 / 200.0 - 1e-6);
        // Run takes the wall time from the system again, so the time set by hand is gone.
        EXPECT_GT(engine.clock.Now(), Clock::WallTime(seconds(1'700'000'000)));
    }
    EXPECT_EQ(CallRecorder::calls, "paused resumed quit destroyed ");
}

TEST(Engine, SavesItsSettingsWhenItIsPaused)
{
    const drevan::TestFolder folder;
    Engine engine(folder.path / "settings");
    engine.settings.SetInt("Music", 7);
    engine.Pause(true);
    // Read while the engine still exists, so the value can only have been saved by the pause.
    EXPECT_EQ(Settings(folder.path / "settings").GetInt("Music"), 7);
}

TEST(Resources, AreNamedByTheirPathWithoutExtension)
{
    const drevan::TestFolder folder;
    WriteFile(folder.path / "outside.txt", "outside");
    WriteFile(folder.path / "in/Audio/UI/click.wav", "sound");
    Resources resources;
    resources.AddFolder(folder.path / "in");
    resources.Add("LoadingChinese", "text");
    EXPECT_EQ(resources.Find("audio/ui/Click"), "sound");
    EXPECT_EQ(resources.Find("LoadingChinese"), "text");
    // The file exists, but a name can't lead out of the folder that was added.
    EXPECT_EQ(resources.Find("../outside"), std::nullopt);
}

TEST(ObjectPool, HandsOutTheNewestReturnedObject)
{
    using List = std::vector<int>;
    int taken = 0;
    ObjectPool<List> pool([&](List&) { ++taken; }, [](List& list) { list.clear(); });
    auto first = pool.Take();
    auto second = pool.Take();
    const List* const last = second.get();
    second->push_back(1);
    pool.Return(std::move(first));
    pool.Return(std::move(second));
    // The pool is a stack: "second" was returned last and comes back first, as the same object.
    EXPECT_EQ(pool.Take().get(), last);
    // The first function runs at each Take, for the two new objects as well as for the reused one.
    EXPECT_EQ(taken, 3);
}
