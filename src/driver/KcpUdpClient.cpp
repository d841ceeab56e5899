#include "driver/KcpUdpClient.h"

#include "driver/NetEvents.h"
#include "driver/PooledByteBuffer.h"
#include "driver/ReliableLink.h"
#include "driver/SocketThread.h"
#include "engine/Clock.h"
#include "engine/LittleEndian.h"
#include "math/GameLog.h"

#include <asio/ip/udp.hpp>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <numeric>
#include <optional>

namespace drevan {

using asio::ip::udp;
using engine::AppendLittleEndian;
using engine::ReadLittleEndian;
using Error = asio::error_code;
using Bytes = std::span<const uint8_t>;

namespace {

constexpr size_t kLongestShortMessage = 15; ///< once there is a link, longer datagrams belong to it
constexpr float kStatsInterval = 5;

} // namespace

/// The socket and the link over it. Both the main thread and the socket thread use them, under a lock.
class KcpUdpClient::Channel : public std::enable_shared_from_this<Channel> {
public:
    Channel(SocketThread& thread, NetEventQueue& events, const engine::Clock& clock)
        : number(events.NewConnection()), thread(thread), events(events), clock(clock)
    {
    }

    void Connect(const std::string& host, int port)
    {
        std::lock_guard lock(mutex);
        CloseSocket();
        if (port != static_cast<uint16_t>(port))
            return GameLog::Error("{0} isn't a valid port for the match relay", port);
        socket = std::make_shared<Socket>(thread.Context());
        Error notAnAddress;
        const auto address = asio::ip::make_address(host, notAnAddress);
        if (!notAnAddress) return Open({address, static_cast<uint16_t>(port)});
        socket->resolver.async_resolve(
            host, std::to_string(port),
            [self = shared_from_this(), socket = socket](Error error, const udp::resolver::results_type& addresses) {
                std::lock_guard lock(self->mutex);
                if (socket != self->socket) return;
                if (error) return GameLog::Error("host invalid");
                self->Open(*addresses.begin());
            });
    }

    void Close()
    {
        std::lock_guard lock(mutex);
        CloseSocket();
    }

    void StartLink()
    {
        std::lock_guard lock(mutex);
        link = std::make_unique<ReliableLink>(
            conv, [this](Bytes block) { SendDatagram(token, block); },
            [this](Bytes message) { Post(NetPath::Link, message); });
    }

    void Send(Bytes message)
    {
        std::lock_guard lock(mutex);
        if (!link) return SendDatagram(token, message);
        if (!link->Send(message, Now())) GameLog::Error("a match message of {0} bytes can't be sent", message.size());
    }

    bool HasLink()
    {
        std::lock_guard lock(mutex);
        return link != nullptr;
    }

    int32_t RoundTrip()
    {
        std::lock_guard lock(mutex);
        return link ? link->RoundTrip() : 0;
    }

    void UpdateLink()
    {
        std::lock_guard lock(mutex);
        const bool wasDead = link->IsDead();
        link->Update(Now());
        if (!link->IsDead() || wasDead) return;
        GameLog::Error("the match relay has stopped answering");
        events.Add(Protocal::RelayLost, {}, number);
    }

    void SendStatistics(Bytes statistics)
    {
        std::lock_guard lock(mutex);
        SendDatagram(0, statistics); // the only datagrams without the token
    }

    const int number;
    std::atomic<uint32_t> conv = 0;
    std::atomic<uint32_t> token = 0;

private:
    /// A socket with its pending operations. Once another socket has replaced it, their results are ignored.
    struct Socket {
        explicit Socket(asio::io_context& context) : resolver(context), socket(context) {}
        udp::resolver resolver;
        udp::socket socket;
        udp::endpoint relay;
        std::array<uint8_t, 65536> received;
    };

    // Everything below is called under the lock.

    void Open(const udp::endpoint& relay)
    {
        Error error;
        socket->relay = relay;
        socket->socket.open(relay.protocol(), error);
        if (error) return GameLog::Error("can't open a socket to the match relay: {0}", error.message());
        socket->socket.non_blocking(true, error);
        socket->socket.connect(relay, error); // when this fails, the first send tries again
        Receive();
    }

    void CloseSocket()
    {
        if (!socket) return;
        Error ignored;
        socket->resolver.cancel();
        socket->socket.close(ignored);
        socket.reset();
    }

    void Receive()
    {
        const auto onReceived = [self = shared_from_this(), socket = socket](Error error, size_t size) {
            std::lock_guard lock(self->mutex);
            if (socket != self->socket) return;
            // An error only means that the relay didn't get an earlier datagram, which the link will resend.
            // A datagram that finds the queue full is dropped, as if it had been lost on the way.
            if (!error && !self->events.IsFull(self->number)) self->HandleDatagram(Bytes(socket->received).first(size));
            self->Receive();
        };
        socket->socket.async_receive(asio::buffer(socket->received), onReceived);
    }

    void HandleDatagram(Bytes datagram)
    {
        if (link && datagram.size() > kLongestShortMessage) {
            if (!link->Input(datagram, Now())) LogInvalid("datagram", datagram.size());
            return;
        }
        // The relay may use the link before the main thread has created it here. It will resend this datagram.
        if (datagram.size() >= ReliableLink::kHeaderSize && ReadLittleEndian<uint32_t>(datagram.data()) == conv) return;
        Post(NetPath::Datagram, datagram);
    }

    void Post(NetPath path, Bytes message)
    {
        ByteBuffer buffer({message.begin(), message.end()});
        const int id = buffer.ReadShort();
        if (buffer.HasReadPastEnd() || !IsAcceptedFrom(path, id)) return LogInvalid("match message", message.size());
        events.Add(id, std::move(buffer), number);
    }

    /// Logs a malformed message, but only once a second, since anybody can send any number of them.
    void LogInvalid(const char* what, size_t size)
    {
        const uint32_t now = Now();
        if (lastInvalidLogged && now - *lastInvalidLogged < 1000) return;
        GameLog::Error("dropped an invalid {0} of {1} bytes", what, size);
        lastInvalidLogged = now;
    }

    void SendDatagram(uint32_t token, Bytes payload)
    {
        if (!socket || !socket->socket.is_open()) return;
        PooledByteBuffer datagram = PooledByteBuffer::Allocate(payload.size() + 10, true);
        datagram.WriteUInt(conv);
        datagram.WriteUInt(token);
        datagram.WriteBytes(payload);

        // The socket never blocks: a datagram for which it has no room is dropped, as if it had been lost on the way.
        Error error;
        const auto bytes = asio::buffer(datagram.RawArray(), datagram.Readable());
        socket->socket.send(bytes, 0, error);
        if (error != std::errc::not_connected && error != std::errc::destination_address_required) return;
        socket->socket.connect(socket->relay, error);
        socket->socket.send(bytes, 0, error);
    }

    uint32_t Now() const { return static_cast<uint32_t>(static_cast<int64_t>(clock.RealTime() * 1000)); }

    SocketThread& thread;
    NetEventQueue& events;
    const engine::Clock& clock;
    std::mutex mutex;
    std::shared_ptr<Socket> socket;
    std::unique_ptr<ReliableLink> link;
    std::optional<uint32_t> lastInvalidLogged;
};

KcpUdpClient::KcpUdpClient(SocketThread& thread, NetEventQueue& events, const engine::Clock& clock)
    : channel(std::make_shared<Channel>(thread, events, clock))
{
}

KcpUdpClient::~KcpUdpClient() { channel->Close(); }

void KcpUdpClient::Connect(const std::string& host, int port)
{
    channel->Connect(host, port);
    lastStatsTime = 0;
    statsSent = 0;
    pongCount = 0;
    rtt = {};
}

int KcpUdpClient::Number() const { return channel->number; }
void KcpUdpClient::SetConv(uint32_t conv) { channel->conv = conv; }
void KcpUdpClient::SetToken(uint32_t token) { channel->token = token; }
void KcpUdpClient::StartLink() { channel->StartLink(); }
void KcpUdpClient::Send(Bytes message) { channel->Send(message); }
int32_t KcpUdpClient::RoundTrip() const { return channel->RoundTrip(); }

void KcpUdpClient::Update(float now)
{
    if (!channel->HasLink()) return;
    if (now - lastStatsTime > kStatsInterval) {
        SendStatistics(now);
        lastStatsTime = now;
        ++statsSent;
    }
    channel->UpdateLink();
}

void KcpUdpClient::SendStatistics(float now)
{
    std::vector<uint8_t> statistics;
    AppendLittleEndian(statistics, now);
    if (pongCount > 0) {
        const int measured = std::min<int>(pongCount, rtt.size());
        AppendLittleEndian(statistics, std::accumulate(rtt.begin(), rtt.end(), 0.0f) / measured);
        AppendLittleEndian(statistics, static_cast<float>(pongCount) / std::max(statsSent, 1));
    }
    channel->SendStatistics(statistics);
}

void KcpUdpClient::RecordPong(float now, float sentTime)
{
    rtt[pongCount % rtt.size()] = now - sentTime;
    ++pongCount;
}

} // namespace drevan
