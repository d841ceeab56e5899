#pragma once

#include "engine/Controller.h"

#include <mutex>
#include <string>
#include <utility>
#include <vector>

namespace drevan {

/// Keeps messages that any thread sends until the next hand-over of a match.
class MatchMailbox : public engine::MessageView {
public:
    /// From now on messages of that name come here.
    void Register(const std::string& name) { engine::Controller::Instance().RegisterViewCommand(*this, {name}); }
    void OnMessage(const engine::Message& message) override
    {
        std::lock_guard lock(mutex);
        waiting.push_back(message);
    }
    /// Those that wait now, the oldest first.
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
