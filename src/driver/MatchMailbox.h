#pragma once

#include "engine/Controller.h"

#include <mutex>
#include <string>
#include <utility>
#include <vector>

namespace drevan {

/// A mailbox that keeps facade messages from any thread until the next hand-over of a match.
class MatchMailbox : public engine::MessageView {
public:
    /// Subscribes to the messages with the given name.
    void Register(const std::string& name) { engine::Controller::Instance().RegisterViewCommand(*this, {name}); }
    void OnMessage(const engine::Message& message) override
    {
        std::lock_guard lock(mutex);
        waiting.push_back(message);
    }
    /// Returns the messages since the last call, the oldest first.
    std::vector<engine::Message> Take()
    {
        std::lock_guard lock(mutex);
        return std::exchange(waiting, {});
    }

private:
    std::mutex mutex;
    std::vector<engine::Message> waiting;
};

} // namespace drevan
