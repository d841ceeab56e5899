#include "relay/MatchRelay.h"

#include "driver/InputFrame.h"
#include "driver/NetEvents.h"

#include <algorithm>
#include <utility>

namespace drevan {

void MatchRelay::Release()
{
    hasTimeout = false;
    for (const int side : {0, 1}) {
        sides[side] = {.isAlone = true};
        send(side, {Protocal::StateVerify, 0}); // from the relay, this message ends the lockstep
    }
}

bool MatchRelay::PlayTheSame() const
{
    const auto& [first, second] = checkValues;
    const size_t shared = std::min(first.size(), second.size());
    return shared == 0 || first[shared - 1] == second[shared - 1];
}

void MatchRelay::Take(int side, std::span<const uint8_t> message, uint32_t now)
{
    constexpr size_t kHead = 6, kInputs = 6, kCheckValue = 1; // message id and time; buttons and request; optional
    constexpr size_t kMaxKept = 100000;                       // a real match never comes near
    Side& sender = sides[side];
    if (sender.isAlone || message.size() < kHead + kInputs || message.size() > kHead + kInputs + kCheckValue ||
        message[0] != Protocal::PlayerInput)
        return;
    sender.lastReceived = now;
    if (!std::exchange(sender.hasJoined, true)) lastUpdate = now;
    if (!sides[1 - side].hasJoined) return; // the match hasn't begun
    if (std::max(sender.inputs.size(), checkValues[side].size()) >= kMaxKept) return;
    const auto inputs = message.subspan(kHead);
    // The flag is kept until inputs come again, since a requested time-out may directly follow a replay.
    if (std::exchange(hasResumed, false)) hasTimeout = false;
    const bool wantsTimeout = inputs[kRequest] == static_cast<uint8_t>(InputFrame::Request::Timeout);
    hasTimeout = hasTimeout || (wantsTimeout && sender.timeouts++ < kMaxTimeouts);
    sender.inputs.emplace_back(inputs.begin(), inputs.begin() + kInputs);
    checkValues[side].insert(checkValues[side].end(), inputs.begin() + kInputs, inputs.end());
    if (!PlayTheSame()) Release();
}

void MatchRelay::EndReplay(int side, uint32_t now)
{
    if (!sides[1 - side].hasSeenReplay) replaySeen = now;
    sides[side].hasSeenReplay = true;
}

void MatchRelay::Update(uint32_t now)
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
    spareTime = std::min<int>(spareTime + passed, kMaxLag);
    for (Side& side : sides) { // inputs that were held up may arrive in pieces
        if (side.isAwaited && side.lag <= kMaxLag) side.lag += passed;
        side.isLate = side.lag > kMaxLag || (side.isLate && side.lag > 0);
        if (side.isLate) SkipOldInputs(side);
    }
    const auto isReady = [&](const Side& side) {
        return !side.inputs.empty() || (side.lag > kMaxLag && spareTime >= int{kStepMs});
    };
    while ((!first.inputs.empty() || !second.inputs.empty()) && isReady(first) && isReady(second))
        SendPair();
    for (const int side : {0, 1})
        sides[side].isAwaited = sides[side].inputs.empty() && !sides[1 - side].inputs.empty();
}

/// Drops the old inputs of a user whose connection was broken, since the match has continued in the meantime: only the
/// newest count. One-off requests are kept.
void MatchRelay::SkipOldInputs(Side& side)
{
    constexpr size_t kMaxAtOnce = 10; // a slow client may send that many per frame
    if (side.inputs.size() <= kMaxAtOnce) return;
    Bytes newest = side.inputs.back();
    for (const Bytes& old : side.inputs)
        if (old[kRequest] != 0xff) std::copy(old.begin() + kRequest, old.end(), newest.begin() + kRequest);
    side.inputs = {std::move(newest)};
}

void MatchRelay::SendPair()
{
    spareTime = std::max(spareTime - int{kStepMs}, -int{kMaxLag});
    Bytes message = {Protocal::RemoteInput, 0};
    for (Side& side : sides) {
        if (!side.inputs.empty()) {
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
