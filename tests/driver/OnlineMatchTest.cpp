#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "driver/NetEvents.h"
#include "driver/ReliableLink.h"
#include "driver/TestWatcher.h"
#include "engine/Facade.h"
#include "engine/SceneObject.h"
#include "match/PosedMatch.h"
#include "relay/MatchRelay.h"

#include <deque>
#include <random>

using namespace drevan;

namespace {

using Bytes = std::vector<uint8_t>;

/// A relay and the connections to its two clients, with latency and packet loss.
class Net {
public:
    /// One client's connection to the relay. Times are in ms.
    struct Line {
        int delay = 100, jitter = 0;
        int loss = 5;             ///< percent
        uint32_t brokenUntil = 0; ///< until then nothing comes through
        std::array<uint32_t, 2> lastOverTcp = {};
    };
    std::array<Line, 2> lines;
    std::array<bool, 2> isSilent = {}; ///< the client's messages get lost
    MatchRelay relay{[this](int side, const Bytes& message) {
        if (message[0] != Protocal::Continue) return void(links[2 + side].Send(message, now));
        OverTcp(side, false, [this, side, message] { received[side].push_back(message); });
    }};

    void Connect(int side, Launch& client)
    {
        clients[side] = &client;
        client.connection.send = [this, side](PooledByteBuffer message) {
            if (!isSilent[side]) links[side].Send(message.ToArray(), now);
        };
        client.connection.sendTcp = [this, side](const ByteBuffer&) {
            if (!isSilent[side]) OverTcp(side, true, [this, side] { relay.EndReplay(side, now); });
        };
        client.connection.receive = [this, side] {
            for (; !received[side].empty(); received[side].pop_front())
                Dispatch(*clients[side], received[side].front());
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
            relay.Update(now);
        }
    }

    uint32_t Now() const { return now; }
    bool IsDead(int side) const { return links[side].IsDead(); }
    void SendAs(int side, const Bytes& message) { links[side].Send(message, now); }
    /// Delivers in order and resends whatever gets lost, as TCP does.
    void OverTcp(int side, bool toServer, std::function<void()> event)
    {
        Line& line = lines[side];
        uint32_t time = std::max(now, line.brokenUntil) + DelayOf(line);
        while (static_cast<int>(random() % 100) < line.loss)
            time += 200 + 2 * line.delay;
        time = line.lastOverTcp[toServer] = std::max(time, line.lastOverTcp[toServer]);
        At(time, std::move(event));
    }
    /// Delivers a message as if it had come from the relay.
    void Deliver(int side, Bytes message) { received[side].push_back(std::move(message)); }

private:
    /// Passes a message from the relay on to its client, as NetMessageCommand does.
    static void Dispatch(Launch& client, const Bytes& message)
    {
        ByteBuffer buffer(message);
        switch (buffer.ReadShort()) {
        case Protocal::RemoteInput: return client.OnPlayerInput(buffer);
        case Protocal::Continue: return client.Continue();
        case Protocal::StateVerify: return client.EndLockstep();
        }
    }

    /// Links 0 and 1 belong to the clients, 2 and 3 to the relay.
    ReliableLink MakeLink(int end)
    {
        const auto send = [this, end](ReliableLink::Bytes datagram) {
            const Line& line = lines[end % 2];
            if (static_cast<int>(random() % 100) < line.loss || now < line.brokenUntil) return;
            At(now + DelayOf(line),
               [this, end, copy = Bytes(datagram.begin(), datagram.end())] { links[(end + 2) % 4].Input(copy, now); });
        };
        const auto deliver = [this, end](ReliableLink::Bytes message) {
            if (end >= 2) return relay.Take(end - 2, message, now);
            received[end].emplace_back(message.begin(), message.end());
        };
        return {uint32_t(end % 2), send, deliver};
    }
    void At(uint32_t time, std::function<void()> event) { events.emplace(time, std::move(event)); }
    uint32_t DelayOf(const Line& line) { return line.delay + random() % (line.jitter + 1); }

    uint32_t now = 0;
    std::mt19937 random{3};
    std::multimap<uint32_t, std::function<void()>> events;
    std::array<ReliableLink, 4> links{MakeLink(0), MakeLink(1), MakeLink(2), MakeLink(3)};
    std::array<Launch*, 2> clients = {};
    std::array<std::deque<Bytes>, 2> received;
};

/// Two clients with an engine each; their users press keys at random.
class OnlineMatchTest : public PosedMatch {
protected:
    struct Client {
        engine::Engine engine;
        Launch* launch = nullptr;
        std::optional<TestWatcher> watcher;
        const Match* match = nullptr; ///< the match at the last hand-over
        uint64_t last = 0;            ///< match time at the last hand-over
        int frames = 0, stalledFrames = 0;
        bool isPaused = false;
        int replayEnds = 0; ///< frame in which this user leaves the replay
        int timeouts = 0;
        std::vector<int> replayEvents; ///< reported to the scripts: 8 when a replay begins, 9 when it is left
        int pressed = 0;               ///< frame of a button press that hasn't acted yet; 0 for none
        bool canPress = false;
        std::vector<int> delays; ///< frames that button presses took to act

        void Watch(Match& now)
        {
            match = &now;
            isPaused = now.IsPaused();
            stalledFrames += frames > 0 && !isPaused && now.SimTime() == last;
            last = now.SimTime();
            ++frames;
            const bool isSprinting = now.LocalInput().Pressed(e_ButtonFunction_Sprint);
            canPress = now.IsOpenPlay() && !isSprinting;
            if (pressed == 0 || !isSprinting) return;
            constexpr int kSeenLater = 2; // frames: one until a press is read, one until its effect is seen
            delays.push_back(frames - std::exchange(pressed, 0) - kSeenLater);
        }
    };

    OnlineMatchTest()
    {
        MatchSetting& setting = MatchSetting::Instance();
        setting.SetOnlineSync(true);
        setting.Times = {.total = 60, .normal = 40};
        for (const int side : {0, 1}) {
            Client& client = clients[side];
            client.launch = &client.engine.scene.Create("Launch").AddComponent<Launch>();
            net.Connect(side, *client.launch);
            client.launch->showsPauses = true;
            client.watcher.emplace(*client.launch, [&client](Match& match) { client.Watch(match); });
            client.watcher->On<ReplayRequested>([&client, side](const ReplayRequested&) {
                // One of them watches for so long that the relay continues without waiting.
                client.replayEnds = client.frames + 20 + 340 * side;
            });
            client.watcher->On<TimeoutBegun>([&client, side](const TimeoutBegun&) {
                ++client.timeouts;
                client.replayEnds = client.frames + 30 + 60 * side;
            });
            client.watcher->On<ScriptCall>([&client](const ScriptCall& call) {
                if (call.arguments[0] == 8 || call.arguments[0] == 9)
                    client.replayEvents.push_back(static_cast<int>(call.arguments[0]));
            });
        }
    }
    void Start(int side, uint32_t seed = 7)
    {
        allData.push_back(std::make_unique<MatchData>(Squad("Home"), Squad("Away")));
        Launch& launch = *clients[side].launch;
        launch.InitGame(*allData.back(), DemoContent(), {.mySide = side, .seed = seed});
        launch.GameStart();
    }
    void Frame()
    {
        for (Client& client : clients) {
            Frame(client);
            net.Run(17);
        }
    }
    void Frame(Client& client)
    {
        engine::Input& input = client.engine.input;
        for (const char* key : {"S", "D", "W", "E", "A", "Up", "Left", "Right", "Down"}) {
            if (random() % 30 != 0) continue;
            const bool wasHeld = input.IsHeld(key);
            wasHeld ? input.Release(key) : input.Press(key);
            if (*key == 'E') client.pressed = wasHeld || !client.canPress ? 0 : client.frames;
        }
        if (client.frames > 0 && client.frames == client.replayEnds) client.launch->LeavePause();
        client.engine.Frame(1 / 30.0);
    }
    /// Pretends that there was a goal, so that its replay will start.
    void ShowGoal(Client& client)
    {
        client.launch->Do([](Match& match) {
            State(match).isGoalScored = true;
            State(match).scoringTeamIndex = 0;
            State(match).timeSinceGoal = match.SimTime() - 500; // so the replay starts at the same match time for both
        });
    }

    std::mt19937 random{1};
    std::vector<std::unique_ptr<MatchData>> allData;
    Net net;
    std::array<Client, 2> clients;
};

TEST_F(OnlineMatchTest, StaysInSyncOverABadConnection)
{
    for (const int side : {0, 1})
        Start(side);
    for (int i = 0; i < 50; ++i)
        Frame();
    for (Client& client : clients) {
        ShowGoal(client);
        client.launch->OnPlayerInput(ByteBuffer({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11})); // a byte too short
    }
    // The rival learns of this time-out through the match.
    clients[1].launch->Do([](Match& match) { match.TeamAt(1).GetTeamData().SetPauseApplyData(2000, 1); });
    for (int i = 0; i < 9000 && !(clients[0].launch->IsOver() && clients[1].launch->IsOver()); ++i)
        Frame();
    const auto& [first, second] = net.relay.checkValues;
    const size_t compared = std::min(first.size(), second.size());
    EXPECT_GT(compared, 500);
    EXPECT_TRUE(std::equal(first.begin(), first.begin() + compared, second.begin()));
    EXPECT_EQ(clients[0].match->Difference(*clients[1].match), "");
    for (Client& client : clients) {
        EXPECT_TRUE(client.launch->IsOver());
        EXPECT_EQ(client.timeouts, 1);
        ASSERT_GT(client.replayEvents.size(), 1);
        for (size_t i = 0; i < client.replayEvents.size(); ++i)
            EXPECT_EQ(client.replayEvents[i], i % 2 == 0 ? 8 : 9);
        EXPECT_FALSE(client.launch->IsShowingReplay());
        EXPECT_LT(client.stalledFrames, client.frames / 50); // mostly after replays, which are rarer in a longer match
        ASSERT_GT(client.delays.size(), 5);
        std::ranges::sort(client.delays);
        EXPECT_LE(client.delays[client.delays.size() / 2], 9) << "frames, which are 300 ms";
    }
}

/// The message that ends a replay comes over another connection than the inputs, so either may arrive first.
TEST_F(OnlineMatchTest, ResumesInSyncAfterAReplay)
{
    for (const int side : {0, 1})
        Start(side);
    for (int i = 0; i < 50; ++i)
        Frame();
    for (Client& client : clients)
        ShowGoal(client);
    for (int i = 0; i < 100 && !(clients[0].isPaused && clients[1].isPaused); ++i)
        Frame();
    net.Run(1000);
    const Bytes resume = {Protocal::Continue, 0},
                inputs = {Protocal::RemoteInput, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    std::array<uint64_t, 2> played{};
    for (const int side : {0, 1}) {
        for (const Bytes& message : {side == 0 ? inputs : resume, side == 0 ? resume : inputs}) {
            net.Deliver(side, message);
            Frame(clients[side]);
        }
        for (int i = 0; i < 60; ++i)
            Frame(clients[side]);
        clients[side].launch->Do([&](Match& match) { played[side] = match.ConfirmedTime(); });
        Frame(clients[side]);
    }
    EXPECT_FALSE(clients[0].isPaused);
    EXPECT_EQ(played[0], played[1]);
}

/// A time-out lasts for a minute, even if one of the two users has left it.
TEST_F(OnlineMatchTest, EndsATimeoutAfterAMinute)
{
    for (const int side : {0, 1})
        Start(side);
    for (Client& client : clients)
        client.launch->Do([](Match& match) { match.TeamAt(1).GetTeamData().SetPauseApplyData(3000, 1); }); // granted
    int pausedFrames = 0;
    const bool& isPaused = clients[0].isPaused;
    for (int i = 0; i < 6000 && (pausedFrames == 0 || isPaused); ++i) {
        for (Client& client : clients)
            client.replayEnds = 0;
        Frame();
        pausedFrames += isPaused;
        if (pausedFrames == 30) clients[0].launch->LeavePause();
    }
    EXPECT_NEAR(pausedFrames, 60 * 30, 90);
}

TEST_F(OnlineMatchTest, SendsTheUsersInputs)
{
    MatchSetting::Instance().CheckGameController = true;
    Client& client = clients[0];
    Bytes sent;
    client.launch->connection.send = [&](PooledByteBuffer message) { sent = message.ToArray(); };
    Start(0);
    client.engine.Frame(1 / 30.0);
    client.launch->Do([](Match& match) { State(match).playingTime = 12340; });
    client.engine.Frame(1 / 30.0);
    engine::Input& input = client.engine.input;
    input.controllers = {"Pad"};
    for (const char* button : {"Pad a", "Pad leftshoulder", "Pad rightshoulder"}) // a lobbed pass at a sprint
        input.Press(button);
    input.SetAxis("Pad lefty", -1);
    client.engine.Frame(1 / 30.0);
    // The message's id, the time in ticks, InputFrame::ToFlags, and no request.
    EXPECT_EQ(sent, (Bytes{0x69, 0, 0xd2, 4, 0, 0, 0x80, 0x80, 0x80, 0x24, 0xff, 0xff}));
}

TEST_F(OnlineMatchTest, ContinuesAloneWhenTheRivalFallsSilent)
{
    struct View : engine::MessageView {
        void OnMessage(const engine::Message& message) override { waits.push_back(std::any_cast<int>(message.body)); }
        std::vector<int> waits;
    } view;
    clients[0].engine.facade->controller.RegisterViewCommand(view, {"ShowWaitRival"});
    Start(0);
    for (int i = 0; i < 350; ++i)
        Frame();
    EXPECT_EQ(view.waits, (std::vector{10, 10})) << "the countdown repeats while the user waits for the rival";
    Start(1);
    for (int i = 0; i < 300; ++i)
        Frame();
    view.waits.clear();
    net.isSilent[1] = true;
    for (int i = 0; i < 600; ++i)
        Frame();
    EXPECT_EQ(view.waits, (std::vector{10, 0})) << "until the relay gives up on the rival";
    EXPECT_FALSE(clients[0].match->IsLockstep());
    EXPECT_GT(clients[0].last, 25000);
}

/// The rival hasn't been told of the new match.
TEST_F(OnlineMatchTest, ContinuesAloneAfterStartingANewMatch)
{
    for (const int side : {0, 1})
        Start(side);
    for (int i = 0; i < 60; ++i)
        Frame();
    const uint64_t before = clients[0].last;
    clients[0].launch->BeginAnew(7, SFix::kHalf);
    for (int i = 0; i < 30; ++i)
        Frame();
    EXPECT_FALSE(clients[0].launch->HasRival());
    EXPECT_FALSE(clients[0].match->IsLockstep());
    EXPECT_GT(clients[0].last, 500);
    EXPECT_LT(clients[0].last, before);
}

/// With different seeds each user could see themselves win.
TEST_F(OnlineMatchTest, SeparatesRivalsWithDifferentSeeds)
{
    for (const int side : {0, 1})
        Start(side, 7 + side);
    for (int i = 0; i < 600; ++i)
        Frame();
    for (const Client& client : clients)
        EXPECT_FALSE(client.match->IsLockstep());
}

/// The rival gives up while no inputs arrive and this client has to predict them.
TEST_F(OnlineMatchTest, EndsWhenTheRivalGivesUp)
{
    for (const int side : {0, 1})
        Start(side);
    for (int i = 0; i < 300; ++i)
        Frame();
    Client& client = clients[0];
    for (int i = 0; i < 100 && !client.launch->IsOver(); ++i) {
        client.engine.Frame(1 / 30.0);                                                  // no more messages arrive
        if (i == 1) allData[0]->SetMatchEndTime(static_cast<uint32_t>(client.last), 3); // MatchOppoForceEnd
    }
    EXPECT_TRUE(client.launch->IsOver());
    EXPECT_EQ(allData[0]->GetGoalCount(0), 3);
}

/// The user requests a time-out just after this client has made a wrong prediction.
TEST_F(OnlineMatchTest, RequestsTheUsersTimeout)
{
    for (const int side : {0, 1})
        Start(side);
    for (int i = 0; i < 300; ++i)
        Frame();
    Client& client = clients[0];
    int granted = 0;
    client.watcher->On<TimeoutGranted>([&](const TimeoutGranted&) { ++granted; });
    for (int i = 0; i < 10; ++i)
        client.engine.Frame(1 / 30.0); // no more messages arrive
    client.launch->Do([](Match& match) { match.UserTeam().RequestPause(false); });
    client.engine.Frame(1 / 30.0);
    for (const uint8_t buttons : {0, 1})
        net.Deliver(0, {Protocal::RemoteInput, 0, buttons, 0, 0, 0, 0xff, 0xff, buttons, 0, 0, 0, 0xff, 0xff});
    for (int i = 0; i < 2; ++i)
        client.engine.Frame(1 / 30.0);
    EXPECT_EQ(granted, 1);
}

/// A user who has left their side to the computer doesn't get it back when the rival goes.
TEST_F(OnlineMatchTest, LeavesTheComputerItsSideWhenTheRivalGoes)
{
    for (const int side : {0, 1})
        Start(side);
    Client& client = clients[0];
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            client.engine.Frame(1 / 30.0);
            clients[1].engine.Frame(1 / 30.0);
            net.Run(33);
        }
    };
    run(30);
    client.launch->userInput.ModeSwitched(false);
    run(200); // until the computer has taken the kick-off
    EXPECT_FALSE(client.match->UserTeam().HasUserControl());
    client.launch->EndLockstep();
    run(30);
    EXPECT_FALSE(client.match->IsLockstep());
    EXPECT_FALSE(client.match->UserTeam().HasUserControl());
    client.launch->userInput.ModeSwitched(true);
    run(30);
    EXPECT_TRUE(client.match->UserTeam().HasUserControl());
}

class MatchRelayTest : public testing::Test {
protected:
    void Take(int side, uint32_t now, uint8_t button = 0, uint8_t request = 0xff)
    {
        relay.Take(side, Bytes{Protocal::PlayerInput, 0, 0, 0, 0, 0, button, 0, 0, 0, request, request}, now);
    }

    std::vector<Bytes> pairs; ///< input pairs sent to side 0
    int released = 0;
    MatchRelay relay{[this](int side, const Bytes& message) {
        if (message[0] != Protocal::RemoteInput)
            ++released;
        else if (side == 0)
            pairs.push_back(message);
    }};
};

/// A user who left before a rival came wasn't anybody's rival. When they return, a new match begins.
TEST_F(MatchRelayTest, ForgetsAUserWhoLeftBeforeARivalCame)
{
    relay.Join(0);
    Take(0, 0);
    relay.Leave(0, 100);
    relay.Join(1);
    Take(1, 20000);
    relay.Update(20000);
    EXPECT_EQ(released, 0);
    relay.Join(0);
    Take(1, 600000);
    Take(0, 600000);
    relay.Update(600000);
    EXPECT_TRUE(pairs.empty()) << "the other user had no rival until now";
    Take(1, 600010);
    relay.Update(600010);
    EXPECT_EQ(pairs.size(), 1);
}

/// A time-out may last for a minute, even if it directly follows a replay.
TEST_F(MatchRelayTest, AllowsAMinuteForATimeout)
{
    uint32_t now = 0;
    for (const uint8_t request : {0xff, 2, 0xff}) { // 2 requests a time-out
        Take(0, now += 30, 0, request);
        Take(1, now);
        relay.Update(now);
    }
    released = 0;
    for (const int side : {0, 1})
        relay.EndReplay(side, now);
    relay.Update(now);
    EXPECT_EQ(std::exchange(released, 0), 2);
    relay.EndReplay(0, now);
    relay.Update(now + 59000);
    EXPECT_EQ(released, 0);
    relay.Update(now + 61000);
    EXPECT_EQ(released, 2);
    for (const uint32_t longest : {60000, 60000, 10000}) { // the match grants three, and further requests delay nobody
        released = 0;
        Take(0, now += 70000, 0, 2);
        Take(1, now);
        relay.Update(now);
        relay.EndReplay(1, now);
        relay.Update(now + longest);
        EXPECT_EQ(released, 0);
        relay.Update(now + longest + 1);
        EXPECT_EQ(released, 2);
    }
}

/// The match has continued without the user whose connection was broken.
TEST_F(MatchRelayTest, SkipsOldInputsAfterALostConnection)
{
    uint32_t now = 0;
    for (; now < 6000; now += 30) {
        if (now < 3000) Take(0, now);
        Take(1, now);
        relay.Update(now);
    }
    pairs.clear();
    for (int i = 0; i < 90; ++i) { // the inputs that were held up arrive in pieces
        Take(0, now, 0, i == 50 ? 0 : 0xff);
        if (i % 9 != 8) continue;
        Take(1, now);
        relay.Update(now += 30);
    }
    EXPECT_EQ(std::ranges::count(pairs, 0, [](const Bytes& pair) { return pair[6]; }), 1) << "computer plays";
    for (int i = 0; i < 12; ++i) {
        Take(0, now, 1);
        Take(1, now);
        relay.Update(now += 30);
    }
    EXPECT_EQ(pairs.back()[2], 1);
}

/// One user's game hangs for less than a second. The rival's inputs mustn't stay late after that.
TEST_F(MatchRelayTest, CatchesUpAfterABriefStall)
{
    constexpr int kSteps = 250;
    uint32_t now = 0;
    for (int step = 0; step < kSteps; ++step) {
        if (step < 10 || step >= 35) Take(0, now);
        Take(1, now, static_cast<uint8_t>(step));
        for (int i = 0; i < 11; ++i)
            relay.Update(now += 3); // a step is sent every 33 ms
    }
    EXPECT_EQ(pairs.back()[8], kSteps - 1);
}

/// A user can't play on by sending inputs in advance while the rival's are on their way.
TEST_F(MatchRelayTest, NeverRunsAheadOfTheClock)
{
    constexpr uint32_t kDuration = 20000, kStepMs = 30;
    for (uint32_t now = 0; now < kDuration; now += 10) {
        Take(0, now);
        if (now % 50 == 0) Take(1, now);
        relay.Update(now);
    }
    EXPECT_LE(pairs.size(), kDuration / kStepMs);
    EXPECT_GT(pairs.size(), kDuration / kStepMs / 2);
}

/// Two random users play a whole match over random connections. This takes seconds, so it doesn't run with the other
/// tests. DREVAN_SEED chooses the first match, --gtest_repeat the number of matches.
class AnyMatchTest : public OnlineMatchTest {
protected:
    struct User {
        double frameMs = 0, nextFrame = 0;
        int presses = 0; ///< of each key, per 1000 frames
        /// Requests for a time-out, and for user or computer to play, per 1000 frames each; none if negative
        int requests = 0;
        uint32_t killed = ~0u; ///< when the user's program is killed
        uint32_t hangsFrom = ~0u, hangsUntil = 0;
        uint64_t time = 0; ///< match time
        uint32_t lastProgress = 0, longestWait = 0;
        std::map<uint64_t, uint64_t> states = {};
    };

    AnyMatchTest()
    {
        static int seed = std::atoi(std::getenv("DREVAN_SEED") ? std::getenv("DREVAN_SEED") : "1");
        random.seed(seed);
        std::cout << "DREVAN_SEED=" << seed++ << std::endl;
        MatchSetting& setting = MatchSetting::Instance();
        setting.SetMatchDefine(RandomInt(1, 5)); // some have extra time and penalties, or small sides
        for (const int side : {0, 1}) {
            users[side] = {
                .frameMs = 1000.0 / RandomInt(8, 144), .presses = RandomInt(0, 100), .requests = RandomInt(-5, 10)};
            if (RandomInt(1, 10) == 1) users[side].killed = RandomInt(0, 400000);
            if (RandomInt(1, 5) == 1) users[side].hangsFrom = RandomInt(0, 300000);
            users[side].hangsUntil = users[side].hangsFrom + RandomInt(1000, 30000);
            net.lines[side] = {.delay = RandomInt(5, 250), .jitter = RandomInt(0, 200), .loss = RandomInt(0, 20)};
            TestWatcher& watcher = clients[side].watcher.emplace(
                *clients[side].launch, [this, side](Match& match) { Watch(users[side], match); });
            watcher.On<TimeoutGranted>([](const TimeoutGranted& pause, Match& match) {
                match.TeamAt(pause.side).GetTeamData().SetPauseApplyData(pause.time, 1);
            });
            Start(side);
        }
    }
    int RandomInt(int from, int to) { return from + static_cast<int>(random() % (to - from + 1)); }
    bool Happens(int timesIn1000) { return static_cast<int>(random() % 1000) < timesIn1000; }
    bool IsDone(int side) const { return clients[side].launch->IsOver() || net.Now() >= users[side].killed; }

    void Watch(User& user, Match& match)
    {
        if (std::exchange(user.time, match.SimTime()) != match.SimTime() || match.IsPaused() || match.IsInLoneTimeout())
            user.lastProgress = net.Now();
        user.longestWait = std::max(user.longestWait, net.Now() - user.lastProgress);
        const MatchState& state = State(match);
        const bool isHalfway = state.perceptionCount != state.tickCount;
        if (!match.IsLockstep() || isHalfway || match.ConfirmedTime() != match.SimTime()) return;
        if (match.IsPaused()) return; // the end of a pause changes the state, and one of them may leave before it
        if (match.SimTime() % 200 == 0) user.states[match.SimTime()] = match.CheckValue();
    }
    void Act(int side)
    {
        Launch& launch = *clients[side].launch;
        engine::Input& input = clients[side].engine.input;
        for (const char* key : {"S", "D", "W", "E", "A", "Q", "F", "V", "Space", "Up", "Left", "Right", "Down"})
            if (Happens(users[side].presses)) input.IsHeld(key) ? input.Release(key) : input.Press(key);
        if (Happens(users[side].requests)) launch.userInput.ModeSwitched(random() % 2 == 0);
        if (Happens(users[side].requests)) launch.Do([](Match& match) { match.UserTeam().RequestPause(false); });
        if (!Happens(3)) return;
        launch.LeavePause();
        launch.Hold(false);
    }
    void Play(int side)
    {
        User& user = users[side];
        const uint32_t now = net.Now();
        if (now < user.nextFrame || IsDone(side)) return;
        if (now >= user.hangsFrom && now < user.hangsUntil) return void(user.lastProgress = now);
        if (random() % 20000 == 0) net.lines[side].brokenUntil = now + RandomInt(100, 6000);
        Act(side);
        const double passed = user.frameMs + now - user.nextFrame;
        user.nextFrame += passed;
        clients[side].engine.Frame(passed / 1000);
        if (net.IsDead(side)) clients[side].launch->EndLockstep();
    }

    std::array<User, 2> users;
};

TEST_F(AnyMatchTest, DISABLED_IsTheSameForBoth)
{
    constexpr uint32_t kMax = 3600000;
    for (; net.Now() < kMax && !(IsDone(0) && IsDone(1)); net.Run(1))
        for (const int side : {0, 1})
            Play(side);
    for (const int side : {0, 1}) {
        EXPECT_TRUE(IsDone(side)) << side << " stands at " << users[side].time;
        EXPECT_LT(users[side].longestWait, 13000u);
    }
    for (const auto& [time, state] : users[0].states) {
        const auto other = users[1].states.find(time);
        ASSERT_TRUE(other == users[1].states.end() || other->second == state) << "They differ at " << time;
    }
}

/// A rival who doesn't play as they should. `act` is called in each frame.
struct Rival {
    const char* name;
    std::function<void(Net& net, int frame, std::mt19937& random)> act;
};

class RivalTest : public OnlineMatchTest, public testing::WithParamInterface<Rival> {};

Bytes RandomBytes(size_t count, std::mt19937& random)
{
    Bytes bytes(count);
    std::generate(bytes.begin(), bytes.end(), std::ref(random));
    return bytes;
}
Bytes RandomInput(std::mt19937& random)
{
    Bytes message = RandomBytes(12, random);
    message[0] = Protocal::PlayerInput;
    message[1] = 0;
    return message;
}

const Rival kRivals[] = {
    {"Floods",
     [](Net& net, int, std::mt19937& random) {
         for (int i = 0; i < 30; ++i)
             net.SendAs(1, RandomInput(random));
     }},
    {"SendsRandomBytes",
     [](Net& net, int, std::mt19937& random) {
         net.SendAs(1, RandomBytes(1 + random() % 40, random));
         net.SendAs(1, RandomInput(random));
     }},
    {"ComesAndGoes",
     [](Net& net, int frame, std::mt19937& random) {
         if (frame / 100 % 2 == 0) net.SendAs(1, RandomInput(random));
     }},
    {"Leaves",
     [](Net& net, int frame, std::mt19937& random) {
         if (frame < 200) net.SendAs(1, RandomInput(random));
     }},
};
INSTANTIATE_TEST_SUITE_P(, RivalTest, testing::ValuesIn(kRivals), [](const auto& info) { return info.param.name; });

/// None of these rivals ever ends a replay.
TEST_P(RivalTest, CantPreventTheEndOfAMatch)
{
    MatchSetting::Instance().Times = {.total = 24, .normal = 20};
    Start(0);
    Client& client = clients[0];
    for (int i = 0; i < 6000 && !client.launch->IsOver(); ++i) {
        GetParam().act(net, i, random);
        if (i == 50) ShowGoal(client);
        net.Run(33);
        Frame(client);
    }
    EXPECT_TRUE(client.launch->IsOver()) << "at " << client.last;
    EXPECT_GT(client.replayEnds, 0);
}

/// DREVAN_MESSAGES sets the number of messages; a million take some minutes.
TEST_F(OnlineMatchTest, SurvivesDamagedMessages)
{
    const char* setting = std::getenv("DREVAN_MESSAGES");
    const int count = setting ? std::atoi(setting) : 20000;
    Start(0);
    Client& client = clients[0];
    for (int i = 0; i < count; ++i) {
        Bytes message = RandomBytes(random() % 20, random);
        if (message.size() > 1) {
            const int id = random() % 4 == 0 ? Protocal::Continue : Protocal::RemoteInput;
            message[0] = static_cast<uint8_t>(i % 5000 == 4999 ? Protocal::StateVerify : id);
            message[1] = 0;
        }
        net.Deliver(0, std::move(message));
        if (i % 10 == 0) Frame(client);
        if (i % 5000 == 4999) Start(0);
    }
    EXPECT_GT(client.frames, count / 20);
}

} // namespace
