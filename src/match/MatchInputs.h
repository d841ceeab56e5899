#pragma once

#include "match/ai/ActionCandidate.h"

#include <array>
#include <functional>

namespace drevan {

class MatchPlayerBase;

/// What an input device says in a tick. The driver fills it; a match only reads, but for a press that it has used up.
struct InputState {
    uint32_t buttons = 0, previousButtons = 0; ///< by the bits of ButtonFunction: now and one input step ago
    std::array<int32_t, e_ButtonFunction_Size> holdMs = {}, previousHoldMs = {};
    uint32_t doubleTaps = 0;
    IntVector3 direction; ///< of the stick, with length 10000 or 0
    SwipeDirection swipe = SwipeDirection::None;
    IntVector3 selectPoint; ///< where a player was picked
    bool manualControl = true;

    bool Pressed(ButtonFunction button) const { return buttons >> button & 1; }
    bool WasPressed(ButtonFunction button) const { return previousButtons >> button & 1; }
    bool IsNewlyPressed(ButtonFunction button) const { return Pressed(button) && !WasPressed(button); }
    void UseUp(ButtonFunction button) { previousButtons |= 1u << button; }
    bool DoubleTap(ButtonFunction button) const { return doubleTaps >> button & 1; }
};

/// All that comes into a match from outside while it runs.
struct MatchInputs {
    /// 0 is the device at hand; in step with others, 1 and 2 are those of the two sides.
    std::array<InputState, 3> devices;
    RecorderState recorder = RecorderState::None;
    bool forbidsPasses = false; ///< the tutorial has the computer's players keep the ball

    /// In a drill people do what they are told: it gives their wishes in place of their minds. False for who is free.
    std::function<bool(const MatchPlayerBase&, ActionCandidateList&)> drill;

    /// A recorded situation or a tutorial plays.
    bool IsRecorderPlaying() const { return recorder == RecorderState::Playing; }
};

} // namespace drevan
