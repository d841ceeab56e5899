#include "driver/NetworkManager.h"

#include "driver/LoopbackServer.h"
#include "driver/NetMessageCommand.h"
#include "driver/ReliableLink.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "script/TestScripts.h"

#include <gtest/gtest.h>

#include <random>

using namespace drevan;
using Bytes = std::vector<uint8_t>;

namespace drevan {
void RegisterByteBuffer(script::State& state);
void RegisterNetworkManager(script::State& state);
} // namespace drevan

namespace {

constexpr std::array<uint8_t, 8> kKey{1, 2, 3, 4, 5, 6, 7, 8};
const engine::DesCipher kCipher(kKey);

/// Messages start with their id, in two bytes, the lower one first. Ids up to 205 are those of Protocal::Id. 3000
/// (0xb8, 0x0b) stands for any message to the scripts.
struct NetworkManagerTest : testing::Test, engine::MessageView {
    NetworkManagerTest()
    {
        network.Process(); // drops what the previous test has left
        engine.facade->controller.RegisterViewCommand(*this, {"DispatchMessage", "ReConnectMessage", "ReLoginMessage"});
        network.hooks.onDisconnected = [this] { forwarded += "closed "; };
        network.hooks.stopHeartBeat = [this] { forwarded += "no-heartbeat "; };
    }

    /// Records what the manager forwards: the ids of events and the names of other messages.
    void OnMessage(const engine::Message& message) override
    {
        const auto* event = std::any_cast<NetEvent>(&message.body);
        forwarded += (event ? std::to_string(event->id) : message.name) + " ";
        if (onForwarded) onForwarded();
    }

    /// Runs frames until `forwarded` ends with `end`; then returns and clears it.
    std::string RunUntil(std::string_view end)
    {
        for (int i = 0; i < 5000 && !forwarded.ends_with(end);
             ++i, std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            engine.Frame(0.001f);
        return std::exchange(forwarded, {});
    }

    void ConnectToGame()
    {
        network.SendConnectTo("127.0.0.1", server.Port(), false);
        ASSERT_TRUE(server.Accept());
        ASSERT_TRUE(RunUntil("101 ").ends_with("101 "));
    }

    void FromServer(Bytes message)
    {
        if (encrypted) message = kCipher.Encrypt(message);
        message.insert(message.begin(),
                       {static_cast<uint8_t>(message.size() >> 8), static_cast<uint8_t>(message.size())});
        server.Send(message);
    }
    /// Returns the next message that the server gets.
    Bytes AtServer()
    {
        const Bytes length = server.Receive(2);
        if (length.size() < 2) return {};
        const Bytes message = server.Receive(length[0] << 8 | length[1]);
        return encrypted ? kCipher.Decrypt(message).value_or(Bytes()) : message;
    }
    void Encrypt()
    {
        network.BeginEncrypt({kKey.begin(), kKey.end()}, kKey.size());
        encrypted = true;
    }

    /// Returns the game server's message that tells the client where the relay is.
    Bytes UdpToken(uint8_t conv, uint8_t token)
    {
        ByteBuffer message;
        message.WriteShort(Protocal::UdpToken);
        message.WriteInt(relay.Port());
        message.WriteUInt(conv);
        message.WriteUInt(token);
        message.WriteString(conv == 1 ? "" : "127.0.0.1"); // both are the server's address
        message.WriteShort(1);                             // the message's own number
        return message.ToBytes();
    }
    /// Runs frames until the relay gets a datagram of the given conversation, and returns it.
    Bytes AtRelay(uint8_t conv)
    {
        for (int i = 0; i < 5000; ++i) {
            engine.Frame(0.001f);
            const Bytes datagram = relay.Receive();
            if (!datagram.empty() && datagram[0] == conv) return datagram;
        }
        return {};
    }

    engine::LogCapture log;
    engine::Engine engine;
    NetworkManager& network = engine.facade->AddManager<NetworkManager>("NetworkManager");
    LoopbackServer server{LoopbackServer::Kind::Tcp};
    LoopbackServer relay{LoopbackServer::Kind::Udp, std::chrono::milliseconds(1)};
    bool encrypted = false;
    std::string forwarded;
    std::function<void()> onForwarded;
};

ByteBuffer Message(uint16_t id)
{
    ByteBuffer message;
    message.WriteShort(id);
    return message;
}

} // namespace

TEST_F(NetworkManagerTest, TalksToTheLoginServerAndThenToTheGameServer)
{
    network.SendConnectLoginServer("127.0.0.1", server.Port());
    ASSERT_TRUE(server.Accept());
    EXPECT_EQ(RunUntil("101 "), "101 ");
    network.SendMessage(Message(3000));
    EXPECT_EQ(AtServer(), (Bytes{0xb8, 0x0b}));
    FromServer({0xb8, 0x0b, 1});
    EXPECT_EQ(RunUntil("3000 "), "3000 ");
    FromServer({110, 0});
    EXPECT_EQ(RunUntil("110 "), "110 ");

    // The game server numbers its messages, and those to it end with its last number.
    ConnectToGame();
    network.SendMessage(Message(3000));
    EXPECT_EQ(AtServer(), (Bytes{0xb8, 0x0b, 0, 0}));
    Encrypt();
    for (uint8_t index : {1, 2})
        FromServer({0xb8, 0x0b, index, 0});
    EXPECT_EQ(RunUntil("3000 3000 "), "3000 3000 ");
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0u);
    FromServer({0xb8, 0x0b, 4, 0});
    EXPECT_EQ(RunUntil("3000 "), "3000 ");
    EXPECT_TRUE(log.Contains("lose packet: from 2, to 4"));
    network.SendMessage(Message(3000));
    EXPECT_EQ(AtServer(), (Bytes{0xb8, 0x0b, 4, 0}));
}

TEST_F(NetworkManagerTest, ReconnectsOnlyToTheGameServer)
{
    network.SendConnectLoginServer("127.0.0.1", server.Port());
    ASSERT_TRUE(server.Accept());
    RunUntil("101 ");
    server.CloseClient();
    EXPECT_EQ(RunUntil("closed "), "closed ");

    // The login server's last message and its loss are handled only when the scripts have already moved on.
    network.SendConnectLoginServer("127.0.0.1", server.Port());
    ASSERT_TRUE(server.Accept());
    RunUntil("101 ");
    FromServer({0xb8, 0x0b});
    server.CloseClient();
    while (network.IsConnected())
        std::this_thread::yield();
    network.SendConnectTo("127.0.0.1", server.Port(), false);
    ASSERT_TRUE(server.Accept());
    EXPECT_EQ(RunUntil("101 "), "101 ");

    server.CloseClient();
    EXPECT_EQ(RunUntil("Message "), "closed no-heartbeat ReLoginMessage "); // nothing had come from the server

    ConnectToGame();
    FromServer({0xb8, 0x0b});
    server.CloseClient();
    EXPECT_EQ(RunUntil("Message "), "3000 closed no-heartbeat ReConnectMessage ");

    network.SendConnectTo("127.0.0.1", server.Port(), true);
    ASSERT_TRUE(server.Accept());
    EXPECT_EQ(RunUntil("111 "), "111 ");
    network.Logout = true;
    server.CloseClient();
    EXPECT_EQ(RunUntil("closed "), "closed ");
    engine.Frame(0.1f);
    EXPECT_EQ(forwarded, "");
}

TEST_F(NetworkManagerTest, OpensTheMatchChannel)
{
    const auto sendInput = [this] {
        auto message = PooledByteBuffer::Allocate(16, true);
        message.WriteShort(Protocal::PlayerInput);
        network.SendUdpMessage(std::move(message));
    };
    ConnectToGame();
    sendInput(); // goes nowhere
    Encrypt();
    sendInput();
    EXPECT_EQ(AtServer(), (Bytes{105, 0, 0, 0}));

    FromServer(UdpToken(1, 2));
    const Bytes request{1, 0, 0, 0, 2, 0, 0, 0, 0xcb, 0}; // conversation, token and Protocal::AuthUdp
    EXPECT_EQ(AtRelay(1), request);
    engine.Frame(1.1f); // no answer yet, so it asks again
    EXPECT_EQ(AtRelay(1), request);

    std::vector<Bytes> atRelay;
    const auto toClient = [this](auto bytes) { relay.Send({bytes.begin(), bytes.end()}); };
    ReliableLink link(1, toClient, [&](auto bytes) { atRelay.emplace_back(bytes.begin(), bytes.end()); });
    uint32_t now = 0;
    for (size_t i = 1; i <= 2; ++i) { // the second answer must not restart the link
        relay.Send({0xcb, 0, 1});     // accepts the client
        link.Send(Bytes{106, 0}, now);
        for (; forwarded.empty() && now < 100000; now += 10) {
            link.Update(now); // until the client uses the link, too
            engine.Frame(0.0001f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(std::exchange(forwarded, {}), "106 ");
        sendInput();
        while (atRelay.size() < i) {
            const Bytes datagram = AtRelay(1);
            ASSERT_GT(datagram.size(), 8u);
            EXPECT_TRUE(link.Input(std::span(datagram).subspan(8), now));
        }
    }
    EXPECT_EQ(atRelay, std::vector<Bytes>(2, {105, 0}));

    // With a new relay address everything starts again: messages that the old relay still brought are dropped.
    network.SetMatchRunning(true);
    link.Send(Bytes{106, 0}, now);
    while (relay.Receive().empty()) { // the acknowledgement
    }
    engine.Frame(0.001f);
    FromServer(UdpToken(3, 4));
    EXPECT_EQ(AtRelay(3), (Bytes{3, 0, 0, 0, 4, 0, 0, 0, 0xcb, 0}));
    network.Process();
    EXPECT_EQ(forwarded, "");

    // Waiting messages are kept if the server only closes the channel.
    relay.Send({0xcb, 0, 1});
    while (!network.HasMatchChannel())
        engine.Frame(0);               // 0, or the clock would run ahead of the relay's answer
    while (!relay.Receive().empty()) { // skips earlier datagrams
    }
    ReliableLink(3, toClient, {}).Send(Bytes{106, 0}, now);
    while (relay.Receive().empty()) { // the acknowledgement
    }
    engine.Frame(0.001f);
    FromServer({205, 0, 2, 0});
    while (network.HasMatchChannel())
        engine.Frame(0);
    network.Process();
    EXPECT_EQ(forwarded, "106 ");
}

TEST_F(NetworkManagerTest, GivesUpARelayThatNeverAnswers)
{
    ConnectToGame();
    for (const uint8_t conv : {1, 2}) {
        if (conv == 2) Encrypt(); // from now on the match can go over TCP
        FromServer(UdpToken(conv, 2));
        EXPECT_FALSE(AtRelay(conv).empty());
        for (int i = 0; i < 9; ++i)
            engine.Frame(1.01f);
        EXPECT_EQ(forwarded, "");
        engine.Frame(1.01f);
        EXPECT_EQ(std::exchange(forwarded, {}), conv == 1 ? "closed ReConnectMessage " : "");
        EXPECT_TRUE(log.Contains("the match relay doesn't answer"));
    }
}

TEST_F(NetworkManagerTest, ExchangesMessagesWithScripts)
{
    script::State& state = engine.facade->AddManager<TestScripts>("LuaManager").state;
    RegisterByteBuffer(state);
    RegisterNetworkManager(state);
    engine.facade->RegisterCommand<NetMessageCommand>("DispatchMessage");
    state.Globals().Set("network", &network);
    ASSERT_TRUE(state.Run(R"(
        received = ""
        Game = { ResumeMatchLoading = function() received = received .. "resume " end }
        Network = {
            Start = function()
                local message = Quorvel.ByteBuffer.New()
                message:WriteShort(3000)
                message:WriteString("text")
                message:WriteShort(-1)
                network.AddEvent(101, Quorvel.ByteBuffer.New())
                network.AddEvent(104, message)
                network.AddEvent(106, message)
            end,
            OnSocket = function(id, buffer)
                received = received .. id .. " "
                if id ~= 3000 then return end
                received = received .. buffer:ReadString() .. " " .. buffer:ReadShort()
                if pcall(buffer.ReadByte, buffer) then received = received .. "?" end
            end,
        })",
                          "test"));
    network.OnInit();
    engine.Frame(0.01f);
    EXPECT_EQ(state.Globals().Get<std::string>("received"), "resume 101 3000 text 65535");
}

TEST_F(NetworkManagerTest, KeepsMatchMessagesForTheMatchDriver)
{
    const auto arrive = [] {
        for (int id : {106, 3000, 107})
            NetworkManager::AddEvent(id, {});
    };
    arrive();
    engine.Frame(0.01f);
    EXPECT_EQ(std::exchange(forwarded, {}), "106 3000 107 ");

    network.SetMatchRunning(true);
    arrive();
    engine.Frame(0.01f);
    EXPECT_EQ(std::exchange(forwarded, {}), "3000 ");
    network.Process();
    EXPECT_EQ(std::exchange(forwarded, {}), "106 107 ");
    arrive();
    network.Process();
    EXPECT_EQ(std::exchange(forwarded, {}), "106 3000 107 ");
}

TEST_F(NetworkManagerTest, HandlesOnlyEventsFromBeforeTheFrame)
{
    onForwarded = [] { NetworkManager::AddEvent(3000, {}); };
    onForwarded();
    onForwarded();
    engine.Frame(0.01f);
    EXPECT_EQ(forwarded, "3000 3000 ");
}

TEST_F(NetworkManagerTest, DropsInvalidMessages)
{
    const auto drops = [this](Bytes frame) {
        log.Clear();
        NetworkManager::AddEvent(Protocal::Message, ByteBuffer(std::move(frame)));
        network.Process();
        return log.Count(engine::LogLevel::Error) == 1 && forwarded.empty();
    };
    EXPECT_TRUE(drops({}));
    EXPECT_TRUE(drops({1}));
    for (uint8_t id : {101, 102, 103, 104, 111}) // the program's own events
        EXPECT_TRUE(drops({id, 0}));
    EXPECT_TRUE(drops({200, 0, 1, 2, 3}));
    EXPECT_TRUE(drops({203, 0}));
    EXPECT_TRUE(drops({204, 0, 1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 9, 0, '1'}));

    network.BeginEncrypt({1, 2, 3}, 3);
    EXPECT_FALSE(drops({0xb8, 0x0b})); // the key was too short, so nothing is encrypted
    EXPECT_EQ(std::exchange(forwarded, {}), "3000 ");
    Encrypt();
    EXPECT_TRUE(drops(Bytes(7)));
    EXPECT_TRUE(drops(Bytes(8)));
}

TEST_F(NetworkManagerTest, StaysUsableWhateverArrives)
{
    struct Kind {
        Bytes message;
        size_t changeable; ///< how many of the first bytes may be changed
    };
    const Kind kinds[] = {{{106, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 0, 1, 0}, 13},
                          {{200, 0, 0, 0, 0x80, 0x3f, 1, 0}, 7},
                          {{203, 0, 1, 1, 0}, 4},
                          {UdpToken(1, 2), 1}}; // the relay's address has to stay this test's
    std::mt19937 random(1);
    const auto below = [&](size_t end) { return random() % end; };
    const auto forge = [&] {
        auto [message, changeable] = kinds[below(std::size(kinds))];
        for (size_t i = below(4); i > 0; --i)
            message[below(2) * below(changeable)] = static_cast<uint8_t>(random());
        message.resize(1 + below(2 * message.size()));
        if (below(8) == 0) std::generate(message.begin(), message.end(), std::ref(random));
        return message;
    };

    ConnectToGame();
    Encrypt();
    FromServer(UdpToken(1, 2));
    AtRelay(1);
    for (int i = 0; i < 200000; ++i) {
        switch (i % 4) {
        case 0: relay.Send(forge()); break;
        case 1: FromServer(forge()); break;
        case 2: NetworkManager::AddEvent(Protocal::Message, ByteBuffer(forge())); break; // not encrypted
        case 3: NetworkManager::AddEvent(Protocal::Message, ByteBuffer(kCipher.Encrypt(forge()))); break;
        }
        if (i % 100 > 0) continue;
        engine.Frame(0.01f);
        log.Clear();
        forwarded.clear();
    }

    while (!relay.Receive().empty()) {
    }
    FromServer({0xb8, 0x0b, 1, 0});
    EXPECT_TRUE(RunUntil("3000 ").ends_with("3000 "));
    network.SendMessage(Message(3000));
    EXPECT_EQ(AtServer(), (Bytes{0xb8, 0x0b, 1, 0}));
    FromServer(UdpToken(3, 4));
    EXPECT_EQ(AtRelay(3), (Bytes{3, 0, 0, 0, 4, 0, 0, 0, 0xcb, 0}));
}
