#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace drevan {

namespace engine {
class Clock;
}
class NetEventQueue;
class SocketThread;

enum class UdpAuthState { None, ToAuth, Success, Failed };

/// The channel to the match relay: single datagrams until the relay has accepted the client, then a reliable link.
/// Every message that arrives becomes an event in the queue.
class KcpUdpClient {
public:
    KcpUdpClient(SocketThread& thread, NetEventQueue& events, const engine::Clock& clock);
    ~KcpUdpClient();

    /// The connection number in the channel's events.
    int Number() const;

    /// Opens a socket to the relay. A second call replaces it; an existing link continues over the new one.
    void Connect(const std::string& host, int port);

    // The relay identifies the client by these two numbers.
    void SetConv(uint32_t conv);
    void SetToken(uint32_t token);
    UdpAuthState AuthState() const { return authState; }
    void SetAuthState(UdpAuthState state) { authState = state; }
    void StartLink();

    /// Sends a message over the link, or as a datagram that may get lost if there is no link yet.
    void Send(std::span<const uint8_t> message);

    /// Updates the link and sends statistics about it to the relay. `now` is in seconds since the start of the program.
    void Update(float now);
    /// Measures the round-trip time when the answer to a ping has arrived. `sentTime` is when the ping was sent.
    void RecordPong(float now, float sentTime);
    /// The link's round-trip time in ms; 0 until it is known.
    int32_t RoundTrip() const;

private:
    class Channel;
    void SendStatistics(float now);

    std::shared_ptr<Channel> channel; ///< shared with the socket thread until its last callback has run
    UdpAuthState authState = UdpAuthState::None;
    float lastStatsTime = 0;
    int statsSent = 0;
    int pongCount = 0;
    std::array<float, 6> rtt{};
};

} // namespace drevan
