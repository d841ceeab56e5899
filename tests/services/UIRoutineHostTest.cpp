/*
 * Checks that a routine on the shared host outlives a change of scene, and that host() still hands
 * out an enabled host after the old one was destroyed.
 */
#include "services/UIRoutineHost.h"

#include "engine/Engine.h"
#include "engine/Routine.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

engine::Routine Count(int& frames)
{
    // The count rises only when a wait has ended, so starting the routine leaves it at 0.
    for (;; ++frames)
        co_await engine::NextFrame();
}

} // namespace

TEST(UIRoutineHost, SurvivesSceneChanges)
{
    engine::Engine engine;
    int frames = 0;
    UIRoutineHost& host = UIRoutineHost::host();
    host.StartRoutine(Count(frames));
    engine.scene.Define("Other", [](engine::Scene&) {});
    engine.scene.Load("Other");
    engine.Frame(0.1);
    engine.Frame(0.1);
    EXPECT_EQ(frames, 2);
    EXPECT_EQ(&UIRoutineHost::host(), &host);
    host.Destroy();
    engine.Frame(0.1);
    EXPECT_TRUE(UIRoutineHost::host().IsEnabled());
}
