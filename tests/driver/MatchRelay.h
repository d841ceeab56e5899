#pragma once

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

/// Brings the inputs of two users together: a pair goes to both as soon as both have sent theirs. Whoever owes those of
/// a second goes on with his last one, so nobody holds the match for both by sending too few. When he has been silent
/// for ten seconds, or it turns out that the two don't play the same match, both are told to play on alone. Times are
/// ms.
class MatchRelay {
public:
    using Bytes = std::vector<uint8_t>;

    explicit MatchRelay(std::function<void(int side, const Bytes&)> send) : send(std::move(send)) {}

    /// Somebody comes who hasn't played yet. Whoever was in a match with the one before him goes on alone: the newcomer
    /// begins another one.
    void Join(int side)
    {
        if (sides[side].hasCome && sides[1 - side].hasCome) Release();
        sides[side] = {};
        checkValues = {};
    }
    /// That side's program has ended. The other one, which may still have to play the end, soon goes on alone. Who has
    /// waited in vain is nobody's rival.
    void Leave(int side, uint32_t now)
    {
        if (!sides[1 - side].hasCome) return void(sides[side] = {.isAlone = true});
        sides[side].mostSilence = 3 * kPatience;
        EndReplay(side, now);
    }
    /// A message of that side: its inputs.
    void Take(int side, std::span<const uint8_t> message, uint32_t now);
    /// That side has seen a goal again.
    void EndReplay(int side, uint32_t now);
    void Update(uint32_t now);
    /// As far as they have got. Other seeds, or another version of the game, make another match.
    bool PlayTheSame() const;

    std::array<Bytes, 2> checkValues; ///< one for each 100 ms of the match

private:
    static constexpr uint32_t kPatience = 1000, kGone = 10000, kLongestReplay = 10000, kLongestTimeout = 60000;
    static constexpr size_t kSwitch = 4; ///< the place in the inputs where somebody asks for something once

    struct Side {
        std::deque<Bytes> inputs = {};
        Bytes last = {0, 0, 0, 0, 0xff, 0xff};
        uint32_t heard = 0, mostSilence = kGone;
        uint32_t owed = 0;   ///< for how long the other has had to wait for him, less what he has made good
        bool isLate = false; ///< the match has gone on without him, which he hasn't made good yet
        bool hasCome = false, hasSeenReplay = false;
        bool isAlone = false; ///< what he still sends is for nobody, until he joins again
    };
    void Release();
    static void SkipOldInputs(Side& side);
    void SendPair();

    const std::function<void(int side, const Bytes&)> send;
    std::array<Side, 2> sides;
    uint32_t replaySeen = 0; ///< when the first of both had enough
    bool hasTimeout = false; ///< and not only a replay
    bool hasRested = false;  ///< nobody has played since
    uint32_t lastUpdate = 0;
};

inline void MatchRelay::Release()
{
    for (const int side : {0, 1}) {
        sides[side] = {.isAlone = true};
        send(side, {Protocal::StateVerify, 0});
    }
}

inline bool MatchRelay::PlayTheSame() const
{
    const auto& [first, second] = checkValues;
    const size_t both = std::min(first.size(), second.size());
    return both == 0 || first[both - 1] == second[both - 1];
}

inline void MatchRelay::Take(int side, std::span<const uint8_t> message, uint32_t now)
{
    constexpr size_t kHead = 6, kInputs = 6; // the number of the message and the time; buttons and switch
    Side& sender = sides[side];
    if (sender.isAlone || message.size() < kHead + kInputs || message[0] != Protocal::PlayerInput) return;
    sender.heard = now;
    if (!std::exchange(sender.hasCome, true)) { // what the other sent until now was for nobody, and nobody has waited
        sides[1 - side].inputs.clear();
        lastUpdate = now;
    }
    const auto inputs = message.subspan(kHead);
    if (std::exchange(hasRested, false)) hasTimeout = false; // it may follow a replay at once
    hasTimeout |= inputs[kSwitch] == InputFrame::kTimeout;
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
        hasRested = true;
        for (const int side : {0, 1}) { // both begin anew, however long their messages take
            sides[side].hasSeenReplay = false;
            sides[side].inputs.clear();
            sides[side].heard = now;
            sides[side].owed = 0;
            send(side, {Protocal::Continue, 0});
        }
    }
    if (!first.hasCome || !second.hasCome) return;
    for (const int side : {0, 1}) {
        if (now - sides[side].heard <= sides[side].mostSilence || now - sides[1 - side].heard > kPatience) continue;
        return Release();
    }
    const uint32_t passed = now - std::exchange(lastUpdate, now);
    for (const int side : {0, 1})
        if (sides[side].inputs.empty() && !sides[1 - side].inputs.empty() && sides[side].owed <= kPatience)
            sides[side].owed += passed;
    for (Side& side : sides) { // what he did meanwhile may come in pieces
        side.isLate = side.owed > kPatience || (side.isLate && side.owed > 0);
        if (side.isLate) SkipOldInputs(side);
    }
    const auto isReady = [&](const Side& side) { return !side.inputs.empty() || side.owed > kPatience; };
    while ((!first.inputs.empty() || !second.inputs.empty()) && isReady(first) && isReady(second))
        SendPair();
}

/// The match has gone on without somebody whose line was gone: now what he does counts, not what he did. What he asked
/// for meanwhile he still gets.
inline void MatchRelay::SkipOldInputs(Side& side)
{
    constexpr size_t kMostAtOnce = 10; // what a slow client sends for one picture
    if (side.inputs.size() <= kMostAtOnce) return;
    Bytes newest = side.inputs.back();
    for (const Bytes& old : side.inputs)
        if (old[kSwitch] != 0xff) std::copy(old.begin() + kSwitch, old.end(), newest.begin() + kSwitch);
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
            side.owed -= std::min(side.owed, kStepMs);
        }
        message.insert(message.end(), side.last.begin(), side.last.end());
        side.last[kSwitch] = side.last[kSwitch + 1] = 0xff; // a switch is asked for once
    }
    for (const int side : {0, 1})
        send(side, message);
}

} // namespace drevan
