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

    /// Closes an earlier connection without a word. A background connection reports its success by an event of its own.
    void Connect(const std::string& host, int port, bool background);
    /// Sends one frame.
    void Send(std::span<const uint8_t> payload);
    void Close();

    bool IsConnected() const;
    /// Neither connected nor about to be.
    bool IsClosed() const;
    /// That of the server that has answered; empty without a connection.
    std::string Address() const;
    /// The number of the newest connection, which its events bear.
    int Number() const { return number; }
    /// Whether a message has come on this connection.
    bool HasReceived() const;

    /// How long the server may leave something unanswered. To connect may take twice as long.
    std::chrono::milliseconds patience{4500};

private:
    class Connection;

    SocketThread& thread;
    NetEventQueue& events;
    std::string host;
    int number = 0;
    std::shared_ptr<Connection> connection; ///< the sockets' thread shares it until the last of its work is done
};

} // namespace drevan
