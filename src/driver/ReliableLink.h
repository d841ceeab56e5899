#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

namespace drevan {

/// A reliable link over a channel that loses, duplicates and reorders datagrams: each message arrives whole, once and
/// in order. It owns neither socket nor clock: datagrams go out through a function, and each call passes the time.
/// Times are milliseconds; they and the segment numbers may wrap.
class ReliableLink {
public:
    using Bytes = std::span<const uint8_t>;
    using Sink = std::function<void(Bytes)>;

    static constexpr size_t kMtu = 1400;
    static constexpr size_t kHeaderSize = 24;
    static constexpr size_t kSegmentSize = kMtu - kHeaderSize;
    static constexpr uint32_t kWindow = 128; ///< segments that may be under way in each direction
    static constexpr size_t kMaxMessageSize = kWindow * kSegmentSize;

    /// Both functions are called from within Send, Input and Update. They must not call these themselves, except that
    /// `deliver` may call Send.
    ReliableLink(uint32_t conversation, Sink sendDatagram, Sink deliver);

    /// Queues a message and sends at once what the peer has room for. Returns false if the message is empty or too
    /// long, or if the peer has been silent for so long that too much waits for it.
    bool Send(Bytes message, uint32_t now);

    /// Takes a datagram from the peer, delivers the messages that it completes, and acknowledges it at once.
    /// Returns false if the datagram is malformed or belongs to another conversation; it is dropped then.
    bool Input(Bytes datagram, uint32_t now);

    /// Resends lost segments. To be called every frame.
    void Update(uint32_t now);

    /// True once the peer has owed an acknowledgement and been silent for so long that it counts as gone.
    bool IsDead() const { return dead; }
    /// The smoothed round-trip time; 0 before the first measurement.
    int32_t RoundTrip() const { return roundTrip; }

private:
    enum class Command : uint8_t { Push = 81, Acknowledge = 82, ProbeWindow = 83, ReportWindow = 84 };

    struct Header {
        uint32_t conversation;
        Command command;
        uint8_t fragmentsToCome; ///< 0 in the last segment of a message
        uint16_t window;         ///< how many segments the sender of this header can take
        uint32_t time;           ///< when it was sent; an acknowledgement returns the time of what it acknowledges
        uint32_t number;
        uint32_t firstMissing; ///< the sender of this header has all segments before this one
        uint32_t size;
    };
    static_assert(sizeof(Header) == kHeaderSize);

    struct Outgoing {
        std::vector<uint8_t> data;
        uint8_t fragmentsToCome;
        bool acknowledged;
        int skips; ///< datagrams that acknowledged a later segment since this one was last sent
        uint32_t firstSent;
        uint32_t lastSent;
        int32_t timeout;
    };

    struct Incoming {
        std::vector<uint8_t> data;
        uint8_t fragmentsToCome = 0;
        bool waiting = false;
    };

    /// Identifies a segment, and one transmission of it.
    struct Stamp {
        uint32_t number;
        uint32_t time;
    };

    Outgoing& OutgoingAt(uint32_t number) { return outgoing[number % outgoing.size()]; }
    Incoming& IncomingAt(uint32_t number) { return incoming[number % incoming.size()]; }

    void Append(Bytes data, uint8_t fragmentsToCome);
    void Flush(uint32_t now);
    void ProbeClosedWindow(uint32_t now);
    void SendWaiting(uint32_t now);
    void RepeatBefore(uint32_t number, uint32_t now);
    void ResendLost(uint32_t now);
    void SendSegment(uint32_t number, uint32_t now);
    void Write(Command command, Stamp stamp, uint8_t fragmentsToCome = 0, Bytes data = {});
    void SendDatagram();

    static Header HeaderOf(Bytes datagram);
    bool IsWellFormed(Bytes datagram) const;
    bool HandleAcknowledgement(Stamp stamp, uint32_t now);
    void MeasureRoundTrip(int32_t measured);
    void DropArrived(uint32_t firstMissing);
    void CountSkips(Stamp newestArrival);
    void HandlePush(Stamp stamp, uint8_t fragmentsToCome, Bytes data);
    void Assemble(Incoming& segment);

    const uint32_t conversation;
    const Sink sendDatagram;
    const Sink deliver;
    std::vector<uint8_t> datagram; ///< the datagram that is being written

    // Sending: the ring holds the segments from `oldest` to before `end`; those from `nextToSend` on wait for room.
    // Its size is a power of two, so that the numbers may wrap.
    std::vector<Outgoing> outgoing;
    uint32_t oldest = 0;
    uint32_t nextToSend = 0;
    uint32_t end = 0;
    int32_t roundTrip = 0; ///< smoothed; 0 before the first measurement
    int32_t deviation = 0;
    int32_t timeout;
    uint32_t peerWindow = kWindow;
    int32_t probeInterval = 0; ///< 0 while the peer's window is open
    uint32_t lastProbe = 0;
    uint32_t lastUpdate = 0;
    uint32_t silentSince = 0; ///< when the last datagram came, or the peer first owed an answer
    bool dead = false;

    // Receiving: the ring holds the segments that came before their turn.
    std::array<Incoming, kWindow> incoming;
    uint32_t nextToArrive = 0;
    std::vector<uint8_t> message; ///< what has arrived of the current message
    int messageToCome = 0;        ///< segments of this message that are still missing
    std::vector<Stamp> toAcknowledge;
    bool windowRequested = false;
};

} // namespace drevan
