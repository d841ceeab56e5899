#pragma once

#include <netinet/in.h>

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <vector>

/// A server on the loopback address that does only what the test tells it. Accept and Receive wait for at most
/// `timeout`; then they return false or no bytes.
class LoopbackServer {
public:
    using Bytes = std::vector<uint8_t>;

    enum class Kind { Tcp, Udp };
    explicit LoopbackServer(Kind kind, std::chrono::milliseconds timeout = std::chrono::seconds(5));
    ~LoopbackServer();
    LoopbackServer(const LoopbackServer&) = delete;

    int Port() const { return port; }

    /// TCP: waits for the next client, which replaces the previous one.
    bool Accept();
    void CloseClient();

    /// TCP: receives exactly `count` bytes. UDP: receives the next datagram, to whose sender Send answers from now on.
    Bytes Receive(size_t count = 65536);
    void Send(const Bytes& bytes);

private:
    void LimitWaiting(int socket) const;

    const Kind kind;
    const std::chrono::milliseconds timeout;
    int listener = -1;
    int client = -1;
    int port = 0;
    sockaddr_in sender{};
};
