#pragma once

#include "driver/ByteBuffer.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>

namespace drevan {

/// The ids of network events. Messages keep their id from the wire; those with other ids are for the scripts.
struct Protocal {
    enum Id : int {
        Connect = 101,
        Exception = 102,
        Disconnect = 103,
        Message = 104,     ///< a raw frame of the TCP connection
        PlayerInput = 105, ///< to the relay: this user's next input step
        RemoteInput = 106, ///< from the relay: the next input step of both sides
        Continue = 107,    ///< to the server: this user has left a pause; from the server: the match resumes
        /// To the server: checksums of the match. From the relay: the rival has gone, or the clients no longer agree,
        /// so the user plays on against the computer.
        StateVerify = 108,
        ClientLog = 109,
        Reconnect = 110,
        ReconnectBG = 111,
        Ping = 200,
        DHExchange = 201,
        AuthToGame = 202,
        AuthUdp = 203,
        UdpToken = 204, ///< from the server: the address of the match relay, and the numbers that identify the client
        UdpClose = 205, ///< from the server: close the channel to the relay

        // The program's own events; too large to be the 16-bit id of a message.
        ConnectFailed = 0x10000,
        ConnectionClosed,
        RelayLost, ///< the match relay has stopped answering, and the channel to it is dead
    };
};

/// How a message has arrived. A single datagram, outside of the reliable link, doesn't prove who sent it.
enum class NetPath { Tcp, Link, Datagram };

/// Returns whether a message with this id is accepted from the given path.
bool IsAcceptedFrom(NetPath path, int id);

struct NetEvent {
    int id;
    ByteBuffer buffer;
    int connection = 0; ///< number of the connection that reports the event; 0 if there is none
};

/// A queue that brings events from any thread to the main thread.
class NetEventQueue {
public:
    void Add(int id, ByteBuffer buffer = {}, int connection = 0);
    std::optional<NetEvent> Take();

    size_t Size() const;
    /// While this is true, the connection takes in no more messages; otherwise a flood of them would fill the memory.
    /// The others aren't affected, so the match goes on.
    bool IsFull(int connection) const;

    /// Returns the number for a new connection.
    int NewConnection() { return ++connections; }

private:
    static constexpr int kFull = 1000;

    mutable std::mutex mutex;
    std::deque<NetEvent> events;
    std::atomic<int> connections = 0;
};

} // namespace drevan
