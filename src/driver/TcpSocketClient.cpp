/*
 * Carries one TCP connection for the game and turns what happens on it into queued events.
 * Connect, Send and Close hand their work to the socket thread, where a Connection looks up the
 * host, connects, and then reads and writes frames until it is closed or lost. Pending callbacks
 * share ownership of the Connection, so it outlives the client's pointer, and they check `closed`
 * before they act.
 */
#include "driver/TcpSocketClient.h"

#include "driver/FrameReader.h"
#include "driver/NetEvents.h"
#include "driver/SocketThread.h"
#include "math/GameLog.h"

#include <asio/connect.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>

#include <netinet/tcp.h>

#include <array>
#include <atomic>
#include <deque>

namespace drevan {

using asio::ip::tcp;
using Error = asio::error_code;

namespace {
constexpr std::chrono::milliseconds kRest{10}; ///< pause in reading while the event queue is full
}

/// One connection, from the look-up of its server to its end. It runs on the socket thread.
class TcpSocketClient::Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(SocketThread& thread, NetEventQueue& events, int number, bool background,
               std::chrono::milliseconds timeout)
        : events(events), number(number), background(background), timeout(timeout), resolver(thread.Context()),
          socket(thread.Context()), timer(thread.Context())
    {
    }

    void Resolve(const std::string& host, int port)
    {
        // The cast keeps the low 16 bits, so a port outside 0 to 65535 comes back changed: 65536
        // becomes 0.
        if (port != static_cast<uint16_t>(port)) return Connect(asio::error::invalid_argument, {});
        // One deadline covers look-up and connecting together: 9 s with the default timeout of
        // 4500 ms.
        After(2 * timeout, [](Connection& self) {
            if (!self.connected) self.OnConnected(asio::error::timed_out); // it may have succeeded just now
        });
        resolver.async_resolve(host, std::to_string(port),
                               [self = shared_from_this()](Error error, tcp::resolver::results_type addresses) {
                                   self->Connect(error, addresses);
                               });
    }

    void Write(std::vector<uint8_t> frame)
    {
        frames.push_back(std::move(frame));
        // With more than one frame, a write is already under way and OnWritten gets to this one in
        // its turn. Two writes at once could mix their bytes.
        if (frames.size() == 1) WriteNext();
    }

    void Close()
    {
        // Cancelled operations still run their callbacks later, which find `closed` set and do
        // nothing.
        connected = false;
        closed = true;
        Error ignored;
        socket.close(ignored);
        resolver.cancel();
        timer.cancel();
    }

    std::string address; ///< of the server, once connected
    std::atomic<bool> connected = false;
    std::atomic<bool> hasReceived = false;
    std::atomic<bool> closed = false;

private:
    void Connect(Error error, const tcp::resolver::results_type& addresses)
    {
        if (closed) return;
        // Closing comes before the report, so whoever handles the event already finds IsClosed
        // true.
        if (error) Close();
        if (error == asio::error::host_not_found || error == asio::error::no_data) {
            GameLog::Error("host invalid");
        } else if (error) {
            GameLog::Error("{0}", error.message());
            Report(Protocal::ConnectFailed);
        } else {
            asio::async_connect(socket, addresses,
                                [self = shared_from_this()](Error error, const tcp::endpoint& server) {
                                    // Address() reads this on another thread, but only once it has
                                    // seen `connected`, which OnConnected sets afterwards.
                                    if (!error) self->address = server.address().to_string();
                                    if (!self->closed) self->OnConnected(error);
                                });
        }
    }

    void OnConnected(Error error)
    {
        if (error) {
            Close();
            return Report(Protocal::Exception);
        }
        // Ends the deadline set by Resolve; from now on the same timer serves the pauses in Read.
        timer.cancel();
        socket.set_option(tcp::no_delay(true), error);
        SetTimeouts();
        connected = true;
        Report(background ? Protocal::ReconnectBG : Protocal::Connect);
        Read();
    }

    /// Sets the timeouts that detect a dead server; by default the system would wait for a quarter of an hour.
    void SetTimeouts()
    {
        // The user timeout is in milliseconds, the keep-alive times in seconds. An idle server is
        // probed after 2 s and then every second; if it stays silent, the user timeout decides
        // when the connection fails.
        const auto set = [this](int level, int option, int value) {
            setsockopt(socket.native_handle(), level, option, &value, sizeof value);
        };
        set(IPPROTO_TCP, TCP_USER_TIMEOUT, static_cast<int>(timeout.count()));
        set(SOL_SOCKET, SO_KEEPALIVE, 1); // probes a silent server
        set(IPPROTO_TCP, TCP_KEEPIDLE, 2);
        set(IPPROTO_TCP, TCP_KEEPINTVL, 1);
    }

    void Read()
    {
        // While nothing is read, the system's receive buffer fills up and TCP makes the server
        // wait, so a slow consumer holds back the sender.
        if (events.IsFull(number)) return After(kRest, [](Connection& self) { self.Read(); });
        socket.async_read_some(asio::buffer(readBuffer), [self = shared_from_this()](Error error, size_t size) {
            if (!self->closed) self->OnRead(error, size);
        });
    }

    void OnRead(Error error, size_t size)
    {
        if (error == asio::error::eof) return OnLost(Protocal::Disconnect, "bytesRead < 1");
        if (error) return OnLost(Protocal::Exception, error.message());
        reader.Append(std::span(readBuffer).first(size));
        while (auto payload = reader.Next()) {
            if (payload->empty()) { // the server announces that it will close the connection
                // Reading still goes on, so that the actual end is noticed; OnLost then reports
                // ConnectionClosed alone.
                reportLoss = false;
                break;
            }
            hasReceived = true;
            Report(Protocal::Message, ByteBuffer(std::move(*payload)));
        }
        Read();
    }

    void WriteNext()
    {
        // The buffer only refers to the frame's bytes, so the frame must stay in place until
        // OnWritten removes it. Adding to the end of a deque doesn't move it.
        asio::async_write(socket, asio::buffer(frames.front()), [self = shared_from_this()](Error error, size_t) {
            if (!self->closed) self->OnWritten(error);
        });
    }

    void OnWritten(Error error)
    {
        frames.pop_front();
        if (error) {
            GameLog::Error("OnWrite--->>>{0}", error.message());
            frames.clear(); // the frame may be half written; nothing that follows it could be understood
        }
        if (!frames.empty()) WriteNext();
    }

    // An unannounced end adds two events: ConnectionClosed, then `kind`, whose buffer repeats the
    // kind as a short.
    void OnLost(Protocal::Id kind, const std::string& reason)
    {
        Close();
        Report(Protocal::ConnectionClosed);
        if (!reportLoss) return;
        GameLog::Error("Connection was closed by the server:>{0} Distype:>{1}", reason,
                       kind == Protocal::Disconnect ? "Disconnect" : "Exception");
        ByteBuffer buffer;
        buffer.WriteShort(kind);
        Report(kind, std::move(buffer));
    }

    void After(std::chrono::milliseconds time, void (*action)(Connection&))
    {
        // Setting a new time cancels an earlier wait, whose callback then gets an error and skips
        // its action.
        timer.expires_after(time);
        timer.async_wait([self = shared_from_this(), action](Error error) {
            if (!error && !self->closed) action(*self);
        });
    }

    void Report(Protocal::Id id, ByteBuffer buffer = {}) { events.Add(id, std::move(buffer), number); }

    NetEventQueue& events;
    const int number;
    const bool background;
    const std::chrono::milliseconds timeout;
    tcp::resolver resolver;
    tcp::socket socket;
    asio::steady_timer timer;
    bool reportLoss = true;
    std::array<uint8_t, 8192> readBuffer;
    FrameReader reader;
    std::deque<std::vector<uint8_t>> frames; ///< to be written; the first is under way
};

void TcpSocketClient::Connect(const std::string& host, int port, bool background)
{
    Close();
    number = events.NewConnection();
    // Each connection has an object of its own, so late callbacks of the earlier one meet their
    // own `closed` flag and can't disturb this one.
    connection = std::make_shared<Connection>(thread, events, number, background, timeout);
    asio::post(thread.Context(), [connection = connection, host, port] { connection->Resolve(host, port); });
}

void TcpSocketClient::Send(std::span<const uint8_t> payload)
{
    if (!IsConnected()) return GameLog::Error("client.connected----->>false");
    if (payload.empty() || payload.size() > FrameReader::kMaxPayload)
        return GameLog::Error("a message of {0} bytes can't be sent", payload.size());
    // The payload's length goes first, in two bytes with the high one in front: 300 bytes give 1
    // and 44.
    std::vector<uint8_t> frame{static_cast<uint8_t>(payload.size() >> 8), static_cast<uint8_t>(payload.size())};
    frame.insert(frame.end(), payload.begin(), payload.end());
    asio::post(thread.Context(),
               [connection = connection, frame = std::move(frame)]() mutable { connection->Write(std::move(frame)); });
}

void TcpSocketClient::Close()
{
    // Moving the pointer out makes IsClosed true at once, although the socket closes later on its
    // own thread. Frames that are still waiting then are dropped.
    if (connection) asio::post(thread.Context(), [connection = std::move(connection)] { connection->Close(); });
}

std::string TcpSocketClient::Address() const { return IsConnected() ? connection->address : ""; }

bool TcpSocketClient::IsConnected() const { return connection && connection->connected; }

bool TcpSocketClient::IsClosed() const { return !connection || connection->closed; }

bool TcpSocketClient::HasReceived() const { return connection && connection->hasReceived; }

} // namespace drevan
