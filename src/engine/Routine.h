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
/// After everything else of the frame; at the end of a frame: of the next one.
inline Wait EndOfFrame() { return {Wait::For::EndOfFrame, 0}; }
/// Seconds that the clock's time scale stretches.
inline Wait Seconds(double seconds) { return {Wait::For::Seconds, seconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::For::RealSeconds, seconds}; }

/// A procedure that spreads over frames. It waits with `co_await` for one of the above, for Until or for another
/// routine, which then runs as a part of it. Component::StartRoutine runs it.
///
/// Stopping it runs the destructors of its locals where it stands, so what has to be undone belongs in one. An
/// exception passes to the routine that waits for it; the outermost one ends with an error line.
///
/// Two traps: the captures of a lambda that is itself a routine live in the lambda, not in the routine, so write
/// routines as member functions. And g++ 12 destroys a lambda twice that stands inside a `co_await` expression and
/// captures more than references and plain values: give such a lambda a name in a line of its own.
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
    // Used in the outermost routine only: where the whole of it stands, and for what it waits.
    Frame innermost = Frame::from_promise(*this);
    Wait wait;
};

Routine UntilHolds(std::function<bool()> condition);

/// Ends once the condition holds; it is checked at once and then once a frame.
template <class Condition>
Routine Until(Condition&& condition)
{
    static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<Condition>,
                  "capture by reference, or give the lambda a name first");
    return UntilHolds(std::forward<Condition>(condition));
}

} // namespace drevan::engine
