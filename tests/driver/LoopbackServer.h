#pragma once

#include <netinet/in.h>

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <vector>

/// A server on the loopback address whose every step the test makes itself. It waits for what is to come
/// as long as its patience lasts; then bytes are empty.
class LoopbackServer {
public:
    using Bytes = std::vector<uint8_t>;

    enum class Kind { Tcp, Udp };
    explicit LoopbackServer(Kind kind, std::chrono::milliseconds patience = std::chrono::seconds(5));
    ~LoopbackServer();
    LoopbackServer(const LoopbackServer&) = delete;

    int Port() const { return port; }

    /// TCP: waits for the next client, which takes the place of the last one.
    bool Accept();
    void CloseClient();

    /// TCP: exactly so many bytes. UDP: the next datagram; its sender gets what is sent from then on.
    Bytes Receive(size_t count = 65536);
    void Send(const Bytes& bytes);

private:
    void LimitWaiting(int socket) const;

    const Kind kind;
    const std::chrono::milliseconds patience;
    int listener = -1;
    int client = -1;
    int port = 0;
    sockaddr_in sender{};
};
