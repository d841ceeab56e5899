#pragma once

#include "data/GameDefines.h"
#include "match/MatchInputs.h"

namespace drevan {

class ByteBuffer;
class Match;

/// What one side's hands say for 30 ms of a match: read from a device, sent, guessed and compared in this form.
struct InputFrame {
    static constexpr uint64_t kMs = 3 * GameDefines::kLogicFrameTime;

    uint32_t buttons = 0; ///< by the bits of ButtonFunction
    IntVector3 direction{};
    SwipeDirection swipe = SwipeDirection::None;
    /// Who shall play from now on: 1 the user, 0 the computer, -1 as before. Or kTimeout.
    int16_t manual = -1;
    static constexpr int16_t kTimeout = 2; ///< a time-out of this side has been granted

    bool operator==(const InputFrame&) const = default;
    /// Whether the stick alone may differ.
    bool HasSameButtons(const InputFrame& other) const;

    void Press(ButtonFunction button) { buttons |= 1u << button; }

    /// How it travels. The stick has 16 directions there, and only the swipes up and down are sent.
    uint32_t ToFlags() const;
    static InputFrame FromFlags(uint32_t flags);
};

/// A tutorial, and some minutes of a story, are for their user alone: the computer doesn't play for him.
bool HasToPlay(const Match& match);

/// Gives a device's next step to the match, and the side to its user or to the computer where that has changed.
/// An idle user loses his side only where `mayIdle` says so.
void StepDevice(Match& match, int32_t side, int32_t device, const InputFrame& frame, bool mayIdle);

} // namespace drevan
