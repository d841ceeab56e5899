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

/// Watches the matches of a Launch until it is destroyed. Everybody who shows, hears or steers a running match derives
/// from it, for the ticks run beside the pictures: only in the functions below, and in Launch::Do, the match stands
/// still and may be read and changed. What is shown in between is a copy.
class MatchWatcher {
public:
    virtual ~MatchWatcher();
    MatchWatcher(const MatchWatcher&) = delete;
    MatchWatcher& operator=(const MatchWatcher&) = delete;

protected:
    explicit MatchWatcher(Launch& launch);
    /// Begins to watch. To be called once all is there that the functions below need.
    void Watch();

    /// There is a match: called when this begins to watch, and when another match takes the place of the first, such as
    /// a lost story that begins anew. A hand-over follows at once.
    virtual void OnMatch(Match&) {}
    /// Thirty times a second, also while a menu holds the match.
    virtual void OnHandOver(Match&) {}

    /// Has all news of a type told, once no rollback can take them back, to a function that may ask for the match too:
    ///
    ///     On<AdvantageShown>([this](const AdvantageShown&) { ... });
    ///     On<GoalScored>([this](const GoalScored& goal, Match& match) { ... });
    template <class News, class Hear>
    void On(Hear hear)
    {
        hearers.push_back([hear = std::move(hear)](const OutboxEntry& entry, Match& match) {
            const News* news = std::get_if<News>(&entry);
            if (!news) return;
            if constexpr (std::invocable<const Hear&, const News&, Match&>)
                hear(*news, match);
            else
                hear(*news);
        });
    }

    /// Has the messages of that name told, which scripts and others send at any moment: each at the hand-over after it.
    /// One that brings another body than the function takes is ignored.
    ///
    ///     On<int>("ShowWaitRival", [this](int seconds) { ... });
    ///     On("MatchContinue", [this] { ... });
    template <class Body = void, class Hear>
    void On(std::string message, Hear hear)
    {
        Listen(std::move(message), [hear = std::move(hear)](const std::any& sent, Match& match) {
            if constexpr (std::is_void_v<Body>) {
                if constexpr (std::invocable<const Hear&, Match&>)
                    hear(match);
                else
                    hear();
            } else if (const Body* body = std::any_cast<Body>(&sent)) {
                if constexpr (std::invocable<const Hear&, const Body&, Match&>)
                    hear(*body, match);
                else
                    hear(*body);
            }
        });
    }

    const engine::Handle<Launch> launch; ///< null once it has gone

private:
    friend class Launch;
    struct Listener {
        std::string message;
        std::function<void(const std::any& body, Match&)> hear;
    };
    void Listen(std::string message, std::function<void(const std::any& body, Match&)> hear);

    // Both stay in place while one adds others.
    std::deque<std::function<void(const OutboxEntry&, Match&)>> hearers;
    std::deque<Listener> listeners;
};

} // namespace drevan
