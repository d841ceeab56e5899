#pragma once

#include "engine/Handle.h"
#include "match/Outbox.h"

#include <any>
#include <concepts>
#include <deque>
#include <functional>
#include <string>
#include <type_traits>

namespace drevan {

class Launch;
class Match;

/// The base class of everything that follows or controls a running match, such as its view and sounds. Ticks run on
/// a thread of their own, so the match may be read and changed only in the callbacks below and in Launch::Do. Whatever
/// is shown in between has to come from a copy.
class MatchWatcher {
public:
    virtual ~MatchWatcher();
    MatchWatcher(const MatchWatcher&) = delete;
    MatchWatcher& operator=(const MatchWatcher&) = delete;

protected:
    explicit MatchWatcher(Launch& launch);
    /// Starts the callbacks, which end with the watcher. To be called once everything that they need exists.
    void Watch();

    /// Called with the current match as soon as there is one, and with each match that replaces it, such as a lost
    /// story match that starts again. OnHandOver follows at once.
    virtual void OnMatch(Match&) {}
    /// Called thirty times a second, even while a menu holds the match.
    virtual void OnHandOver(Match&) {}

    /// Calls the function for each outbox entry of a type, once no rollback can undo it. The function may also take the
    /// match:
    ///
    ///     On<AdvantageShown>([this](const AdvantageShown&) { ... });
    ///     On<GoalScored>([this](const GoalScored& goal, Match& match) { ... });
    template <class Entry, class Handler>
    void On(Handler handle)
    {
        entryHandlers.push_back([handle = std::move(handle)](const OutboxEntry& entry, Match& match) {
            const Entry* typed = std::get_if<Entry>(&entry);
            if (!typed) return;
            if constexpr (std::invocable<const Handler&, const Entry&, Match&>)
                handle(*typed, match);
            else
                handle(*typed);
        });
    }

    /// Calls the function for each facade message with the given name. Scripts and others may send these at any time;
    /// the call comes at the next hand-over. A message whose body isn't a `Body` is ignored.
    ///
    ///     On<int>("ShowWaitRival", [this](int seconds) { ... });
    ///     On("MatchContinue", [this] { ... });
    template <class Body = void, class Handler>
    void On(std::string message, Handler handle)
    {
        Listen(std::move(message), [handle = std::move(handle)](const std::any& sent, Match& match) {
            if constexpr (std::is_void_v<Body>) {
                if constexpr (std::invocable<const Handler&, Match&>)
                    handle(match);
                else
                    handle();
            } else if (const Body* body = std::any_cast<Body>(&sent)) {
                if constexpr (std::invocable<const Handler&, const Body&, Match&>)
                    handle(*body, match);
                else
                    handle(*body);
            }
        });
    }

    const engine::Handle<Launch> launch; ///< null once the Launch has been destroyed

private:
    friend class Launch;
    struct Listener {
        std::string message;
        std::function<void(const std::any& body, Match&)> handle;
    };
    void Listen(std::string message, std::function<void(const std::any& body, Match&)> handle);

    // Deques, because a callback that adds others must stay where it is.
    std::deque<std::function<void(const OutboxEntry&, Match&)>> entryHandlers;
    std::deque<Listener> listeners;
};

} // namespace drevan
