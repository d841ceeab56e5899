#pragma once

#include "match/ai/ActionCandidate.h"
#include "math/Rollback.h"

#include <array>
#include <functional>
#include <utility>

namespace drevan {

class MatchPlayerBase;

/// The state of an input device in this tick, and what the device needs for its next input step. Filled by the driver.
/// The match only reads it, except that it marks a button press as used up.
struct InputState {
    uint32_t buttons = 0, previousButtons = 0; ///< bits by ButtonFunction: now and one input step ago
    std::array<int32_t, e_ButtonFunction_Size> holdMs = {}, previousHoldMs = {};
    uint32_t doubleTaps = 0;
    IntVector3 direction; ///< of the stick; its length is 10000 or 0
    SwipeDirection swipe = SwipeDirection::None;
    IntVector3 selectPoint; ///< the place on the pitch at which a player was picked

    // Control of the side: true for its user, false for the computer
    bool manualControl = true;        ///< whether the user should control the side now
    bool manualRequest = true;        ///< whether the user last asked to play
    bool appliedManualControl = true; ///< whether the user does control it; changes may be delayed
    int32_t idleTimer = kIdleSteps;   ///< input steps until the computer takes over from an idle user

    uint64_t deviceClock = 0; ///< ms; advances with each input step
    std::array<uint64_t, e_ButtonFunction_Size> lastPressClock = {};

    static constexpr int32_t kIdleSteps = 9000;

    bool Pressed(ButtonFunction button) const { return buttons >> button & 1; }
    bool WasPressed(ButtonFunction button) const { return previousButtons >> button & 1; }
    bool IsNewlyPressed(ButtonFunction button) const { return Pressed(button) && !WasPressed(button); }
    void UseUp(ButtonFunction button) { previousButtons |= 1u << button; }
    bool DoubleTap(ButtonFunction button) const { return doubleTaps >> button & 1; }
    void ReleaseButtons()
    {
        buttons = previousButtons = doubleTaps = 0;
        holdMs = previousHoldMs = {};
    }
};

/// The input devices, which roll back with the match. Device 0 is the local one; in an online match, 1 and 2 belong to
/// the two sides instead.
class InputDevices : public Rollback<std::array<InputState, 3>> {
public:
    InputState& operator[](int32_t device) { return state[device]; }
    const InputState& operator[](int32_t device) const { return state[device]; }

    /// Returns the direction of a stick. The call is recorded: if nobody reads a stick in an input step, a wrong guess
    /// about its direction needs no rollback.
    IntVector3 Stick(int32_t device) const
    {
        sticksRead |= 1u << device;
        return state[device].direction;
    }
    /// Returns the devices whose sticks have been read since the last call, as bits.
    uint32_t TakeSticksRead() { return std::exchange(sticksRead, 0); }

private:
    mutable uint32_t sticksRead = 0;
};

/// Everything that can be changed from outside while a match runs.
struct MatchInputs {
    InputDevices devices;
    RecorderState recorder = RecorderState::None;
    bool recorderLeads = false;       ///< the recorder places the players at restarts and resumes play in training
    bool coachMode = false;           ///< the computer plays for the user while the recorder leads
    bool recordsNextSetPiece = false; ///< call the recorder at the next set piece, once
    bool forbidsPasses = false;       ///< the computer's players keep the ball, for a tutorial
    bool forbidsRoutines = false;
    bool waitsForUser = false;  ///< no ticks until the user does something
    bool skipsReplays = true;   ///< show no replays of goals
    bool isClockRunning = true; ///< whether the clock runs in open play; scripts may stop it
    /// Called before each tick, on the simulation thread. A recording supplies its next input step here.
    std::function<void()> beforeTick;

    /// Decides for players in a drill: adds the actions that a player should try and returns true, or returns false to
    /// let him decide for himself.
    std::function<bool(const MatchPlayerBase&, ActionCandidateList&)> drill;

    /// True while a recorded situation or a tutorial is being played.
    bool IsRecorderPlaying() const { return recorder == RecorderState::Playing; }
};

} // namespace drevan
