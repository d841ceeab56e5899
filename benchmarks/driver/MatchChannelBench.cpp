/*
 * Measures messages over UDP on the loopback interface, against a Peer that answers on its own
 * thread. PlainEcho uses bare sockets and gives the base cost; LinkEcho and LinkThroughput send
 * through a Channel, whose client talks to a ReliableLink in the peer. Real time is reported,
 * since part of the work happens on threads other than the measuring one.
 */
#include "driver/KcpUdpClient.h"
#include "driver/NetEvents.h"
#include "driver/ReliableLink.h"
#include "driver/SocketThread.h"
#include "engine/Engine.h"

#include <benchmark/benchmark.h>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>

using namespace drevan;
using Clock = std::chrono::steady_clock;
using Bytes = std::vector<uint8_t>;

namespace {

constexpr uint32_t kConv = 1; ///< the number of the conversation
// Parentheses matter: braces would make two bytes, 12 and 105, instead of twelve.
const Bytes kInput(12, 105);  // as long as the input that a match sends every frame

int OpenSocket(int port = 0)
{
    const int handle = socket(AF_INET, SOCK_DGRAM, 0);
    // A receive gives up after 10 ms. Peer::Run relies on this to notice done and to update its
    // link while nothing arrives.
    const timeval limit{0, 10000};
    setsockopt(handle, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
    sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}};
    // A client socket is tied to the given port, so plain send and recv work on it. Otherwise port
    // 0 lets the system pick a free one, which Peer::Port reads back.
    if (port)
        connect(handle, reinterpret_cast<sockaddr*>(&address), sizeof address);
    else
        bind(handle, reinterpret_cast<sockaddr*>(&address), sizeof address);
    return handle;
}

/// The other end of the line, on a thread of its own.
class Peer {
public:
    enum class Task { ReturnDatagrams, ReturnMessages, CountMessages };
    explicit Peer(Task task) : handle(OpenSocket()), thread([this, task] { Run(task); }) {}
    ~Peer()
    {
        // The thread uses the handle until it is joined, so closing comes last.
        done = true;
        thread.join();
        close(handle);
    }
    int Port() const
    {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        getsockname(handle, reinterpret_cast<sockaddr*>(&address), &size);
        return ntohs(address.sin_port);
    }

    std::atomic<int64_t> messagesArrived = 0;

private:
    void Run(Task task)
    {
        sockaddr_in client{};
        std::vector<Bytes> arrived;
        const auto send = [&](ReliableLink::Bytes bytes) {
            sendto(handle, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&client), sizeof client);
        };
        // Messages are only collected here and go back after Input has returned, so Send is never
        // called from inside this callback.
        ReliableLink link(kConv, send, [&](auto bytes) {
            if (task == Task::ReturnMessages) arrived.emplace_back(bytes.begin(), bytes.end());
            ++messagesArrived;
        });

        Bytes buffer(65536);
        while (!done) {
            socklen_t size = sizeof client;
            const ssize_t count =
                recvfrom(handle, buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&client), &size);
            // A timeout returns -1, which as a size would be huge; it becomes an empty datagram.
            const ReliableLink::Bytes datagram(buffer.data(), std::max<ssize_t>(count, 0));
            if (task == Task::ReturnDatagrams) {
                if (count > 0) send(datagram);
                continue;
            }
            const auto now = static_cast<uint32_t>(Clock::now().time_since_epoch() / std::chrono::milliseconds(1));
            // The first 8 bytes are the numbers of the conversation and the client.
            if (count > 8) link.Input(datagram.subspan(8), now);
            for (const Bytes& message : std::exchange(arrived, {}))
                link.Send(message, now);
            link.Update(now);
        }
    }

    const int handle;
    std::atomic<bool> done = false;
    // Declared last, so that the handle and done are initialised before Run starts to use them.
    std::thread thread;
};

struct Channel {
    explicit Channel(Peer::Task task) : peer(task)
    {
        client.Connect("127.0.0.1", peer.Port());
        client.SetConv(kConv);
        client.StartLink();
    }
    void Frame()
    {
        const auto now = Clock::now();
        engine.Frame(std::chrono::duration<float>(now - std::exchange(last, now)).count());
        client.Update(0);
    }

    Peer peer;
    engine::Engine engine;
    Clock::time_point last = Clock::now();
    NetEventQueue events;
    SocketThread thread;
    // Comes after the objects it is given, so it is built after them and destroyed before them.
    KcpUdpClient client{thread, events, engine.clock};
};

void PlainEcho(benchmark::State& state)
{
    Peer peer(Peer::Task::ReturnDatagrams);
    const int handle = OpenSocket(peer.Port());
    Bytes buffer(100);
    for (auto _ : state) {
        send(handle, kInput.data(), kInput.size(), 0);
        benchmark::DoNotOptimize(recv(handle, buffer.data(), buffer.size(), 0));
    }
    close(handle);
}
BENCHMARK(PlainEcho)->UseRealTime();

/// The round trip of a message to the peer and back into the event queue.
void LinkEcho(benchmark::State& state)
{
    Channel channel(Peer::Task::ReturnMessages);
    for (auto _ : state) {
        channel.client.Send(kInput);
        // Frame is not called here, so the echo has to reach the queue by way of the socket
        // thread.
        while (!channel.events.Take()) {
        }
    }
}
BENCHMARK(LinkEcho)->UseRealTime();

/// Sends as many messages as the peer can take.
void LinkThroughput(benchmark::State& state)
{
    Channel channel(Peer::Task::CountMessages);
    int64_t sent = 0;
    for (auto _ : state) {
        channel.client.Send(kInput);
        ++sent;
        // Holds the sender back while more than kWindow messages are on their way; Frame keeps the
        // client updated meanwhile.
        while (sent - channel.peer.messagesArrived > ReliableLink::kWindow)
            channel.Frame();
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(LinkThroughput)->UseRealTime();

} // namespace
