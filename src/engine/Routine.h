#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <type_traits>
#include <utility>

namespace drevan::engine {

/// What a routine waits for; made by the functions below.
struct Wait {
    enum class For { NextFrame, EndOfFrame, Seconds, RealSeconds };
    For what = For::NextFrame;
    double seconds = 0;
};

inline Wait NextFrame() { return {}; }
/// Waits until everything else in the frame is done. At the end of a frame this means the end of the next one.
inline Wait EndOfFrame() { return {Wait::For::EndOfFrame, 0}; }
/// Waits for some seconds of scaled time.
inline Wait Seconds(double seconds) { return {Wait::For::Seconds, seconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::For::RealSeconds, seconds}; }

/// A coroutine that runs over several frames. With `co_await` it waits for one of the above, for Until or for another
/// routine, which then runs as a part of it. Component::StartRoutine starts it.
///
/// Stopping a routine destroys its local variables, so whatever has to be undone belongs in a destructor. An exception
/// passes on to the routine that waits for this one. In the outermost routine it is logged, and the routine ends.
///
/// Two traps: if a lambda is itself a routine, its captures live in the lambda and not in the routine, so write
/// routines as member functions. And g++ 12 destroys a lambda inside a `co_await` expression twice if it captures
/// anything but references and plain values, so give such a lambda a name on a line of its own.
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

    std::suspend_always await_transform(Wait wait)
    {
        outermost->wait = wait;
        return {};
    }
    auto await_transform(Routine&& part) { return Part{part.frame, *this}; }

private:
    friend class Routines;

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
    // Only used in the outermost routine: the innermost part that is running, and what this part waits for.
    Frame innermost = Frame::from_promise(*this);
    Wait wait;
};

Routine UntilHolds(std::function<bool()> condition);

/// Waits until a condition holds. It is checked at once and then once a frame.
template <class Condition>
Routine Until(Condition&& condition)
{
    static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<Condition>,
                  "capture by reference, or give the lambda a name first");
    return UntilHolds(std::forward<Condition>(condition));
}

} // namespace drevan::engine
