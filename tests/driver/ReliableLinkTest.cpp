#include "driver/ReliableLink.h"
#include "engine/LittleEndian.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

using namespace drevan;
using engine::AppendLittleEndian;
using engine::ReadLittleEndian;

namespace {

using Datagram = std::vector<uint8_t>;
using Span = ReliableLink::Bytes;

/// Two links and the channel between them, on a simulated clock.
struct Pair {
    /// Sends a datagram to the given end, or loses it.
    std::function<void(int to, Span)> carry = [this](int to, Span datagram) { Deliver(to, datagram, 0); };
    std::function<void(int at, Span)> onMessage = [](int, Span) {};

    uint32_t now = 0xffffff00; // wraps early in every test
    std::array<ReliableLink, 2> links{Link(0), Link(1)};

    void Deliver(int to, Span datagram, int delay)
    {
        onTheWay.emplace(time + delay, std::pair(to, Datagram(datagram.begin(), datagram.end())));
    }

    void Step(int milliseconds)
    {
        now += milliseconds;
        time += milliseconds;
        while (!onTheWay.empty() && onTheWay.begin()->first <= time) {
            const auto [to, datagram] = std::move(onTheWay.begin()->second);
            onTheWay.erase(onTheWay.begin());
            EXPECT_TRUE(links[to].Input(datagram, now));
        }
        for (ReliableLink& link : links)
            link.Update(now);
    }

private:
    ReliableLink Link(int end)
    {
        return {7, [this, end](Span datagram) { carry(1 - end, datagram); },
                [this, end](Span message) { onMessage(end, message); }};
    }

    int64_t time = 0;
    std::multimap<int64_t, std::pair<int, Datagram>> onTheWay;
};

/// A link whose datagrams the test reads and answers itself.
struct Probe {
    std::vector<Datagram> sent;
    std::vector<Datagram> messages;
    ReliableLink link{7, [this](Span datagram) { sent.emplace_back(datagram.begin(), datagram.end()); },
                      [this](Span message) { messages.emplace_back(message.begin(), message.end()); }};
};

Datagram Segment(uint8_t command, uint8_t fragmentsToCome, uint16_t window, uint32_t time, uint32_t number,
                 uint32_t firstMissing, std::string_view data = {})
{
    Datagram bytes{7, 0, 0, 0, command, fragmentsToCome};
    AppendLittleEndian(bytes, window);
    AppendLittleEndian(bytes, time);
    AppendLittleEndian(bytes, number);
    AppendLittleEndian(bytes, firstMissing);
    AppendLittleEndian(bytes, static_cast<uint32_t>(data.size()));
    bytes.insert(bytes.end(), data.begin(), data.end());
    return bytes;
}

enum : uint8_t { kPush = 81, kAcknowledge = 82, kProbeWindow = 83, kReportWindow = 84 };

} // namespace

TEST(ReliableLink, DeliversEveryMessageOnceAndInOrder)
{
    constexpr int kMessages = 10000;
    std::mt19937 random(1);
    const auto chance = [&](int percent) { return static_cast<int>(random() % 100) < percent; };

    std::vector<uint8_t> noise(60000);
    for (uint8_t& byte : noise)
        byte = static_cast<uint8_t>(random());
    const auto message = [&](int end, int index) {
        std::minstd_rand own(2 * index + end + 1);
        const size_t start = own() % 40000;
        return Span(noise).subspan(start, 1 + own() % 20000);
    };

    Pair pair;
    Datagram heldBack[2];
    pair.carry = [&](int to, Span datagram) {
        if (chance(20)) return;
        const int delay = static_cast<int>(random() % 201);
        if (chance(5)) pair.Deliver(to, datagram, delay);
        if (heldBack[to].empty() && chance(10)) {
            heldBack[to].assign(datagram.begin(), datagram.end());
            return;
        }
        pair.Deliver(to, datagram, delay);
        if (!heldBack[to].empty()) pair.Deliver(to, std::exchange(heldBack[to], {}), delay);
    };
    int arrived[2] = {};
    int wrong = 0;
    pair.onMessage = [&](int at, Span received) {
        const Span expected = message(1 - at, arrived[at]++);
        wrong += !std::equal(received.begin(), received.end(), expected.begin(), expected.end());
    };

    int sent[2] = {};
    for (int steps = 0; arrived[0] + arrived[1] < 2 * kMessages && steps < 100000; ++steps) {
        for (int end : {0, 1})
            for (; sent[end] < kMessages && sent[end] < arrived[1 - end] + 30; ++sent[end])
                pair.links[end].Send(message(end, sent[end]), pair.now);
        pair.Step(10);
    }
    for (int i = 0; i < 100; ++i)
        pair.Step(100); // datagrams that are still under way must not deliver a message twice
    EXPECT_EQ(arrived[0], kMessages);
    EXPECT_EQ(arrived[1], kMessages);
    EXPECT_EQ(wrong, 0);
    EXPECT_FALSE(pair.links[0].IsDead());
}

TEST(ReliableLink, FollowsTheWireFormat)
{
    Probe probe;
    ASSERT_TRUE(probe.link.Send(Datagram{'a', 'b'}, 5));
    EXPECT_EQ(probe.sent.back(),
              (Datagram{7, 0, 0, 0, 81, 0, 128, 0, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 0, 0, 'a', 'b'}));

    probe.link.Input(Segment(kPush, 0, 128, 99, 0, 1, "hi"), 6);
    EXPECT_EQ(probe.sent.back(), Segment(kAcknowledge, 0, 128, 99, 0, 1));
    EXPECT_EQ(probe.messages.back(), (Datagram{'h', 'i'}));

    probe.link.Input(Segment(kProbeWindow, 0, 128, 99, 0, 1), 7);
    EXPECT_EQ(probe.sent.back(), Segment(kReportWindow, 0, 128, 7, 0, 1));

    probe.sent.clear();
    ASSERT_TRUE(probe.link.Send(Datagram(1377, 'x'), 8)); // one byte more than a segment holds
    ASSERT_EQ(probe.sent.size(), 2u);
    EXPECT_EQ(probe.sent[0], Segment(kPush, 1, 128, 8, 1, 1, std::string(1376, 'x')));
    EXPECT_EQ(probe.sent[1], Segment(kPush, 0, 128, 8, 2, 1, "x"));
}

TEST(ReliableLink, ResendsLostSegments)
{
    Probe probe;
    std::vector<uint32_t> sendTimes;
    probe.link.Send(Datagram{'a'}, 0);
    for (uint32_t now = 0; now < 2000; ++now) {
        probe.link.Update(now);
        sendTimes.resize(probe.sent.size(), now);
    }
    EXPECT_EQ(sendTimes, (std::vector<uint32_t>{0, 200, 500, 950, 1625}));

    // The answer to the last one gives the round-trip time. The timeout is then 20 + 4 * 10.
    probe.link.Input(Segment(kAcknowledge, 0, 128, 1625, 0, 1), 1645);
    probe.sent.clear();
    for (char text : {'b', 'c', 'd'})
        probe.link.Send(Datagram{static_cast<uint8_t>(text)}, 3000);
    probe.link.Update(3059);
    EXPECT_EQ(probe.sent.size(), 3u);

    // Two later segments have arrived, so this one is resent before its timeout.
    probe.link.Input(Segment(kAcknowledge, 0, 128, 3000, 2, 1), 3059);
    EXPECT_EQ(probe.sent.size(), 3u);
    probe.link.Input(Segment(kAcknowledge, 0, 128, 3000, 3, 1), 3059);
    ASSERT_EQ(probe.sent.size(), 4u);
    EXPECT_EQ(probe.sent[3], Segment(kPush, 0, 128, 3059, 1, 0, "b"));

    // The peer counts as gone after some seconds of silence, but not if it was this end that slept.
    for (uint32_t now = 600000; now < 606000; now += 10)
        probe.link.Update(now);
    EXPECT_FALSE(probe.link.IsDead());
    for (uint32_t now = 606000; now < 610000; now += 10)
        probe.link.Update(now);
    EXPECT_TRUE(probe.link.IsDead());
}

TEST(ReliableLink, SmallMessagesHardlyWaitForLostOnes)
{
    constexpr int kMessages = 20000;
    constexpr uint32_t kInterval = 33;
    Pair pair;
    std::mt19937 random(1);
    int datagrams = 0;
    pair.carry = [&](int to, Span datagram) {
        datagrams += to;
        if (random() % 10 > 0) pair.Deliver(to, datagram, 30);
    };
    int late = 0;
    pair.onMessage = [&](int, Span message) {
        late += pair.now - ReadLittleEndian<uint32_t>(message.data()) > 3 * kInterval;
    };
    for (int i = 0; i < kMessages; ++i) {
        Datagram message;
        AppendLittleEndian(message, pair.now);
        message.resize(32);
        pair.links[0].Send(message, pair.now);
        pair.Step(kInterval);
    }
    EXPECT_LT(late, kMessages / 100);
    EXPECT_LT(datagrams, kMessages * 1.02);
}

TEST(ReliableLink, ProbesAClosedWindowAtGrowingIntervals)
{
    Probe probe;
    probe.link.Input(Segment(kReportWindow, 0, 0, 0, 0, 0), 0);
    probe.link.Send(Datagram{'a'}, 0);
    std::vector<uint32_t> probeTimes;
    for (uint32_t now = 0; now < 40000; now += 100) {
        probe.link.Update(now);
        probeTimes.resize(probe.sent.size(), now);
    }
    EXPECT_EQ(probeTimes, (std::vector<uint32_t>{7000, 17500, 33300}));
    EXPECT_EQ(probe.sent[0], Segment(kProbeWindow, 0, 128, 7000, 0, 0));

    probe.link.Input(Segment(kReportWindow, 0, 1, 0, 0, 0), 40000);
    EXPECT_EQ(probe.sent.back(), Segment(kPush, 0, 128, 40000, 0, 0, "a"));
}

TEST(ReliableLink, DropsInvalidDatagrams)
{
    Probe probe;
    const Datagram good = Segment(kPush, 0, 128, 0, 0, 0, "x");
    Datagram foreign = good;
    foreign[0] = 8;
    Datagram cut = good;
    cut.insert(cut.end(), good.begin(), good.end() - 1);
    for (const Datagram& datagram : {foreign, cut, Segment(80, 0, 128, 0, 0, 0), Segment(85, 0, 128, 0, 0, 0)})
        EXPECT_FALSE(probe.link.Input(datagram, 0));
    EXPECT_FALSE(probe.link.Send({}, 0));
    EXPECT_FALSE(probe.link.Send(Datagram(ReliableLink::kMaxMessageSize + 1), 0));
    EXPECT_TRUE(probe.sent.empty());

    // An empty message and an unfinished one don't hold up the next.
    engine::LogCapture log;
    probe.link.Input(Segment(kPush, 0, 128, 0, 0, 0), 0);
    probe.link.Input(Segment(kPush, 2, 128, 0, 1, 0, "x"), 0);
    probe.link.Input(Segment(kPush, 0, 128, 0, 2, 0, "y"), 0);
    EXPECT_EQ(probe.messages, std::vector<Datagram>{{'y'}});
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1u);
}

TEST(ReliableLink, IsNotMisledByForgedDatagrams)
{
    std::mt19937 random(1);
    const auto below = [&](size_t end) { return random() % end; };
    // Changes something in a genuine datagram that the receiver can check.
    const auto forge = [&](Datagram datagram) {
        switch (below(6)) {
        case 0: datagram.resize(below(datagram.size())); break;
        case 1: datagram[0 + below(4)] ^= 1 + below(255); break;                // another conversation
        case 2: datagram[4] = static_cast<uint8_t>(85 + below(252)); break;     // an unknown command
        case 3: datagram[8 + below(4)] = static_cast<uint8_t>(random()); break; // another time
        case 4: datagram[14 + below(2)] ^= 1 + below(255); break;               // a number far out of order
        case 5: datagram[20 + below(4)] ^= 1 + below(255); break;               // a wrong size
        }
        return datagram;
    };

    const auto message = [](int index) {
        Datagram bytes;
        AppendLittleEndian(bytes, index);
        return bytes;
    };
    constexpr int kMessages = 10000;
    Probe sender, receiver;
    for (int i = 0; i < kMessages; ++i) {
        sender.link.Send(message(i), i);
        const Datagram push = sender.sent.back();
        for (int j = 0; j < 40; ++j)
            receiver.link.Input(forge(push), i);
        receiver.link.Input(push, i);
        const Datagram answer = receiver.sent.back();
        for (int j = 0; j < 40; ++j)
            sender.link.Input(forge(answer), i);
        sender.link.Input(answer, i);
        sender.sent.clear();
        receiver.sent.clear();
    }
    ASSERT_EQ(receiver.messages.size(), size_t{kMessages});
    for (int i = 0; i < kMessages; ++i)
        EXPECT_EQ(receiver.messages[i], message(i));
}
