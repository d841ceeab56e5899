#pragma once

#include "data/GameDefines.h"
#include "driver/InputFrame.h"
#include "driver/NetEvents.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <span>
#include <utility>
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
    static constexpr size_t kRequest = 4; ///< position of the one-off request (InputFrame::request) in the inputs

    struct Side {
        std::deque<Bytes> inputs = {};
        Bytes last = {0, 0, 0, 0, 0xff, 0xff};
        uint32_t lastReceived = 0, maxSilence = kGone;
        uint32_t lag = 0;    ///< how far this side's inputs are behind
        bool isLate = false; ///< the match has continued without this side, which hasn't caught up yet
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
};

inline void MatchRelay::Release()
{
    hasTimeout = false;
    for (const int side : {0, 1}) {
        sides[side] = {.isAlone = true};
        send(side, {Protocal::StateVerify, 0}); // from the relay, this message ends the lockstep
    }
}

inline bool MatchRelay::PlayTheSame() const
{
    const auto& [first, second] = checkValues;
    const size_t shared = std::min(first.size(), second.size());
    return shared == 0 || first[shared - 1] == second[shared - 1];
}

inline void MatchRelay::Take(int side, std::span<const uint8_t> message, uint32_t now)
{
    constexpr size_t kHead = 6, kInputs = 6; // message id and time; buttons and request
    Side& sender = sides[side];
    if (sender.isAlone || message.size() < kHead + kInputs || message[0] != Protocal::PlayerInput) return;
    sender.lastReceived = now;
    if (!std::exchange(sender.hasJoined, true)) { // the match begins now; earlier inputs of the other side don't count
        sides[1 - side].inputs.clear();
        lastUpdate = now;
    }
    const auto inputs = message.subspan(kHead);
    // The flag is kept until inputs come again, since a requested time-out may directly follow a replay.
    if (std::exchange(hasResumed, false)) hasTimeout = false;
    hasTimeout |= inputs[kRequest] == static_cast<uint8_t>(InputFrame::Request::Timeout);
    sender.inputs.emplace_back(inputs.begin(), inputs.begin() + kInputs);
    checkValues[side].insert(checkValues[side].end(), inputs.begin() + kInputs, inputs.end());
    if (!PlayTheSame()) Release();
}

inline void MatchRelay::EndReplay(int side, uint32_t now)
{
    if (!sides[1 - side].hasSeenReplay) replaySeen = now;
    sides[side].hasSeenReplay = true;
}

inline void MatchRelay::Update(uint32_t now)
{
    const auto& [first, second] = sides;
    const bool isSeen = first.hasSeenReplay && second.hasSeenReplay;
    const uint32_t longest = hasTimeout ? kLongestTimeout : kLongestReplay;
    if (isSeen || ((first.hasSeenReplay || second.hasSeenReplay) && now - replaySeen > longest)) {
        hasResumed = true;
        // Silence only counts while the other side still sends: in a pause, neither does.
        for (const int side : {0, 1}) { // both start with an empty queue, however long their messages take
            sides[side].hasSeenReplay = false;
            sides[side].inputs.clear();
            sides[side].lastReceived = now;
            sides[side].lag = 0;
            send(side, {Protocal::Continue, 0});
        }
    }
    if (!first.hasJoined || !second.hasJoined) return;
    for (const int side : {0, 1}) {
        if (now - sides[side].lastReceived <= sides[side].maxSilence || now - sides[1 - side].lastReceived > kMaxLag)
            continue;
        return Release();
    }
    const uint32_t passed = now - std::exchange(lastUpdate, now);
    for (const int side : {0, 1})
        if (sides[side].inputs.empty() && !sides[1 - side].inputs.empty() && sides[side].lag <= kMaxLag)
            sides[side].lag += passed;
    for (Side& side : sides) { // inputs that were held up may arrive in pieces
        side.isLate = side.lag > kMaxLag || (side.isLate && side.lag > 0);
        if (side.isLate) SkipOldInputs(side);
    }
    const auto isReady = [&](const Side& side) { return !side.inputs.empty() || side.lag > kMaxLag; };
    while ((!first.inputs.empty() || !second.inputs.empty()) && isReady(first) && isReady(second))
        SendPair();
}

/// Drops the old inputs of a user whose connection was broken, since the match has continued in the meantime: only the
/// newest count. One-off requests are kept.
inline void MatchRelay::SkipOldInputs(Side& side)
{
    constexpr size_t kMaxAtOnce = 10; // a slow client may send that many per frame
    if (side.inputs.size() <= kMaxAtOnce) return;
    Bytes newest = side.inputs.back();
    for (const Bytes& old : side.inputs)
        if (old[kRequest] != 0xff) std::copy(old.begin() + kRequest, old.end(), newest.begin() + kRequest);
    side.inputs = {std::move(newest)};
}

inline void MatchRelay::SendPair()
{
    Bytes message = {Protocal::RemoteInput, 0};
    for (Side& side : sides) {
        if (!side.inputs.empty()) {
            constexpr uint32_t kStepMs = 30;
            side.last = side.inputs.front();
            side.inputs.pop_front();
            side.lag -= std::min(side.lag, kStepMs);
        }
        message.insert(message.end(), side.last.begin(), side.last.end());
        side.last[kRequest] = side.last[kRequest + 1] = 0xff; // a request isn't repeated
    }
    for (const int side : {0, 1})
        send(side, message);
}

} // namespace drevan
