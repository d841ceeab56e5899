#pragma once

#include "developer/DebugTools.h"
#include "developer/DrawArea.h"
#include "driver/MatchWatcher.h"
#include "engine/Component.h"

namespace drevan {

/// Marks the ball and the player who has it, draws a line from him to the opponents' goal, and outlines the penalty
/// area there.
class MatchMarks : public engine::Component, public MatchWatcher {
public:
    explicit MatchMarks(Launch& launch) : MatchWatcher(launch) {}

protected:
    void OnStart() override { Watch(); }
    void OnHandOver(Match& match) override;
};

} // namespace drevan
