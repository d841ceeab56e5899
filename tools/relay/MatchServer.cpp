/*
 * Accepts clients over TCP and seats up to two of them at the sides of a match, whose inputs then
 * travel as datagrams on the same port. A client first asks for a side over TCP and gets a port, a
 * number and a token, with which it opens its channel by datagram. What arrives there goes through
 * the channel's link to the relay, which answers through Send. One thread does all of this in Run,
 * so clients, channels and relay are shared by the functions it calls without a lock.
 */
#include "relay/MatchServer.h"

#include "driver/NetEvents.h"
#include "engine/LittleEndian.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <utility>

namespace drevan {

using Bytes = std::vector<uint8_t>;

namespace {

constexpr size_t kMaxClients = 100;
constexpr int kMaxMessages = 30; ///< handled for a client in a second; the game sends far fewer over TCP

int PortOf(int socket)
{
    sockaddr_in own{};
    socklen_t size = sizeof own;
    getsockname(socket, reinterpret_cast<sockaddr*>(&own), &size);
    return ntohs(own.sin_port);
}

/// Has the system close the connection a few seconds after a client has vanished, so that the user can join again.
void DetectDeadClient(int socket)
{
    // A silent connection is probed after 3 s, then every second, and dropped after three
    // unanswered probes: about 6 s in all.
    for (const auto& [level, option, value] : {std::tuple(SOL_SOCKET, SO_KEEPALIVE, 1),
                                               {IPPROTO_TCP, TCP_KEEPIDLE, 3},
                                               {IPPROTO_TCP, TCP_KEEPINTVL, 1},
                                               {IPPROTO_TCP, TCP_KEEPCNT, 3}})
        setsockopt(socket, level, option, &value, sizeof value);
}

uint32_t NumberOf(int side) { return static_cast<uint32_t>(side) + 1; } ///< the number of the side's conversation

} // namespace

MatchServer::MatchServer(int wantedPort) : relay([this](int side, const Bytes& message) { Send(side, message); })
{
    // Both sockets have the same port, so that a router has to let through only one.
    listener = Open(SOCK_STREAM, wantedPort);
    // The listener comes first, since with a wanted port of 0 the system picks one, which only
    // PortOf can tell.
    datagrams = Open(SOCK_DGRAM, PortOf(listener));
    if (PortOf(datagrams) == PortOf(listener)) port = PortOf(listener);
    listen(listener, SOMAXCONN);
    // Started last, because Run uses both sockets at once.
    thread = std::thread([this] { Run(); });
}

MatchServer::~MatchServer()
{
    // Run sees this after its current round, as poll waits 5 ms at most. The sockets may only be
    // closed once the thread has ended.
    isEnding = true;
    thread.join();
    for (const Client& client : clients)
        close(client.socket);
    close(listener);
    close(datagrams);
}

int MatchServer::Open(int type, int wantedPort)
{
    // ReadDatagrams reads until nothing is left, so a blocking socket would stop the whole loop
    // there.
    const int socket = ::socket(AF_INET, type | SOCK_NONBLOCK, 0);
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_ANY);
    address.sin_port = htons(static_cast<uint16_t>(wantedPort));
    bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
    return socket;
}

void MatchServer::Run()
{
    constexpr int kPollTimeoutMs = 5;
    while (!isEnding) {
        std::vector<pollfd> waiting = {{listener, POLLIN, 0}, {datagrams, POLLIN, 0}};
        for (const Client& client : clients)
            waiting.push_back({client.socket, POLLIN, 0});
        poll(waiting.data(), waiting.size(), kPollTimeoutMs);
        // Entry i belongs to clients[i - 2]. Going backwards, an erased client only shifts those
        // already handled. Accept has to wait until after this loop, since it changes clients too.
        for (size_t i = waiting.size(); i-- > 2;)
            if (waiting[i].revents && !Read(clients[i - 2])) {
                close(clients[i - 2].socket);
                LeaveSide(clients[i - 2]);
                clients.erase(clients.begin() + static_cast<int>(i) - 2);
            }
        if (waiting[0].revents) Accept();
        if (waiting[1].revents) ReadDatagrams();
        for (const Channel& channel : channels)
            if (channel.link) channel.link->Update(Now());
        relay.Update(Now());
    }
}

void MatchServer::Accept()
{
    const int socket = accept(listener, nullptr, nullptr);
    if (socket < 0) return; // for example because the client has already gone
    if (clients.size() >= kMaxClients) {
        // Each side is held by one client at most, so among 100 there is one without a side. New
        // clients are appended, so the first one found has been connected longest.
        const auto oldest = std::ranges::find(clients, -1, &Client::side);
        close(oldest->socket);
        clients.erase(oldest);
    }
    clients.emplace_back().socket = socket;
    DetectDeadClient(socket);
}

/// Returns false if the client has disconnected.
bool MatchServer::Read(Client& client)
{
    std::array<uint8_t, 4096> bytes;
    const ssize_t count = recv(client.socket, bytes.data(), bytes.size(), 0);
    if (count <= 0) return false;
    client.reader.Append(std::span(bytes).first(static_cast<size_t>(count)));
    const uint32_t second = Now() / 1000;
    // The count starts again whenever the clock reaches a new whole second. Messages beyond the
    // limit are still taken out of the reader, but dropped.
    if (std::exchange(client.second, second) != second) client.messages = 0;
    while (auto message = client.reader.Next())
        if (++client.messages <= kMaxMessages) Handle(client, std::move(*message));
    return true;
}

void MatchServer::Handle(Client& client, Bytes bytes)
{
    constexpr int kForBoth = 1001; // from here on: messages between the scripts, which begin with the sender's side
    constexpr size_t kLongest = 1000;
    if (bytes.size() >= 6 && engine::ReadLittleEndian<uint16_t>(bytes.data()) >= kForBoth) {
        if (client.side < 0 || engine::ReadLittleEndian<int32_t>(bytes.data() + 2) != client.side) return;
        if (bytes.size() > kLongest) return;
        bytes.insert(bytes.end(), 2, 0); // sequence number
        // The sender gets its own message back too, so both clients see the scripts' messages in
        // the same order.
        for (const Client& receiver : clients)
            if (receiver.side >= 0) SendFrame(receiver.socket, bytes);
        return;
    }
    ByteBuffer message(std::move(bytes));
    const int id = message.ReadShort();
    if (id == Protocal::Continue && client.side >= 0) relay.EndReplay(client.side, Now());
    if (id != Protocal::AuthToGame) return;
    const int side = message.ReadByte();
    // Comes before the checks, so a client can ask again for the side it already holds. Its old
    // side is given up even if the request is then refused.
    LeaveSide(client);
    if (side > 1) return;
    if (std::ranges::find(clients, side, &Client::side) != clients.end()) return Refuse(client, Refusal::SideTaken);
    channels[side] = {};
    // Join may end a running match, and then calls Send for both sides. The new client must not
    // have its side yet, or Send would take it for a player of the old match and set its side back
    // to -1.
    relay.Join(side);
    client.side = side;
    ByteBuffer answer;
    answer.WriteShort(Protocal::UdpToken);
    answer.WriteInt(port);
    answer.WriteUInt(NumberOf(client.side));
    answer.WriteUInt(channels[side].token);
    answer.WriteString(""); // the relay has the address at which the client has reached this server
    answer.WriteShort(0);   // sequence number
    SendFrame(client.socket, answer.ToBytes());
}

// Called by the relay, also in the middle of Take, Update or Join. It must not erase from clients,
// since Run and Read may be working on an entry.
void MatchServer::Send(int side, const Bytes& message)
{
    const bool goesOverTcp = message[0] == Protocal::Continue;
    if (!goesOverTcp && channels[side].link) channels[side].link->Send(message, Now());
    const auto client = std::ranges::find(clients, side, &Client::side);
    if (client == clients.end()) return;
    if (goesOverTcp) SendFrame(client->socket, {message[0], message[1], 0, 0});
    if (message[0] != Protocal::StateVerify) return;
    if (!relay.PlayTheSame()) Refuse(*client, Refusal::OtherMatch);
    client->side = -1; // this user plays on alone, so others can join
}

void MatchServer::LeaveSide(Client& client)
{
    // The side is cleared as the relay is told, so a second call does nothing. A user already
    // released has side -1, and its leaving can't disturb whoever has joined there since.
    if (client.side >= 0) relay.Leave(std::exchange(client.side, -1), Now());
}

void MatchServer::Refuse(const Client& client, Refusal reason)
{
    constexpr int kRefused = 1000;
    ByteBuffer message;
    message.WriteShort(kRefused);
    message.WriteInt(static_cast<int>(reason));
    message.WriteShort(0); // sequence number
    SendFrame(client.socket, message.ToBytes());
}

void MatchServer::ReadDatagrams()
{
    constexpr int kMaxAtOnce = 1000; // then the others have their turn
    std::array<uint8_t, 2048> bytes;
    for (int i = 0; i < kMaxAtOnce; ++i) {
        sockaddr_in sender{};
        socklen_t size = sizeof sender;
        const ssize_t count =
            recvfrom(datagrams, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&sender), &size);
        // Nothing more is waiting.
        if (count < 0) return;
        HandleDatagram(std::span(bytes).first(static_cast<size_t>(count)), sender);
    }
}

void MatchServer::HandleDatagram(std::span<const uint8_t> bytes, const sockaddr_in& sender)
{
    constexpr size_t kHead = 8; // the number of the conversation, and the token
    if (bytes.size() < kHead + 2) return;
    // Numbers start at 1, so a 0 wraps around to the largest value and fails the same check as a
    // 3.
    const uint32_t side = engine::ReadLittleEndian<uint32_t>(bytes.data()) - 1;
    if (side > 1 || engine::ReadLittleEndian<uint32_t>(bytes.data() + 4) != channels[side].token) return;
    Channel& channel = channels[side];
    const auto payload = bytes.subspan(kHead);
    if (payload.size() > 2) return void(channel.link && channel.link->Input(payload, Now()));

    // An empty message asks for the channel.
    channel.address = sender;
    // The address is read at each sending, so a client that asks again from another address gets
    // the datagrams of its existing link there.
    const auto send = [this, &channel](ReliableLink::Bytes datagram) {
        sendto(datagrams, datagram.data(), datagram.size(), 0, reinterpret_cast<sockaddr*>(&channel.address),
               sizeof channel.address);
    };
    // A repeated request keeps the link and its state. Only the answer below is sent again, in
    // case the first was lost.
    if (!channel.link)
        channel.link = std::make_unique<ReliableLink>(
            NumberOf(static_cast<int>(side)), send,
            [this, side](ReliableLink::Bytes message) { relay.Take(static_cast<int>(side), message, Now()); });
    send(Bytes{Protocal::AuthUdp, 0, 1});
}

/// Sends without waiting. A client that doesn't read its messages is disconnected.
void MatchServer::SendFrame(int socket, const Bytes& message)
{
    // The length goes first, high byte first, unlike the numbers inside messages: 1002 bytes give
    // 3, 234.
    Bytes frame = {static_cast<uint8_t>(message.size() >> 8), static_cast<uint8_t>(message.size())};
    frame.insert(frame.end(), message.begin(), message.end());
    const ssize_t sent = send(socket, frame.data(), frame.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
    // After a partial frame the client could no longer tell where the next one starts. The socket
    // is only shut down here; Run then finds it ended, closes it and removes the client.
    if (sent != static_cast<ssize_t>(frame.size())) shutdown(socket, SHUT_RDWR);
}

uint32_t MatchServer::Now()
{
    // Wraps around after about 49 days, so times may only be compared by their unsigned
    // difference, as the relay does.
    return static_cast<uint32_t>(std::chrono::steady_clock::now().time_since_epoch() / std::chrono::milliseconds(1));
}

} // namespace drevan
