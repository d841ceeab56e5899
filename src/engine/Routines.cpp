/*
 * Runs coroutines side by side by stepping each one until its next wait. Start takes the first
 * step at once; Resume and ResumeAtFrameEnd take the later ones when they are due. Stopped
 * routines keep their entries until the end of the frame, so indexes stay valid while routines
 * start and stop each other.
 */
#include "engine/Routines.h"

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

namespace drevan::engine {

Routine UntilHolds(std::function<bool()> condition)
{
    while (!condition())
        co_await NextFrame();
}

uint64_t Routines::Start(const Component& owner, Routine routine)
{
    const uint64_t id = ++lastId;
    // Held by pointer, because a routine may start others while it is being stepped, and `all`
    // then grows without moving this entry.
    all.push_back(std::make_unique<Running>(Running{id, &owner, std::move(routine)}));
    Step(*all.back());
    return id;
}

void Routines::Stop(uint64_t id)
{
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i]->id == id) return Stop(*all[i]);
}

void Routines::StopAll(const Component& owner)
{
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i]->owner == &owner) Stop(*all[i]);
}

void Routines::Stop(Running& running)
{
    running.stopped = true;
    if (running.stepping) return; // the routine has stopped itself; Step will end it
    // Moved out before it is destroyed: if a destructor in the routine stops it again, that call
    // finds nothing left to destroy.
    [[maybe_unused]] const Routine ended = std::move(running.routine);
}

void Routines::Resume()
{
    atFrameEnd = false;
    ResumeDue();
}

void Routines::ResumeAtFrameEnd()
{
    atFrameEnd = true;
    ResumeDue();
    atFrameEnd = false;
    std::erase_if(all, [](const auto& running) { return running->stopped; });
}

void Routines::ResumeDue()
{
    for (size_t i = 0; i < all.size(); ++i) {
        Running& running = *all[i];
        if (!running.stopped && !running.stepping && IsDue(running)) Step(running);
    }
}

bool Routines::IsDue(Running& running) const
{
    const Wait& wait = WaitOf(running);
    if (clock.FrameCount() < running.frame || atFrameEnd != (wait.what == Wait::For::EndOfFrame)) return false;
    switch (wait.what) {
    case Wait::For::Seconds: return clock.Time() >= running.due;
    case Wait::For::RealSeconds: return clock.UnscaledTime() >= running.due;
    default: return true;
    }
}

void Routines::Step(Running& running)
{
    Routine::promise_type& promise = running.routine.frame.promise();
    running.stepping = true;
    promise.innermost.resume();
    running.stepping = false;

    if (promise.error) Log::Exception("A routine of " + running.owner->Object().name, promise.error);
    if (running.stopped || running.routine.frame.done()) return Stop(running);

    const Wait& wait = promise.wait;
    // In frame 7, a wait for the end of the frame may end in 7, but one begun at the frame's end
    // only in 8, as do other waits at the earliest. So a loop over NextFrame can't run twice in
    // one frame.
    running.frame = clock.FrameCount() + (wait.what == Wait::For::EndOfFrame && !atFrameEnd ? 0 : 1);
    running.due =
        (wait.what == Wait::For::Seconds ? clock.Time() : clock.UnscaledTime()) + wait.seconds - Clock::kRounding;
}

} // namespace drevan::engine
