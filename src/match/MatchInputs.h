#pragma once

#include "match/ai/ActionCandidate.h"
#include "math/Rollback.h"

#include <array>
#include <functional>
#include <utility>

namespace drevan {

class MatchPlayerBase;

/// What an input device says in a tick, and what it needs for its next step. The driver fills it; a match only reads,
/// but for a press that it has used up.
struct InputState {
    uint32_t buttons = 0, previousButtons = 0; ///< by the bits of ButtonFunction: now and one input step ago
    std::array<int32_t, e_ButtonFunction_Size> holdMs = {}, previousHoldMs = {};
    uint32_t doubleTaps = 0;
    IntVector3 direction; ///< of the stick, with length 10000 or 0
    SwipeDirection swipe = SwipeDirection::None;
    IntVector3 selectPoint; ///< where a player was picked

    // Who plays the side
    bool manualControl = true;        ///< its user, else the computer
    bool manualRequest = true;        ///< what he has asked for last
    bool appliedManualControl = true; ///< what the match goes by
    int32_t idleTimer = kIdleSteps;   ///< steps until the computer takes over from a user who presses nothing

    uint64_t deviceClock = 0; ///< ms; advances with each step
    std::array<uint64_t, e_ButtonFunction_Size> lastPressClock = {};

    static constexpr int32_t kIdleSteps = 9000;

    bool Pressed(ButtonFunction button) const { return buttons >> button & 1; }
    bool WasPressed(ButtonFunction button) const { return previousButtons >> button & 1; }
    bool IsNewlyPressed(ButtonFunction button) const { return Pressed(button) && !WasPressed(button); }
    void UseUp(ButtonFunction button) { previousButtons |= 1u << button; }
    bool DoubleTap(ButtonFunction button) const { return doubleTaps >> button & 1; }
    void LetGo()
    {
        buttons = previousButtons = doubleTaps = 0;
        holdMs = previousHoldMs = {};
    }
};

/// The devices by which users steer: 0 is the one at hand; in step with others, 1 and 2 are those of the two sides.
/// They roll back with the match.
class InputDevices : public Rollback<std::array<InputState, 3>> {
public:
    InputState& operator[](int32_t device) { return state[device]; }
    const InputState& operator[](int32_t device) const { return state[device]; }

    /// Where a stick points. A step in which nobody has asked for it is right whatever the stick did.
    IntVector3 Stick(int32_t device) const
    {
        sticksRead |= 1u << device;
        return state[device].direction;
    }
    /// The devices whose sticks have been read since the last call, as bits.
    uint32_t TakeSticksRead() { return std::exchange(sticksRead, 0); }

private:
    mutable uint32_t sticksRead = 0;
};

/// All that comes into a match from outside while it runs.
struct MatchInputs {
    InputDevices devices;
    RecorderState recorder = RecorderState::None;
    bool recorderLeads = false;       ///< it places the sides at restarts, and has a training go on after them
    bool coachMode = false;           ///< the computer plays for the user while the recorder leads
    bool recordsNextSetPiece = false; ///< once
    bool forbidsPasses = false;       ///< the tutorial has the computer's players keep the ball
    bool forbidsRoutines = false;
    bool waitsForUser = false;  ///< nothing ticks until he does something
    bool skipsReplays = true;   ///< goals aren't shown again
    bool isClockRunning = true; ///< during open play; scripts may hold it
    /// Called before each tick, on its thread: a record gives its next input step there.
    std::function<void()> beforeTick;

    /// In a drill people do what they are told: it gives their wishes in place of their minds. False for who is free.
    std::function<bool(const MatchPlayerBase&, ActionCandidateList&)> drill;

    /// A recorded situation or a tutorial plays.
    bool IsRecorderPlaying() const { return recorder == RecorderState::Playing; }
};

} // namespace drevan
