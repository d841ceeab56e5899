#include "driver/KcpUdpClient.h"

#include "driver/LoopbackServer.h"
#include "driver/NetEvents.h"
#include "driver/ReliableLink.h"
#include "driver/SocketThread.h"
#include "engine/Engine.h"
#include "engine/LittleEndian.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

using namespace drevan;
using engine::AppendLittleEndian;
using Bytes = std::vector<uint8_t>;

namespace {

template <class... T>
Bytes Wire(T... values)
{
    Bytes bytes;
    (AppendLittleEndian(bytes, values), ...);
    return bytes;
}

/// A datagram starts with the conversation (1) and the token (2), and a message with its id, one of Protocal::Id.
struct KcpUdpClientTest : testing::Test {
    KcpUdpClientTest()
    {
        client.Connect("127.0.0.1", relay.Port());
        client.SetConv(1);
        client.SetToken(2);
    }

    /// Returns the id and the unread bytes of the next event.
    std::pair<int, Bytes> Next()
    {
        for (int i = 0; i < 5000; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(1))) {
            auto event = events.Take();
            if (!event) continue;
            const Bytes& bytes = event->buffer.ToBytes();
            return {event->id, {bytes.begin() + 2, bytes.end()}};
        }
        return {};
    }

    /// Returns the payload of the next datagram if it has the given token.
    Bytes Receive(uint32_t token)
    {
        const Bytes datagram = relay.Receive();
        const Bytes head = Wire(uint32_t{1}, token);
        if (datagram.size() < 8 || !std::equal(head.begin(), head.end(), datagram.begin())) return {};
        return {datagram.begin() + 8, datagram.end()};
    }

    engine::Engine engine;
    engine::LogCapture log;
    NetEventQueue events;
    LoopbackServer relay{LoopbackServer::Kind::Udp};
    SocketThread thread;
    KcpUdpClient client{thread, events, engine.clock};

    std::vector<Bytes> atRelay;
    ReliableLink relayLink{1,
                           [this](auto bytes) {
                               relay.Send({bytes.begin(), bytes.end()});
                           },
                           [this](auto bytes) { atRelay.emplace_back(bytes.begin(), bytes.end()); }};
};

} // namespace

TEST_F(KcpUdpClientTest, CarriesMessagesWithAndWithoutTheLink)
{
    client.Send(Wire<uint16_t>(203));
    EXPECT_EQ(relay.Receive(), (Bytes{1, 0, 0, 0, 2, 0, 0, 0, 0xcb, 0}));

    relayLink.Send(Wire<uint16_t>(106), 0); // too early: it must not be taken for a message
    relay.Send({0xcb, 0, 1});
    EXPECT_EQ(Next(), std::pair(203, Bytes{1}));

    client.StartLink();
    relayLink.Update(1000);
    EXPECT_EQ(Next(), std::pair(106, Bytes()));
    EXPECT_TRUE(relayLink.Input(Receive(2), 1001));
    client.Send({{105, 0, 7}});
    EXPECT_TRUE(relayLink.Input(Receive(2), 1002));
    EXPECT_EQ(atRelay, (std::vector<Bytes>{{105, 0, 7}}));

    // Only the last of these is valid. The second is too long for a message outside the link, so it is taken for a
    // malformed datagram of the link.
    relay.Send({1});
    relay.Send(Bytes(16, 106));
    relay.Send({106, 0, 3, 4, 5, 6}); // refused: input has to come over the link, which proves who sent it
    relay.Send({200, 0, 3, 4, 5, 6});
    EXPECT_EQ(Next(), std::pair(200, Bytes{3, 4, 5, 6}));
    // Messages that make no sense are logged only once a second.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
    engine.Frame(1);
    relay.Send({1});
    relay.Send({200, 0, 3});
    EXPECT_EQ(Next(), std::pair(200, Bytes{3}));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2u);
}

TEST_F(KcpUdpClientTest, MeasuresTheRoundTrip)
{
    client.StartLink();
    client.Send(Wire<uint16_t>(105));
    engine.Frame(0.1);
    EXPECT_TRUE(relayLink.Input(Receive(2), 0));
    for (int i = 0; i < 5000 && client.RoundTrip() == 0; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(client.RoundTrip(), 100);
}

TEST_F(KcpUdpClientTest, ReportsARelayThatIsGone)
{
    client.StartLink();
    client.Send(Wire<uint16_t>(105));
    std::vector<double> reported;
    while (engine.clock.RealTime() < 30) {
        engine.Frame(0.5);
        client.Update(0);
        if (const auto event = events.Take()) {
            EXPECT_EQ(event->id, Protocal::RelayLost);
            reported.push_back(engine.clock.RealTime());
        }
    }
    ASSERT_EQ(reported.size(), 1u);
    EXPECT_LE(reported[0], 10);
}

/// A report contains the time, the average round trip (both in seconds), and the number of answers per report so far.
TEST_F(KcpUdpClientTest, ReportsTheRoundTripToTheRelay)
{
    client.Update(6); // nothing without a link
    client.StartLink();
    client.Update(6);
    EXPECT_EQ(Receive(0), Wire(6.0f));
    client.RecordPong(10, 9.75f);
    client.Update(11);
    client.Update(11.5f);
    EXPECT_EQ(Receive(0), Wire(11.5f, 0.25f, 1.0f));
    for (int i = 0; i < 7; ++i)
        client.RecordPong(1, 0.5f);
    client.Update(17);
    EXPECT_EQ(Receive(0), Wire(17.0f, 0.5f, 4.0f));
}
