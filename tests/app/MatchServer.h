#pragma once

#include "driver/FrameReader.h"
#include "driver/MatchRelay.h"
#include "driver/ReliableLink.h"

#include <netinet/in.h>

#include <atomic>
#include <memory>
#include <thread>

namespace drevan {

/// The game server and the relay of a match, over real sockets: brings two programs together. It works on a thread of
/// its own.
class MatchServer {
public:
    /// At any free port without one.
    explicit MatchServer(int port = 0);
    ~MatchServer();

    /// 0 when it can't be used.
    int Port() const { return port; }

private:
    struct Client {
        int socket = -1;
        int side = -1; ///< until it has said so
        FrameReader reader;
    };
    /// A side as the relay knows it.
    struct Channel {
        sockaddr_in address{};
        std::unique_ptr<ReliableLink> link;
    };

    int Open(int type, int port);
    void Run();
    bool Read(Client& client);
    void Take(Client& client, std::vector<uint8_t> message);
    void Send(int side, const std::vector<uint8_t>& message);
    void LeaveSide(Client& client);
    /// Tells a client why he has no match with the other; the scripts have words for it.
    enum class Refusal { SideTaken = 1, OtherMatch = 2 };
    static void Refuse(const Client& client, Refusal reason);
    void ReadDatagram();
    static void SendFrame(int socket, const std::vector<uint8_t>& message);
    static uint32_t Now();

    int listener = -1, datagrams = -1;
    int port = 0; ///< of both
    std::vector<Client> clients;
    std::array<Channel, 2> channels;
    MatchRelay relay;
    std::atomic<bool> isEnding = false;
    std::thread thread;
};

} // namespace drevan
