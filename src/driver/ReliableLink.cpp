/*
 * Splits messages into numbered segments, resends them until the peer acknowledges them, and puts
 * the peer's own segments back in order. An accepted Send or Input and each Update end in Flush,
 * which writes answers, lost segments and then new ones through Write, so that they share
 * datagrams. Acknowledgements and the firstMissing in each header move oldest forward, which makes
 * room for waiting segments. Input also measures the round trip, which sets the timeout of later
 * segments.
 */
#include "driver/ReliableLink.h"

#include "math/GameLog.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <optional>

namespace drevan {

namespace {

// Times are in ms, sizes in bytes.
constexpr int32_t kUpdateInterval = 10;
constexpr int32_t kFirstTimeout = 200;
constexpr int32_t kMinTimeout = 30;
constexpr int32_t kMaxTimeout = 60000;
constexpr int kSkipsBeforeResend = 2;
constexpr int32_t kMaxSilence = 8000; ///< silence after which the peer counts as gone
constexpr int32_t kLongestGap = 1000; ///< between two updates, unless the program has slept
constexpr uint32_t kMaxStored = 4096; ///< segments that the peer hasn't acknowledged: two minutes of a match
constexpr int kMaxRepeated = 4;       ///< see RepeatBefore
constexpr size_t kSmallDatagram = 200;
constexpr int32_t kFirstProbeInterval = 7000;
constexpr int32_t kMaxProbeInterval = 120000;

/// Returns how far `a` is ahead of `b`, even if the numbers have wrapped in between.
int32_t Ahead(uint32_t a, uint32_t b) { return static_cast<int32_t>(a - b); }

} // namespace

ReliableLink::ReliableLink(uint32_t conversation, Sink sendDatagram, Sink deliver)
    : conversation(conversation), sendDatagram(std::move(sendDatagram)), deliver(std::move(deliver)), outgoing(kWindow),
      timeout(kFirstTimeout)
{
    datagram.reserve(kMtu);
}

bool ReliableLink::Send(Bytes message, uint32_t now)
{
    if (message.empty() || message.size() > kMaxMessageSize || end - oldest > kMaxStored) return false;
    // For 3000 bytes, 2999 / 1376 = 2, so two full segments go out with 2 and 1 to come, and the
    // last 248 bytes with 0. Subtracting 1 keeps a message of exactly 1376 bytes in one segment.
    for (size_t toCome = (message.size() - 1) / kSegmentSize; toCome > 0; --toCome) {
        Append(message.first(kSegmentSize), static_cast<uint8_t>(toCome));
        message = message.subspan(kSegmentSize);
    }
    Append(message, 0);
    Flush(now);
    return true;
}

void ReliableLink::Append(Bytes data, uint8_t fragmentsToCome)
{
    if (end - oldest == outgoing.size()) {
        std::vector<Outgoing> larger(outgoing.size() * 2);
        for (uint32_t number = oldest; number != end; ++number)
            larger[number % larger.size()] = std::move(OutgoingAt(number));
        outgoing = std::move(larger);
    }
    Outgoing& segment = OutgoingAt(end++);
    segment.data.assign(data.begin(), data.end());
    segment.fragmentsToCome = fragmentsToCome;
    segment.acknowledged = false;
}

void ReliableLink::Update(uint32_t now)
{
    const bool wasAway = Ahead(now, lastUpdate) > kLongestGap; // while the program slept, nothing could arrive
    if (wasAway || oldest == nextToSend) silentSince = now;
    lastUpdate = now;
    dead = dead || Ahead(now, silentSince) >= kMaxSilence;
    Flush(now);
}

void ReliableLink::Flush(uint32_t now)
{
    for (const Stamp& stamp : toAcknowledge)
        Write(Command::Acknowledge, stamp);
    toAcknowledge.clear();
    if (windowRequested) Write(Command::ReportWindow, {0, now});
    windowRequested = false;
    ProbeClosedWindow(now);
    ResendLost(now);
    SendWaiting(now);
    SendDatagram();
}

/// Probes a closed window at growing intervals, because the peer's message that it has opened again may be lost.
void ReliableLink::ProbeClosedWindow(uint32_t now)
{
    if (peerWindow != 0) {
        probeInterval = 0;
    } else if (probeInterval == 0) {
        probeInterval = kFirstProbeInterval;
        lastProbe = now;
    } else if (Ahead(now, lastProbe) >= probeInterval) {
        Write(Command::ProbeWindow, {0, now});
        probeInterval = std::min(probeInterval * 3 / 2, kMaxProbeInterval);
        lastProbe = now;
    }
}

void ReliableLink::ResendLost(uint32_t now)
{
    for (uint32_t number = oldest; number != nextToSend; ++number) {
        Outgoing& segment = OutgoingAt(number);
        if (segment.acknowledged) continue;
        // A skipped segment is resent with its timeout unchanged, since later arrivals show that
        // the channel still works. An expired one waits longer each time: 200, 300, then 450 ms.
        if (segment.skips >= kSkipsBeforeResend) {
            SendSegment(number, now);
        } else if (Ahead(now, segment.lastSent) >= segment.timeout) {
            segment.timeout = std::min(segment.timeout * 3 / 2, kMaxTimeout);
            SendSegment(number, now);
        }
    }
}

void ReliableLink::SendWaiting(uint32_t now)
{
    // Room is counted from oldest, so acknowledged segments behind a gap take it up as well. This
    // keeps each number less than kWindow ahead of what the peer expects, as HandlePush requires.
    const uint32_t room = std::min(kWindow, peerWindow);
    const uint32_t firstNew = nextToSend;
    while (nextToSend != end && nextToSend - oldest < room) {
        Outgoing& segment = OutgoingAt(nextToSend);
        segment.firstSent = now;
        segment.timeout = timeout;
        SendSegment(nextToSend++, now);
    }
    if (nextToSend != firstNew) RepeatBefore(firstNew, now);
}

/// Fills up a small datagram with earlier small segments that haven't been acknowledged. If they were lost, the peer
/// needn't wait until they are resent.
void ReliableLink::RepeatBefore(uint32_t number, uint32_t now)
{
    // With segments of 40 bytes, a new one makes 64 bytes, two repeats bring it to 192, and a
    // third would exceed 200. A repeat restarts the segment's timeout but doesn't lengthen it.
    for (int left = kMaxRepeated; left > 0 && number != oldest;) {
        const Outgoing& segment = OutgoingAt(--number);
        if (segment.acknowledged || segment.lastSent == now) continue;
        if (datagram.size() + kHeaderSize + segment.data.size() > kSmallDatagram) return;
        SendSegment(number, now);
        --left;
    }
}

// The time comes back in the acknowledgement, so the round trip is that of one transmission, even
// if there were several. firstSent stays, because an earlier transmission may still be
// acknowledged.
void ReliableLink::SendSegment(uint32_t number, uint32_t now)
{
    Outgoing& segment = OutgoingAt(number);
    segment.lastSent = now;
    segment.skips = 0;
    Write(Command::Push, {number, now}, segment.fragmentsToCome, segment.data);
}

void ReliableLink::Write(Command command, Stamp stamp, uint8_t fragmentsToCome, Bytes data)
{
    // A full segment and its header take exactly 1400 bytes. firstMissing is read when the header
    // is written, so a resent segment carries the latest value, too.
    if (datagram.size() + kHeaderSize + data.size() > kMtu) SendDatagram();
    const Header header{.conversation = conversation,
                        .command = command,
                        .fragmentsToCome = fragmentsToCome,
                        .window = kWindow, // messages are delivered as they arrive, so there is always room
                        .time = stamp.time,
                        .number = stamp.number,
                        .firstMissing = nextToArrive,
                        .size = static_cast<uint32_t>(data.size())};
    const auto* bytes = reinterpret_cast<const uint8_t*>(&header);
    datagram.insert(datagram.end(), bytes, bytes + kHeaderSize);
    datagram.insert(datagram.end(), data.begin(), data.end());
}

void ReliableLink::SendDatagram()
{
    if (!datagram.empty()) sendDatagram(datagram);
    datagram.clear();
}

bool ReliableLink::Input(Bytes datagram, uint32_t now)
{
    // The whole datagram is checked before any of it is applied, so a bad segment at its end
    // leaves the link unchanged. The loop below relies on the sizes checked here.
    if (!IsWellFormed(datagram)) return false;
    silentSince = now;
    std::optional<Stamp> newestArrival;
    while (!datagram.empty()) {
        const Header header = HeaderOf(datagram);
        const Stamp stamp{header.number, header.time};
        switch (header.command) {
        case Command::Push:
            HandlePush(stamp, header.fragmentsToCome, datagram.subspan(kHeaderSize, header.size));
            break;
        case Command::Acknowledge:
            if (HandleAcknowledgement(stamp, now) && (!newestArrival || Ahead(stamp.number, newestArrival->number) > 0))
                newestArrival = stamp;
            break;
        case Command::ProbeWindow: windowRequested = true; break;
        case Command::ReportWindow: break;
        }
        peerWindow = header.window;
        // This has to follow the switch: if firstMissing had dropped the segment already,
        // HandleAcknowledgement would reject its stamp and no round trip would be measured.
        DropArrived(header.firstMissing);
        datagram = datagram.subspan(kHeaderSize + header.size);
    }
    // Called once for the whole datagram, as acknowledgements that arrive together count as a
    // single skip.
    if (newestArrival) CountSkips(*newestArrival);
    Flush(now);
    return true;
}

ReliableLink::Header ReliableLink::HeaderOf(Bytes datagram)
{
    Header header;
    std::memcpy(&header, datagram.data(), kHeaderSize);
    return header;
}

bool ReliableLink::IsWellFormed(Bytes datagram) const
{
    while (datagram.size() >= kHeaderSize) {
        const Header header = HeaderOf(datagram);
        datagram = datagram.subspan(kHeaderSize);
        if (header.conversation != conversation || header.size > datagram.size() || header.command < Command::Push ||
            header.command > Command::ReportWindow)
            return false;
        datagram = datagram.subspan(header.size);
    }
    return datagram.empty();
}

/// Returns whether the segment hadn't been acknowledged before.
bool ReliableLink::HandleAcknowledgement(Stamp stamp, uint32_t now)
{
    // The unsigned differences check both ends and allow for wrapping: with oldest 10 and
    // nextToSend 14, numbers 10 to 13 pass, while 14 gives 4 and 9 gives 4294967295.
    if (stamp.number - oldest >= nextToSend - oldest) return false;
    Outgoing& segment = OutgoingAt(stamp.number);
    if (segment.acknowledged) return false;
    segment.acknowledged = true;
    // A time stamp from before the segment was sent, or from the future, is wrong and would spoil the timeouts.
    if (Ahead(stamp.time, segment.firstSent) >= 0 && Ahead(now, stamp.time) >= 0)
        MeasureRoundTrip(Ahead(now, stamp.time));
    return true;
}

void ReliableLink::MeasureRoundTrip(int32_t measured)
{
    if (roundTrip == 0) {
        roundTrip = measured;
        deviation = measured / 2;
    } else {
        // The deviation needs the old average, so it comes first. Measuring 80 and then 120 gives
        // a deviation of 40 both times, an average of 85 and a timeout of 85 + 160 = 245.
        deviation = (3 * deviation + std::abs(measured - roundTrip)) / 4;
        roundTrip = (7 * roundTrip + measured) / 8;
    }
    roundTrip = std::max(roundTrip, 1);
    timeout = std::clamp(roundTrip + std::max(kUpdateInterval, 4 * deviation), kMinTimeout, kMaxTimeout);
}

void ReliableLink::DropArrived(uint32_t firstMissing)
{
    // The firstMissing of a late datagram lies before oldest, wraps to a huge difference and is
    // ignored. Equality means that everything sent has arrived.
    if (firstMissing - oldest <= nextToSend - oldest) oldest = firstMissing;
    while (oldest != nextToSend && OutgoingAt(oldest).acknowledged)
        ++oldest;
}

void ReliableLink::CountSkips(Stamp newestArrival)
{
    for (uint32_t number = oldest; Ahead(newestArrival.number, number) > 0; ++number) {
        Outgoing& segment = OutgoingAt(number);
        // A segment that was resent after the acknowledged transmission had left can't have been
        // overtaken by it.
        if (Ahead(newestArrival.time, segment.lastSent) >= 0) ++segment.skips;
    }
}

void ReliableLink::HandlePush(Stamp stamp, uint8_t fragmentsToCome, Bytes data)
{
    const int32_t ahead = Ahead(stamp.number, nextToArrive);
    // Its slot may still belong to an earlier segment. Without an acknowledgement the peer will
    // send it again.
    if (ahead >= static_cast<int32_t>(kWindow)) return;
    toAcknowledge.push_back(stamp); // an old one, too: its acknowledgement may have been lost
    Incoming& segment = IncomingAt(stamp.number);
    if (ahead < 0 || segment.waiting) return;
    segment.data.assign(data.begin(), data.end());
    segment.fragmentsToCome = fragmentsToCome;
    segment.waiting = true;
    // If 5 was missing while 6 and 7 wait, the arrival of 5 releases all three. nextToArrive moves
    // on before Assemble runs, so a Send from within deliver already reports the segment as
    // arrived.
    while (IncomingAt(nextToArrive).waiting)
        Assemble(IncomingAt(nextToArrive++));
}

void ReliableLink::Assemble(Incoming& segment)
{
    segment.waiting = false;
    // Within a message the number counts down by one to 0. If the count breaks, the partial
    // message is dropped and this segment begins a new one.
    if (!message.empty() && segment.fragmentsToCome != messageToCome - 1) {
        GameLog::Error("the peer began a match message before the previous one was complete");
        message.clear();
    }
    message.insert(message.end(), segment.data.begin(), segment.data.end());
    messageToCome = segment.fragmentsToCome;
    if (messageToCome > 0) return;
    if (!message.empty()) deliver(message);
    message.clear();
}

} // namespace drevan
