#pragma once

#include "driver/ByteBuffer.h"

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

        // What the TCP client reports to the manager alone; no 16-bit message number can be mistaken for these.
        ConnectFailed = 0x10000,
        ConnectionClosed,
    };
};

struct NetEvent {
    int id;
    ByteBuffer buffer;
    int connection = 0; ///< number of the TCP connection that reports it
};

/// Brings what any thread reports to the main thread, in order.
class NetEventQueue {
public:
    void Add(int id, ByteBuffer buffer = {}, int connection = 0);
    std::optional<NetEvent> Take();

private:
    std::mutex mutex;
    std::deque<NetEvent> events;
};

} // namespace drevan
