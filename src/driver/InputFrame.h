#pragma once

#include "data/GameDefines.h"
#include "match/MatchInputs.h"

namespace drevan {

class ByteBuffer;
class Match;

/// An input step: one side's input for 30 ms of a match. Input is read from devices, sent, predicted and compared in
/// this form.
struct InputFrame {
    static constexpr uint64_t kMs = 3 * GameDefines::kLogicFrameTime;

    uint32_t buttons = 0; ///< one bit per ButtonFunction
    IntVector3 direction{};
    SwipeDirection swipe = SwipeDirection::None;
    /// A one-off request of this side. The numbers are those of the match messages.
    enum class Request : int16_t { None = -1, ComputerPlays = 0, UserPlays = 1, Timeout = 2 };
    Request request = Request::None;

    bool operator==(const InputFrame&) const = default;
    /// Returns whether everything but the stick's direction is the same.
    bool HasSameButtons(const InputFrame& other) const;

    void Press(ButtonFunction button) { buttons |= 1u << button; }

    /// Packs buttons, direction and swipe for sending. The direction is rounded to one of 16, and only swipes up and
    /// down are kept.
    uint32_t ToFlags() const;
    static InputFrame FromFlags(uint32_t flags);
};

/// Returns true while the computer must not play for the user: in tutorials, and in some minutes of a story match.
bool MustUserPlay(const Match& match);

/// Passes a device's next input step to the match, and hands the side to its user or to the computer if that has
/// changed. The computer takes over from an idle user only in auto mode or coach mode.
void StepDevice(Match& match, int32_t side, int32_t device, const InputFrame& frame, bool autoMode);

} // namespace drevan
