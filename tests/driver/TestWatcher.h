#pragma once

#include "driver/MatchWatcher.h"

namespace drevan {

/// A watcher that calls a function at each hand-over.
class TestWatcher : public MatchWatcher {
public:
    TestWatcher(Launch& launch, std::function<void(Match&)> act) : MatchWatcher(launch), act(std::move(act))
    {
        Watch();
    }
    using MatchWatcher::On;

protected:
    void OnHandOver(Match& match) override { act(match); }

private:
    const std::function<void(Match&)> act;
};

} // namespace drevan
