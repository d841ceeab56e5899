/*
 * Drives the application: Run measures real time and hands it to Frame, which advances the clock
 * first so that all later steps see the new time. Each engine remembers the one that was current
 * before it, so nested engines must be destroyed in the reverse order of their creation.
 */
#include "engine/Engine.h"

#include "engine/Facade.h"

#include <algorithm>
#include <cassert>
#include <thread>

namespace drevan::engine {

namespace {
Engine* current = nullptr;
}

Engine::Engine(const std::string& settingsFile)
    : settings(settingsFile), timers(clock), scene(*this), facade(std::make_unique<Facade>(scene)), outer(current)
{
    current = this;
}

Engine::~Engine()
{
    // Comes first, while Current still returns this engine and all its members exist.
    scene.End();
    current = outer;
}

Engine& Engine::Current()
{
    assert(current && "there is no engine");
    return *current;
}

void Engine::Frame(double seconds)
{
    clock.Advance(seconds);
    debugDrawing = {};
    CallSubsystems(&Subsystem::OnInput);
    scene.Frame();
    timers.Frame();
    CallSubsystems(&Subsystem::OnTween);
    scene.ResumeRoutines();
    CallSubsystems(&Subsystem::OnPlay);
    scene.LateFrame();
    CallSubsystems(&Subsystem::OnDraw);
    scene.EndFrame();
    input.EndFrame();
}

void Engine::CallSubsystems(void (Subsystem::*hook)())
{
    // Uses an index and reads the size each time because Get may move the vector's storage. A
    // subsystem created by a hook still gets its call in this pass.
    for (size_t i = 0; i < subsystems.size(); ++i) // a hook may create others
        (*subsystems[i].second.*hook)();
}

void Engine::Run()
{
    using MachineClock = std::chrono::steady_clock;
    constexpr double kLongestFrame = 1.0 / 3; // so that the game doesn't jump ahead after the machine has slept

    clock.FollowMachine();
    MachineClock::time_point last = MachineClock::now();
    while (!quitting) {
        const std::chrono::duration<double> pace(1.0 / clock.targetFrameRate);
        std::this_thread::sleep_until(last + pace);
        const MachineClock::time_point now = MachineClock::now();
        Frame(std::min(std::chrono::duration<double>(now - last).count(), kLongestFrame));
        // Takes the real time, so whatever was cut off above is dropped and not caught up: a 10 s
        // gap advances the unscaled time by 1/3 s.
        last = now;
    }
}

void Engine::Pause(bool paused)
{
    scene.Pause(paused);
    if (paused) settings.Save(); // the system may end a paused program without notice
}

} // namespace drevan::engine
