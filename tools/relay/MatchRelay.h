#pragma once

#include "data/GameDefines.h"

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <span>
#include <vector>

namespace drevan {

/// The relay between two users. As soon as both have sent an input step, the pair goes to both clients. For a user who
/// is a second behind, the last inputs are repeated, so nobody can stop the match by sending too little. After ten
/// seconds of silence, or if the two turn out not to play the same match, both are told to play on alone. Times are in
/// ms.
class MatchRelay {
public:
    using Bytes = std::vector<uint8_t>;

    explicit MatchRelay(std::function<void(int side, const Bytes&)> send) : send(std::move(send)) {}

    /// Gives a side to a new user. If the side was in a match, its users continue alone, since the new one starts
    /// another match.
    void Join(int side)
    {
        if (sides[side].hasJoined && sides[1 - side].hasJoined) Release();
        sides[side] = {};
        checkValues = {};
    }
    /// Called when a side's program has ended. The other side may still have to play the end of the match, and soon
    /// continues alone. A user who leaves before a rival has come is forgotten.
    void Leave(int side, uint32_t now)
    {
        if (!sides[1 - side].hasJoined) return void(sides[side] = {.isAlone = true});
        sides[side].maxSilence = 3 * kMaxLag;
        EndReplay(side, now);
    }
    /// Takes a message with a side's inputs.
    void Take(int side, std::span<const uint8_t> message, uint32_t now);
    /// Called when a side has left a replay or a time-out.
    void EndReplay(int side, uint32_t now);
    void Update(uint32_t now);
    /// Returns whether the check values agree, as far as both sides have got. With different seeds or versions of the
    /// game they don't.
    bool PlayTheSame() const;

    std::array<Bytes, 2> checkValues; ///< one for each 100 ms of the match

private:
    static constexpr uint32_t kMaxLag = 1000, kGone = 10000, kLongestReplay = 10000;
    static constexpr uint32_t kLongestTimeout = 1000 * GameDefines::kPauseTime;
    static constexpr int kMaxTimeouts = 3;  ///< that a match grants to each side
    static constexpr uint32_t kStepMs = 30; ///< match time between two inputs
    static constexpr size_t kRequest = 4;   ///< position of the one-off request (InputFrame::request) in the inputs

    struct Side {
        std::deque<Bytes> inputs = {};
        Bytes last = {0, 0, 0, 0, 0xff, 0xff};
        uint32_t lastReceived = 0, maxSilence = kGone;
        int timeouts = 0;       ///< how many this side has requested
        uint32_t lag = 0;       ///< how far this side's inputs are behind
        bool isAwaited = false; ///< the other side's inputs wait for this side's
        bool isLate = false;    ///< the match has continued without this side, which hasn't caught up yet
        bool hasJoined = false, hasSeenReplay = false;
        bool isAlone = false; ///< plays on alone: its messages are ignored until it joins again
    };
    /// Tells both clients to play on alone.
    void Release();
    static void SkipOldInputs(Side& side);
    void SendPair();

    const std::function<void(int side, const Bytes&)> send;
    std::array<Side, 2> sides;
    uint32_t replaySeen = 0; ///< when the first side left the replay or time-out
    bool hasTimeout = false; ///< a time-out has been requested, so the pause may last longer than a replay
    bool hasResumed = false; ///< a pause has ended, and no inputs have come since
    uint32_t lastUpdate = 0;
    /// How far the match is behind the clock, or ahead of it if negative; at most kMaxLag either way. Inputs are only
    /// repeated to catch up; otherwise a user who sends too many would play on while the rival's are on their way.
    int spareTime = 0;
};

} // namespace drevan
