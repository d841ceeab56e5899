#include "driver/Launch.h"
#include "driver/NetEvents.h"
#include "driver/ReliableLink.h"
#include "match/PosedMatch.h"

#include <deque>
#include <random>

using namespace drevan;

namespace {

using Bytes = std::vector<uint8_t>;

/// Brings messages to two clients and pairs their inputs, over a line that takes its time and loses a part.
class Relay {
public:
    static constexpr int kDelay = 100; ///< ms each way
    static constexpr int kLoss = 5;    ///< percent

    std::array<Launch*, 2> clients = {};
    std::array<bool, 2> isSilent = {}; ///< that client's messages get lost
    std::array<Bytes, 2> checkValues;  ///< one for each 100 ms of the match

    void Connect(int side, Launch& client)
    {
        clients[side] = &client;
        client.line.send = [this, side](PooledByteBuffer message) {
            if (!isSilent[side]) links[side].Send(message.ToArray(), now);
        };
        client.line.sendTcp = [this](const ByteBuffer&) { At(now + kDelay, [this] { OnReplaySeen(); }); };
        client.line.receive = [this, side] {
            for (; !received[side].empty(); received[side].pop_front())
                Hand(*clients[side], received[side].front());
        };
    }

    void Run(int milliseconds)
    {
        for (const uint32_t end = now + milliseconds; now != end; ++now) {
            while (!events.empty() && events.begin()->first <= now) {
                const auto event = std::move(events.begin()->second);
                events.erase(events.begin());
                event();
            }
            if (now % 10 != 0) continue;
            for (ReliableLink& link : links)
                link.Update(now);
            Pair();
        }
    }

private:
    /// Links 0 and 1 are the clients', 2 and 3 those of the relay.
    ReliableLink MakeLink(int end)
    {
        const auto send = [this, end](ReliableLink::Bytes datagram) {
            if (static_cast<int>(random() % 100) < kLoss) return;
            At(now + kDelay,
               [this, end, copy = Bytes(datagram.begin(), datagram.end())] { links[(end + 2) % 4].Input(copy, now); });
        };
        const auto deliver = [this, end](ReliableLink::Bytes message) {
            if (end < 2) return void(received[end].emplace_back(message.begin(), message.end()));
            const int side = end - 2;
            inputs[side].push_back({message.begin() + 6, message.begin() + 12});
            checkValues[side].insert(checkValues[side].end(), message.begin() + 12, message.end());
            heard[side] = now;
        };
        return {uint32_t(end % 2), send, deliver};
    }
    void At(uint32_t time, std::function<void()> event) { events.emplace(time, std::move(event)); }

    static void Hand(Launch& client, const Bytes& message)
    {
        ByteBuffer buffer(message);
        switch (buffer.ReadShort()) {
        case Protocal::RemoteInput: return client.OnPlayerInput(buffer);
        case Protocal::Continue: return client.Continue();
        case Protocal::StateVerify: return client.EndLockstep();
        }
    }

    void Pair()
    {
        const auto isGone = [this](int side) { return inputs[side].empty() && now - heard[side] > 1000; };
        for (const int side : {0, 1}) {
            if (now - heard[side] > 10000 && now - heard[1 - side] < 1000 && !std::exchange(hasEnded, true))
                links[3 - side].Send(Bytes{Protocal::StateVerify, 0}, now);
        }
        while (!hasEnded && (!inputs[0].empty() || !inputs[1].empty())) {
            if ((inputs[0].empty() && !isGone(0)) || (inputs[1].empty() && !isGone(1))) return;
            Bytes message = {Protocal::RemoteInput, 0};
            for (const int side : {0, 1}) {
                if (!inputs[side].empty()) {
                    last[side] = inputs[side].front();
                    inputs[side].pop_front();
                }
                message.insert(message.end(), last[side].begin(), last[side].end());
                last[side][4] = last[side][5] = 0xff; // a switch is asked for once
            }
            for (const int side : {0, 1})
                links[2 + side].Send(message, now);
        }
    }

    void OnReplaySeen()
    {
        if (++replaysSeen % 2 != 0) return;
        for (const int side : {0, 1})
            At(now + kDelay, [this, side] { received[side].push_back({Protocal::Continue, 0}); });
    }

    uint32_t now = 0;
    std::mt19937 random{3};
    std::multimap<uint32_t, std::function<void()>> events;
    std::array<ReliableLink, 4> links{MakeLink(0), MakeLink(1), MakeLink(2), MakeLink(3)};
    std::array<std::deque<Bytes>, 2> received, inputs;
    std::array<Bytes, 2> last = {Bytes{0, 0, 0, 0, 0xff, 0xff}, Bytes{0, 0, 0, 0, 0xff, 0xff}};
    std::array<uint32_t, 2> heard = {};
    int replaysSeen = 0;
    bool hasEnded = false;
};

/// Two clients with an engine each; their users press keys at random.
class OnlineMatchTest : public PosedMatch {
protected:
    struct Client {
        engine::Engine engine;
        Launch* launch = nullptr;
        uint64_t last = 0;
        int frames = 0, still = 0;
        int replayEnds = 0; ///< frame in which this user has seen enough
    };

    OnlineMatchTest()
    {
        MatchSetting& setting = MatchSetting::Instance();
        setting.SetOnlineSync(true);
        setting.CanSkipReplay = false;
        setting.Times = {.total = 60, .normal = 40};
        for (const int side : {0, 1}) {
            datas.push_back(std::make_unique<MatchData>(Squad("Home"), Squad("Away")));
            clients[side].launch = &clients[side].engine.scene.Create("Launch").AddComponent<Launch>();
            relay.Connect(side, *clients[side].launch);
        }
    }
    void Start()
    {
        for (const int side : {0, 1}) {
            const MatchContent& content = DemoContent();
            Client& client = clients[side];
            client.launch->InitGame({*datas[side], content.animations, content.rig}, {.mySide = side, .seed = 7});
            client.launch->GameStart();
            client.launch->showsReplays = true;
            client.launch->onNews.push_back([&client, side](const OutboxEntry& entry) {
                if (std::holds_alternative<ReplayWanted>(entry)) client.replayEnds = client.frames + 20 + 40 * side;
            });
            client.launch->onHandOver.push_back([&client](Match& match) {
                const uint64_t time = match.SimTime();
                client.still += client.frames > 0 && !match.IsPaused() && time == client.last;
                ++client.frames;
                client.last = time;
            });
        }
    }
    void Frame()
    {
        for (Client& client : clients) {
            for (const char* key : {"S", "D", "W", "E", "A", "Up", "Left", "Right", "Down"}) {
                engine::Input& input = client.engine.input;
                if (random() % 30 == 0) input.IsHeld(key) ? input.Release(key) : input.Press(key);
            }
            if (client.frames > 0 && client.frames == client.replayEnds) client.launch->CloseReplay();
            relay.Run(17);
            client.engine.Frame(1 / 30.0);
        }
    }

    std::mt19937 random{1};
    std::vector<std::unique_ptr<MatchData>> datas;
    Relay relay;
    std::array<Client, 2> clients;
};

TEST_F(OnlineMatchTest, BothClientsSeeOneMatchOverABadLine)
{
    Start();
    for (int i = 0; i < 50; ++i)
        Frame();
    for (Client& client : clients) {
        // As if there had been a goal, which is shown again.
        client.launch->Do([](Match& match) {
            State(match).IsGoalScored = true;
            State(match).ScoringTeamIndex = 0;
            State(match).TimeSinceGoal = match.SimTime() - 500;
        });
        client.launch->OnPlayerInput(ByteBuffer({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11})); // a byte too short
    }
    for (int i = 0; i < 9000 && !(clients[0].launch->IsOver() && clients[1].launch->IsOver()); ++i)
        Frame();
    const auto& [first, second] = relay.checkValues;
    const size_t compared = std::min(first.size(), second.size());
    EXPECT_GT(compared, 500);
    EXPECT_TRUE(std::equal(first.begin(), first.begin() + compared, second.begin()));
    EXPECT_EQ(clients[0].launch->GetMatch()->Difference(*clients[1].launch->GetMatch()), "");
    for (const Client& client : clients) {
        EXPECT_TRUE(client.launch->IsOver());
        EXPECT_GT(client.replayEnds, 0);
        EXPECT_LT(client.still, client.frames / 50);
    }
}

TEST_F(OnlineMatchTest, GoesOnAloneWhenTheRivalFallsSilent)
{
    struct View : engine::MessageView {
        void OnMessage(const engine::Message& message) override { waits.push_back(std::any_cast<int>(message.body)); }
        std::vector<int> waits;
    } view;
    clients[0].engine.facade->controller.RegisterViewCommand(view, {"ShowWaitRival"});
    Start();
    for (int i = 0; i < 300; ++i)
        Frame();
    relay.isSilent[1] = true;
    for (int i = 0; i < 600; ++i)
        Frame();
    EXPECT_EQ(view.waits, (std::vector{10, 0})) << "until the relay goes on without him";
    EXPECT_FALSE(clients[0].launch->GetMatch()->IsLockstep());
    EXPECT_GT(clients[0].last, 25000);
}

} // namespace
