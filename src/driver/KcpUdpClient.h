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

    /// The number that its events bear.
    int Number() const;

    /// A second call replaces the socket; a link goes on over the new one.
    void Connect(const std::string& host, int port);

    // By these two the relay knows the client.
    void SetConv(uint32_t conv);
    void SetToken(uint32_t token);
    UdpAuthState AuthState() const { return authState; }
    void SetAuthState(UdpAuthState state) { authState = state; }
    void StartLink();

    /// Over the link when there is one, else as a datagram that may get lost.
    void Send(std::span<const uint8_t> message);

    /// Keeps the link going and reports on it to the relay. Here and below times are seconds since the start.
    void Update(float now);
    void RecordPong(float now, float sentTime);
    /// Of the link, in ms; 0 as long as it isn't known.
    int32_t RoundTrip() const;

private:
    class Channel;
    void SendStatistics(float now);

    std::shared_ptr<Channel> channel; ///< the sockets' thread shares it until the last of its work is done
    UdpAuthState authState = UdpAuthState::None;
    float lastStatsTime = 0;
    int statsSent = 0;
    int pongCount = 0;
    std::array<float, 6> rtt{};
};

} // namespace drevan
