#pragma once

#include "engine/Routine.h"

#include <memory>
#include <vector>

namespace drevan::engine {

class Clock;
class Component;

/// All running routines, in the order in which they were started.
class Routines {
public:
    explicit Routines(const Clock& clock) : clock(clock) {}

    uint64_t Start(const Component& owner, Routine routine);
    void Stop(uint64_t id);
    void StopAll(const Component& owner);

    /// Resumes the routines whose wait is over.
    void Resume();
    /// Resumes the routines that wait for the end of the frame.
    void ResumeAtFrameEnd();

private:
    struct Running {
        uint64_t id;
        const Component* owner;
        Routine routine;
        int64_t frame = 0;     ///< the earliest frame in which the routine may resume
        double due = 0;        ///< when a wait in seconds ends
        bool stepping = false; ///< the routine is running right now
        bool stopped = false;
    };

    static Wait& WaitOf(Running& running) { return running.routine.frame.promise().wait; }
    bool IsDue(Running& running) const;
    void ResumeDue();
    void Step(Running& running);
    void Stop(Running& running);

    const Clock& clock;
    std::vector<std::unique_ptr<Running>> all;
    uint64_t lastId = 0;
    bool atFrameEnd = false;
};

} // namespace drevan::engine
