#pragma once

#include "developer/DebugTools.h"
#include "developer/DrawArea.h"
#include "driver/MatchWatcher.h"
#include "engine/Component.h"

namespace drevan {

/// Marks the ball, rings who has it, draws a line to the goal that he attacks and outlines the penalty area there.
class MatchMarks : public engine::Component, public MatchWatcher {
public:
    explicit MatchMarks(Launch& launch) : MatchWatcher(launch) {}

protected:
    void OnStart() override { Watch(); }
    void OnHandOver(Match& match) override;
};

} // namespace drevan
