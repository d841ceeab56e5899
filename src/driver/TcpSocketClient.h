#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace drevan {

class NetEventQueue;
class SocketThread;

/// The connection to the login or game server. Whatever happens to it becomes an event in the queue.
class TcpSocketClient {
public:
    TcpSocketClient(SocketThread& thread, NetEventQueue& events) : thread(thread), events(events) {}
    ~TcpSocketClient() { Close(); }

    /// Opens a connection. An earlier one is closed without an event. A background connection reports ReconnectBG
    /// instead of Connect once it is open.
    void Connect(const std::string& host, int port, bool background);
    /// Sends one frame.
    void Send(std::span<const uint8_t> payload);
    void Close();

    bool IsConnected() const;
    /// True if the connection is neither open nor being opened.
    bool IsClosed() const;
    /// The server's IP address; empty if there is no connection.
    std::string Address() const;
    /// The number of the newest connection, which is also in its events.
    int Number() const { return number; }
    /// True once a message has arrived on this connection.
    bool HasReceived() const;

    /// How long the server may take to answer. Connecting may take twice as long.
    std::chrono::milliseconds timeout{4500};

private:
    class Connection;

    SocketThread& thread;
    NetEventQueue& events;
    int number = 0;
    std::shared_ptr<Connection> connection; ///< shared with the socket thread until its last callback has run
};

} // namespace drevan
