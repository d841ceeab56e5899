#pragma once

#include "driver/FrameReader.h"
#include "driver/ReliableLink.h"
#include "relay/MatchRelay.h"

#include <netinet/in.h>

#include <atomic>
#include <memory>
#include <random>
#include <thread>

namespace drevan {

/// The game server and the relay of a match between two programs, over real sockets. Runs on a thread of its own.
/// Anybody on the internet may connect, so no client can make it wait, fill its memory or speak for another one.
class MatchServer {
public:
    /// Port 0 picks a free one.
    explicit MatchServer(int port = 0);
    ~MatchServer();

    /// Returns the server's port, or 0 if it can't be used.
    int Port() const { return port; }

private:
    struct Client {
        int socket = -1;
        int side = -1; ///< -1 until the client has chosen one
        FrameReader reader;
        uint32_t second = 0; ///< in which `messages` have come
        int messages = 0;
    };
    /// A side's connection to the relay.
    struct Channel {
        uint32_t token = std::random_device()(); ///< only the side's client knows it
        sockaddr_in address{};
        std::unique_ptr<ReliableLink> link;
    };

    int Open(int type, int port);
    void Run();
    void Accept();
    bool Read(Client& client);
    void Handle(Client& client, std::vector<uint8_t> message);
    void Send(int side, const std::vector<uint8_t>& message);
    void LeaveSide(Client& client);
    /// Why a client can't play against the other one. Scripts tell the user.
    enum class Refusal { SideTaken = 1, OtherMatch = 2 };
    static void Refuse(const Client& client, Refusal reason);
    void ReadDatagrams();
    void HandleDatagram(std::span<const uint8_t> bytes, const sockaddr_in& sender);
    static void SendFrame(int socket, const std::vector<uint8_t>& message);
    static uint32_t Now();

    int listener = -1, datagrams = -1;
    int port = 0; ///< of both sockets
    std::vector<Client> clients;
    std::array<Channel, 2> channels;
    MatchRelay relay;
    std::atomic<bool> isEnding = false;
    std::thread thread;
};

} // namespace drevan
