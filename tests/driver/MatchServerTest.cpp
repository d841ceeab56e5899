/*
 * Plays both sides of a match against a real MatchServer over loopback sockets and checks that a
 * side can be taken, refused, given up and taken again. A Visitor logs in over TCP, gets a
 * conversation and token, and puts these before each datagram it then sends to the same port
 * number over UDP. Its Update must be called repeatedly: it opens the UDP channel first and
 * afterwards feeds a ReliableLink, whose deliveries set the counters that the test reads.
 */
#include "relay/MatchServer.h"

#include "driver/NetEvents.h"
#include "engine/LittleEndian.h"

#include <gtest/gtest.h>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace drevan;
using Bytes = std::vector<uint8_t>;

namespace {

/// A program that wants to play a side.
class Visitor {
public:
    Visitor(const MatchServer& server, int side)
        : stream(Connect(SOCK_STREAM, server)), datagrams(Connect(SOCK_DGRAM, server)),
          link(
              static_cast<uint32_t>(side) + 1, [this](ReliableLink::Bytes datagram) { Send(datagram); },
              [this](ReliableLink::Bytes message) {
                  pairs += message[0] == Protocal::RemoteInput;
                  isAlone |= message[0] == Protocal::StateVerify;
              })
    {
        // The length comes first, high byte first: 3 bytes follow, the two of the id and the side.
        const Bytes hello = {0, 3, Protocal::AuthToGame, 0, static_cast<uint8_t>(side)};
        send(stream, hello.data(), hello.size(), 0);
        Bytes answer(100);
        const ssize_t count = recv(stream, answer.data(), answer.size(), 0);
        // Two bytes of length, two of id, then port, conversation and token of four bytes each
        // make 16, so a shorter answer, a closed connection (0) or an error (-1) counts as a
        // refusal.
        isAccepted = count > 16;
        if (!isAccepted) return;
        EXPECT_EQ(engine::ReadLittleEndian<uint32_t>(answer.data() + 4), static_cast<uint32_t>(server.Port()));
        head.assign(answer.begin() + 8, answer.begin() + 16); // the conversation and its token
    }
    ~Visitor()
    {
        close(stream);
        close(datagrams);
    }

    void Update(uint32_t now)
    {
        // Repeated in each call until an answer comes, since a datagram may get lost.
        if (!hasChannel) Send(Bytes{Protocal::AuthUdp, 0});
        Bytes datagram(2000);
        for (ssize_t count = 0; (count = recv(datagrams, datagram.data(), datagram.size(), MSG_DONTWAIT)) > 0;) {
            // Anything this short is taken as the server's acceptance and kept from the link.
            if (count < 16)
                hasChannel = true;
            else
                link.Input(std::span(datagram).first(static_cast<size_t>(count)), now);
        }
        if (!hasChannel) return;
        // Twelve bytes are the least that MatchRelay::Take accepts: six of head, four of buttons,
        // and 0xff twice for no request.
        link.Send(Bytes{Protocal::PlayerInput, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xff, 0xff}, now);
        link.Update(now);
    }

    bool isAccepted = false;
    bool isAlone = false; ///< the rival has left
    int pairs = 0;        ///< received pairs of both sides' inputs

private:
    static int Connect(int type, const MatchServer& server)
    {
        const int socket = ::socket(AF_INET, type, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(server.Port()));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        // For the UDP socket this only fixes the peer, so that send and recv need no address.
        EXPECT_EQ(connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        return socket;
    }
    void Send(std::span<const uint8_t> payload)
    {
        Bytes datagram = head;
        datagram.insert(datagram.end(), payload.begin(), payload.end());
        send(datagrams, datagram.data(), datagram.size(), 0);
    }

    const int stream, datagrams;
    Bytes head;
    bool hasChannel = false;
    ReliableLink link;
};

} // namespace

TEST(MatchServerTest, LetsUsersJoinAndLeave)
{
    MatchServer server;
    uint32_t now = 0;
    const auto play = [&](Visitor& first, Visitor& second) {
        first.pairs = second.pairs = 0;
        // Gives up after 2000 rounds, at least 4 s of real time but 20 s on the links' clock.
        for (int i = 0; i < 2000 && !second.isAlone && (first.pairs < 20 || second.pairs < 20); ++i, now += 10) {
            first.Update(now);
            second.Update(now);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return std::min(first.pairs, second.pairs) >= 20;
    };
    auto first = std::make_unique<Visitor>(server, 0);
    auto second = std::make_unique<Visitor>(server, 1);
    EXPECT_TRUE(first->isAccepted && second->isAccepted);
    EXPECT_FALSE(Visitor(server, 0).isAccepted) << "that side is taken";
    EXPECT_TRUE(play(*first, *second));
    const auto rejoin = [&](std::unique_ptr<Visitor>& visitor, int side) {
        visitor.reset();
        // Gives the server time to notice the closed connection; until then the side would still
        // be taken.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        visitor = std::make_unique<Visitor>(server, side);
        EXPECT_TRUE(visitor->isAccepted);
    };
    for (int i = 0; i < 3; ++i) {
        rejoin(first, 0);
        EXPECT_FALSE(play(*first, *second)) << "the new user can't continue the old match";
        EXPECT_TRUE(second->isAlone && !first->isAlone);
        rejoin(second, 1);
        EXPECT_TRUE(play(*first, *second)) << i;
    }
}
