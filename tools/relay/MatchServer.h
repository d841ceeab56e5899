#pragma once

#include "driver/FrameReader.h"
#include "driver/ReliableLink.h"
#include "relay/MatchRelay.h"

#include <netinet/in.h>

#include <atomic>
#include <memory>
#include <thread>

namespace drevan {

/// The game server and the relay of a match between two programs, over real sockets. Runs on a thread of its own.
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
    };
    /// A side's connection to the relay.
    struct Channel {
        sockaddr_in address{};
        std::unique_ptr<ReliableLink> link;
    };

    int Open(int type, int port);
    void Run();
    bool Read(Client& client);
    void Handle(Client& client, std::vector<uint8_t> message);
    void Send(int side, const std::vector<uint8_t>& message);
    void LeaveSide(Client& client);
    /// Why a client can't play against the other one. Scripts tell the user.
    enum class Refusal { SideTaken = 1, OtherMatch = 2 };
    static void Refuse(const Client& client, Refusal reason);
    void ReadDatagram();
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
