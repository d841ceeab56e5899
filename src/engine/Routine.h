#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <utility>

namespace drevan::engine {

/// What a routine waits for; made by the functions below.
struct Wait {
    enum class For { NextFrame, EndOfFrame, Seconds, RealSeconds, Condition };
    For what = For::NextFrame;
    double seconds = 0;
    std::function<bool()> condition;
};

inline Wait NextFrame() { return {}; }
/// After everything else of the frame; at the end of a frame: of the next one.
inline Wait EndOfFrame() { return {Wait::For::EndOfFrame, 0, {}}; }
/// Seconds that the clock's time scale stretches.
inline Wait Seconds(double seconds) { return {Wait::For::Seconds, seconds, {}}; }
inline Wait RealSeconds(double seconds) { return {Wait::For::RealSeconds, seconds, {}}; }
/// Checked at once and then once a frame.
inline Wait Until(std::function<bool()> condition) { return {Wait::For::Condition, 0, std::move(condition)}; }

/// A procedure that spreads over frames. It waits with `co_await` for one of the above or for another routine, which
/// then runs as a part of it. Component::StartRoutine runs it.
///
/// Stopping it runs the destructors of its locals where it stands, so what has to be undone belongs in one. An
/// exception passes to the routine that waits for it; the outermost one ends with an error line.
class [[nodiscard]] Routine {
public:
    class promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept
    {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine()
    {
        if (frame) frame.destroy();
    }

private:
    friend class Routines;
    explicit Routine(Frame frame) : frame(frame) {}
    Frame frame;
};

class Routine::promise_type {
public:
    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    auto final_suspend() noexcept { return BackToCaller{}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    auto await_transform(Wait wait)
    {
        outermost->wait = std::move(wait);
        return Pause{outermost->wait};
    }
    auto await_transform(Routine&& part) { return Part{part.frame, *this}; }

private:
    friend class Routines;

    struct Pause {
        const Wait& wait;
        bool await_ready() const { return wait.condition && wait.condition(); }
        void await_suspend(Frame) noexcept {}
        void await_resume() noexcept {}
    };
    struct Part {
        Frame part;
        promise_type& caller;
        bool await_ready() noexcept { return false; }
        Frame await_suspend(Frame callerFrame) noexcept
        {
            part.promise().caller = callerFrame;
            part.promise().outermost = caller.outermost;
            caller.outermost->innermost = part;
            return part;
        }
        void await_resume()
        {
            if (part.promise().error) std::rethrow_exception(part.promise().error);
        }
    };
    struct BackToCaller {
        bool await_ready() noexcept { return false; }
        std::coroutine_handle<> await_suspend(Frame ended) noexcept
        {
            promise_type& promise = ended.promise();
            if (!promise.caller) return std::noop_coroutine();
            promise.outermost->innermost = promise.caller;
            return promise.caller;
        }
        void await_resume() noexcept {}
    };

    Frame caller;
    std::exception_ptr error;
    promise_type* outermost = this;
    // Used in the outermost routine only: where the whole of it stands, and for what it waits.
    Frame innermost = Frame::from_promise(*this);
    Wait wait;
};

} // namespace drevan::engine
