/*
 * Runs a TcpSocketClient against a LoopbackServer on this machine and compares what arrives at the
 * other end, in the event queue and in the log. Results reach the queue some time after the call
 * that causes them, so the tests wait with Next, which takes one event at a time and keeps their
 * order. A test therefore has to take the events of one step before it can compare those of the
 * next.
 */
#include "driver/TcpSocketClient.h"

#include "driver/LoopbackServer.h"
#include "driver/NetEvents.h"
#include "driver/SocketThread.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

using namespace drevan;
using Bytes = std::vector<uint8_t>;

namespace {

struct TcpSocketClientTest : testing::Test {
    /// Returns the id and the bytes of the next event; the id is 0 if there is none for some seconds.
    std::pair<int, Bytes> Next()
    {
        // The limit makes a missing event fail the comparison instead of hanging the test.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
        while (std::chrono::steady_clock::now() < end) {
            if (auto event = events.Take()) return {event->id, event->buffer.ToBytes()};
            std::this_thread::yield();
        }
        return {};
    }
    // Takes the connection event itself, so that the next event belongs to what the test does
    // afterwards. A failed ASSERT leaves only this function; the calling test goes on.
    void Connect(bool background = false)
    {
        client.Connect("127.0.0.1", server.Port(), background);
        ASSERT_TRUE(server.Accept());
        ASSERT_EQ(Next().first, background ? Protocal::ReconnectBG : Protocal::Connect);
    }

    // Members are destroyed from the last to the first, so the client goes while the thread and
    // the queue that it was given still exist.
    engine::LogCapture log;
    NetEventQueue events;
    LoopbackServer server{LoopbackServer::Kind::Tcp};
    SocketThread thread;
    TcpSocketClient client{thread, events};
};

// Comes without bytes and before the event that gives the reason for a loss, if one follows.
const auto kClosed = std::pair(int(Protocal::ConnectionClosed), Bytes());

// The payload is expected without the two length bytes that precede it on the wire.
std::pair<int, Bytes> Framed(Bytes bytes) { return {Protocal::Message, std::move(bytes)}; }

} // namespace

TEST_F(TcpSocketClientTest, FramesWhatItSendsAndReceives)
{
    Connect();
    EXPECT_TRUE(client.IsConnected());
    client.Send(Bytes{1, 2, 3, 4, 5});
    client.Send(Bytes(32768)); // a byte too long
    client.Send(Bytes(32767, 9));
    // Lengths are sent with the high byte first: 0, 5 and, for 32767, 0x7f, 0xff. The message of
    // 32768 bytes is dropped with an error, so the third follows the first directly, and 2 + 5 + 2
    // bytes are read here.
    EXPECT_EQ(server.Receive(9), (Bytes{0, 5, 1, 2, 3, 4, 5, 0x7f, 0xff}));
    EXPECT_EQ(server.Receive(32767), Bytes(32767, 9));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);

    EXPECT_FALSE(client.HasReceived());
    // The last 0 is the first half of the next length. The 3 and the letters follow in separate
    // sends, so the client has to keep an incomplete length as well as an incomplete payload.
    server.Send({0, 1, 'a', 0, 2, 'b', 'c', 0});
    EXPECT_EQ(Next(), Framed({'a'}));
    EXPECT_EQ(Next(), Framed({'b', 'c'}));
    EXPECT_TRUE(client.HasReceived());
    server.Send({3, 'd'});
    server.Send({'e'});
    server.Send({'f'});
    EXPECT_EQ(Next(), Framed({'d', 'e', 'f'}));

    Bytes tooLong(2 + 32768, 'x');
    // The length 0x8000 is 32768, one above the limit. The client has to skip the whole payload:
    // otherwise it would take "xx" for a length, 0x7878 = 30840, and 'g' would not be the next
    // message.
    tooLong[0] = 0x80;
    tooLong[1] = 0;
    server.Send(tooLong);
    server.Send({0, 1, 'g'});
    EXPECT_EQ(Next(), Framed({'g'}));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2u);
}

TEST_F(TcpSocketClientTest, ReportsALossOnce)
{
    Connect(true);
    server.CloseClient();
    EXPECT_EQ(Next(), kClosed);
    EXPECT_EQ(Next(), std::pair(int(Protocal::Disconnect), Bytes{103, 0}));
    EXPECT_TRUE(log.Contains("Connection was closed by the server:>bytesRead < 1 Distype:>Disconnect"));
    EXPECT_FALSE(client.IsConnected());
    client.Send(Bytes{1});
    // Nothing waits here, so Send has to write this line before it returns.
    EXPECT_TRUE(log.Contains("client.connected----->>false"));

    // No loss is reported if the server announces that it will close, or if a newer connection replaces an old one.
    Connect();
    // A frame of length 0 is the announcement. That no Disconnect follows kClosed is checked by
    // the next Connect, which expects its own event to be the first.
    server.Send({0, 0});
    server.CloseClient();
    EXPECT_EQ(Next(), kClosed);
    Connect();
    // The old connection is still open. Had its end been reported, that event would come before
    // the new Connect.
    client.Connect("127.0.0.1", server.Port(), false);
    EXPECT_EQ(Next().first, Protocal::Connect);
}

TEST_F(TcpSocketClientTest, ReportsAServerThatCannotBeReached)
{
    // The temporary server is destroyed at the end of this statement, which leaves a port where
    // nobody listens.
    const int nobody = LoopbackServer(LoopbackServer::Kind::Tcp).Port();
    client.Connect("127.0.0.1", nobody, false);
    EXPECT_EQ(Next(), std::pair(int(Protocal::Exception), Bytes()));
    // Ports have 16 bits, so 65535 is the highest.
    client.Connect("127.0.0.1", 70000, false);
    EXPECT_EQ(Next().first, Protocal::ConnectFailed);
    client.Connect("no host", nobody, false);
    // A bad host name yields a line in the log but no event, so the line is what the test has to
    // wait for.
    while (!log.Contains("host invalid"))
        std::this_thread::yield();
    EXPECT_FALSE(events.Take());
}

TEST_F(TcpSocketClientTest, SlowsDownAFlood)
{
    Connect();
    constexpr int kMessages = 30000;
    Bytes flood;
    for (int i = 0; i < kMessages; ++i)
        flood.insert(flood.end(), {0, 1, 'x'});
    // Sending may block once the client stops reading, so it needs a thread of its own. The
    // jthread is declared after the flood and joins before the flood is destroyed.
    const std::jthread flooding([&] { server.Send(flood); });
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    // Nobody has taken a message yet, so the client has to stop filling the queue by itself. The
    // loop below checks that the messages held back still arrive.
    EXPECT_LT(events.Size(), 5000u);
    // The limit applies to one client number, so a flood on this connection doesn't hold up
    // another.
    EXPECT_FALSE(events.IsFull(client.Number() + 1)) << "the channel to the match relay";
    for (int i = 0; i < kMessages; ++i)
        ASSERT_EQ(Next(), Framed({'x'}));
}

TEST_F(TcpSocketClientTest, ReportsAServerThatIsSilent)
{
    // Has to stay well below the 5 seconds that Next waits.
    client.timeout = std::chrono::milliseconds(500);
    Connect();
    for (int i = 0; i < 1000; ++i) // more than the system buffers for a server that doesn't read
        client.Send(Bytes(32767));
    EXPECT_EQ(Next(), kClosed);
    const int loss = Next().first; // depends on whether a write or a read notices it
    EXPECT_TRUE(loss == Protocal::Exception || loss == Protocal::Disconnect);

    // A deque doesn't move its elements when it grows at the end, so the connected clients stay
    // where they are.
    std::deque<TcpSocketClient> crowd; // more than the server accepts, so that it doesn't answer the next one
    for (int i = 0; i < 9; ++i) {
        crowd.emplace_back(thread, events).Connect("127.0.0.1", server.Port(), false);
        EXPECT_EQ(Next().first, Protocal::Connect);
    }
    client.Connect("127.0.0.1", server.Port(), false);
    // There was no connection yet, so the timeout is reported without a kClosed before it.
    EXPECT_EQ(Next(), std::pair(int(Protocal::Exception), Bytes()));
}
