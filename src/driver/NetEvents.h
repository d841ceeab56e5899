#pragma once

#include "driver/ByteBuffer.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>

namespace drevan {

/// The numbers of the network's events. A message has the number it bears on the wire; all others go to the scripts.
struct Protocal {
    enum Id : int {
        Connect = 101,
        Exception = 102,
        Disconnect = 103,
        Message = 104, ///< a frame of the TCP connection, still as it came
        PlayerInput = 105,
        RemoteInput = 106,
        Continue = 107,
        StateVerify = 108,
        ClientLog = 109,
        Reconnect = 110,
        ReconnectBG = 111,
        Ping = 200,
        DHExchange = 201,
        AuthToGame = 202,
        AuthUdp = 203,
        UdpToken = 204,
        UdpClose = 205,

        // What the program tells itself; no 16-bit message number can be mistaken for these.
        ConnectFailed = 0x10000,
        ConnectionClosed,
        RelayLost, ///< the match relay doesn't answer any more; its channel is over
    };
};

/// The ways on which a message reaches the program. A datagram beside the link doesn't prove who sent it.
enum class NetPath { Tcp, Link, Datagram };

/// Whether that path may bring that message.
bool MayBring(NetPath path, int id);

struct NetEvent {
    int id;
    ByteBuffer buffer;
    int connection = 0; ///< number of the connection that reports it, if any
};

/// Brings what any thread reports to the main thread, in order.
class NetEventQueue {
public:
    void Add(int id, ByteBuffer buffer = {}, int connection = 0);
    std::optional<NetEvent> Take();

    size_t Size() const;
    /// Who reads from a network rests meanwhile, or a flood would fill the memory.
    bool IsFull() const { return Size() >= kFull; }

    /// A number for a new connection.
    int NewConnection() { return ++connections; }

private:
    static constexpr size_t kFull = 1000;

    mutable std::mutex mutex;
    std::deque<NetEvent> events;
    std::atomic<int> connections = 0;
};

} // namespace drevan
