/*
 * Runs the TCP and relay connections from the main thread. Both sockets report into one queue,
 * which DrainEvents empties: it skips events of replaced connections, decrypts and checks raw TCP
 * frames, and passes the result to Handle. Handle deals with connection events itself and
 * dispatches the rest through the facade. While a match runs, OnFrame sets match messages aside,
 * and Process delivers them between ticks. A relay is set up by OnUdpToken, asked by AuthUdp until
 * OnAuthReply settles the state, and used for match messages only after success.
 */
#include "driver/NetworkManager.h"

#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/LittleEndian.h"
#include "engine/Log.h"
#include "math/GameLog.h"
#include "script/ScriptHost.h"
#include "script/Value.h"

namespace drevan {

using engine::AppendLittleEndian;
using engine::ReadLittleEndian;

namespace {

constexpr double kPingInterval = 30;
constexpr double kAuthInterval = 1;
constexpr int kMaxRequests = 10;

// Kept outside the class because the static AddEvent has no instance to reach it through.
NetEventQueue mEvents;

// These ids end in calls on the match, so during a match they are held back until Process.
bool IsForMatch(int id)
{
    return id == Protocal::RemoteInput || id == Protocal::Continue || id == Protocal::StateVerify ||
           id == Protocal::RelayLost;
}

} // namespace

NetworkManager::NetworkManager() : socket(sockets, mEvents) {}

void NetworkManager::OnDestroy() { engine::Log::Info("~NetworkManager was destroy"); }

void NetworkManager::OnInit() { CallMethod("Start", {}); }
void NetworkManager::Unload() { CallMethod("Unload", {}); }

std::vector<script::Value> NetworkManager::CallMethod(const std::string& function,
                                                      const std::vector<script::Value>& arguments)
{
    return script::ScriptHost::Call("Network." + function, arguments);
}

void NetworkManager::AddEvent(int id, ByteBuffer data) { mEvents.Add(id, std::move(data)); }

void NetworkManager::SetMatchRunning(bool running)
{
    matchRunning = running;
    // Messages set aside for one match must not reach the next.
    matchMessages.clear();
}

void NetworkManager::Process()
{
    // The exchange empties the member first, so a handler that clears or refills matchMessages
    // can't disturb this loop. Connections are checked again because they may have been replaced
    // while the messages waited.
    for (NetEvent& event : std::exchange(matchMessages, {}))
        if (IsCurrent(event)) Handle(std::move(event));
    DrainEvents(true);
}

/// Returns whether an event still counts. Those of a connection that has been replaced don't.
bool NetworkManager::IsCurrent(const NetEvent& event) const
{
    // Connection 0 marks events that belong to no connection, such as those from AddEvent.
    return event.connection == 0 || event.connection == socket.Number() || event.connection == matchChannel;
}

void NetworkManager::DrainEvents(bool forMatchToo)
{
    // Events that arrive in the meantime wait for the next frame; otherwise this might never end.
    for (size_t waiting = mEvents.Size(); waiting > 0; --waiting) {
        std::optional<NetEvent> event = mEvents.Take();
        if (!event || !IsCurrent(*event)) continue;
        // The check for the current connection has to come before this, because ReadFrame returns
        // an event with connection 0, which would pass it.
        if (event->id == Protocal::Message) event = ReadFrame(std::move(event->buffer));
        if (!event) continue;
        if (IsForMatch(event->id) && !forMatchToo)
            matchMessages.push_back(std::move(*event));
        else
            Handle(std::move(*event));
    }
    if (udpSocket) udpSocket->Update(SecondsSinceStart());
}

/// Returns the message in a frame of the TCP connection, or nothing if the frame is invalid.
std::optional<NetEvent> NetworkManager::ReadFrame(ByteBuffer frame)
{
    if (cipher) {
        auto plain = cipher->Decrypt(frame.ToBytes());
        if (!plain) {
            GameLog::Error("a message of {0} bytes from the server can't be decrypted", frame.ToBytes().size());
            return {};
        }
        // The number is at the end of the decrypted text, so it has to be read before the buffer
        // takes the bytes over.
        if (serverType == ServerType::kGameServer) ReadServerIndex(*plain);
        frame = ByteBuffer(std::move(*plain));
    }
    const int id = frame.ReadShort();
    // The path check also drops ids such as 101 to 104, which stand for the program's own events
    // and must not come in as messages.
    if (frame.HasReadPastEnd() || !IsAcceptedFrom(NetPath::Tcp, id)) {
        GameLog::Error("dropped an invalid message of {0} bytes from the server", frame.ToBytes().size());
        return {};
    }
    return NetEvent{id, std::move(frame)};
}

/// Reads the number that the game server appends to each message. A gap means that messages have been lost.
void NetworkManager::ReadServerIndex(const std::vector<uint8_t>& message)
{
    // The id and the number take two bytes each, so a shorter message can't hold both.
    if (message.size() < 4) return;
    const int last = serverIndex;
    serverIndex = ReadLittleEndian<uint16_t>(message.data() + message.size() - 2);
    // After 7, the number 8 is silent and 10 logs a gap. The sum is an int, so after 65535 it is
    // 65536 and the wrap to 0 causes no warning.
    if (serverIndex > last + 1) engine::Log::Warning("lose packet: from {0}, to {1}", last, serverIndex);
}

void NetworkManager::Handle(NetEvent event)
{
    ByteBuffer& body = event.buffer;
    switch (event.id) {
    // A first connection also resumes match loading in the scripts, then shares the steps of a
    // reconnection.
    case Protocal::Connect: script::ScriptHost::Call("Game.ResumeMatchLoading", {}); [[fallthrough]];
    case Protocal::Reconnect:
    case Protocal::ReconnectBG:
        hooks.closeWait();
        reconnectCount = 0;
        return Dispatch(std::move(event));

    case Protocal::Exception:
    case Protocal::Disconnect: return OnConnectionLost();
    case Protocal::ConnectionClosed: return hooks.onDisconnected();
    case Protocal::ConnectFailed:
        hooks.onDisconnected();
        return GetEngine().facade->SendMessageCommand("ReConnectMessage");

    case Protocal::Ping: return OnPong(body);
    case Protocal::AuthUdp: return OnAuthReply(body);
    case Protocal::UdpToken: return OnUdpToken(body);
    case Protocal::UdpClose: return udpSocket.reset();
    // The channel goes first, so HasMatchChannel is already false when the match hears of the
    // loss.
    case Protocal::RelayLost: udpSocket.reset(); return Dispatch(std::move(event));
    default: return Dispatch(std::move(event));
    }
}

void NetworkManager::Dispatch(NetEvent event)
{
    // The body has to be a NetEvent, since NetMessageCommand ignores any other type.
    GetEngine().facade->SendMessageCommand("DispatchMessage", std::move(event));
}

void NetworkManager::OnConnectionLost()
{
    hooks.showNothing();
    // Losing the login server, or any server after a logout, only hides the messages.
    if (serverType != ServerType::kGameServer || Logout) return;
    hooks.stopHeartBeat();
    // Nothing is requested if the socket is connected again by now. Otherwise, whether it has
    // received anything decides between reconnecting and a new login.
    if (!IsConnected())
        GetEngine().facade->SendMessageCommand(socket.HasReceived() ? "ReConnectMessage" : "ReLoginMessage");
}

void NetworkManager::OnPong(ByteBuffer& body)
{
    const float sentTime = body.ReadFloat();
    if (body.HasReadPastEnd()) return GameLog::Error("dropped a pong without a time stamp");
    if (udpSocket) udpSocket->RecordPong(SecondsSinceStart(), sentTime);
}

void NetworkManager::OnAuthReply(ByteBuffer& body)
{
    const bool accepted = body.ReadByte() != 0;
    if (body.HasReadPastEnd()) return GameLog::Error("dropped an incomplete answer from the match relay");
    // The request may have been repeated, and so may the answer, which must not restart a running link.
    if (!udpSocket || udpSocket->AuthState() == UdpAuthState::Success) return;
    // Either state ends the repetition in AuthUdp, which goes on only in ToAuth.
    udpSocket->SetAuthState(accepted ? UdpAuthState::Success : UdpAuthState::Failed);
    if (accepted) udpSocket->StartLink();
}

// Reads port, conv, token and host in the order of the message. The check follows all reads and
// precedes the reset, so an incomplete message leaves the present channel as it is.
void NetworkManager::OnUdpToken(ByteBuffer& body)
{
    const int port = body.ReadInt();
    const uint32_t conv = body.ReadUInt();
    const uint32_t token = body.ReadUInt();
    const std::string host = body.ReadString();
    if (body.HasReadPastEnd()) return GameLog::Error("dropped an incomplete address of a match relay");
    udpSocket.reset();                                              // ends an earlier link and its socket
    SendUdpConnectTo(host.empty() ? socket.Address() : host, port); // the relay is often the game server itself
    udpSocket->SetConv(conv);
    udpSocket->SetToken(token);
    // AuthUdp returns at once in any other state, so this has to be set before the call. The
    // cleared counter gives the new relay its full ten requests.
    udpSocket->SetAuthState(UdpAuthState::ToAuth);
    unansweredRequests = 0;
    AuthUdp();
}

// Sends one request and schedules itself again. The chain ends by itself once the socket is gone
// or its state has changed.
void NetworkManager::AuthUdp()
{
    if (!udpSocket || udpSocket->AuthState() != UdpAuthState::ToAuth) return;
    // Requests go out at 0 to 9 seconds; the eleventh call, at 10 seconds, gives up.
    if (++unansweredRequests > kMaxRequests) {
        GameLog::Error("the match relay doesn't answer");
        udpSocket->SetAuthState(UdpAuthState::Failed);
        // With a cipher, SendUdpMessage can still send match messages over TCP. Without one no
        // path is left, so this is handled like a failed connection.
        if (!cipher) Handle({Protocal::ConnectFailed, {}});
        return;
    }
    ByteBuffer request;
    request.WriteShort(Protocal::AuthUdp);
    SendUdpMessage(request);
    authTimer = GetEngine().timers.After(kAuthInterval, [this] { AuthUdp(); });
}

void NetworkManager::SendConnectLoginServer(const std::string& host, int port)
{
    // Set before ResetConnection, which decides by the server type what to reset.
    serverType = ServerType::kLoginServer;
    ResetConnection();
    if (hooks.netAvailable())
        socket.Connect(host, port, false);
    else
        hooks.showTips("The current network is unavailable, please check");
}

void NetworkManager::SendConnectTo(const std::string& host, int port, bool background)
{
    serverType = ServerType::kGameServer;
    ResetConnection();
    socket.Connect(host, port, background);
}

void NetworkManager::ResetConnection()
{
    cipher.reset();
    // For the game server only the cipher is dropped; serverIndex and reconnectCount survive a
    // reconnection.
    if (serverType != ServerType::kLoginServer) return;
    serverIndex = 0;
    reconnectCount = 0;
}

void NetworkManager::BeginEncrypt(const std::vector<uint8_t>& key, int64_t length)
{
    // Both sizes are checked: `length` is only what the caller claims, and first() needs that many
    // bytes to really be there.
    if (length < static_cast<int64_t>(engine::DesCipher::kKeySize) || key.size() < engine::DesCipher::kKeySize)
        return GameLog::Error("the encryption key is too short: {0} bytes", std::min<int64_t>(length, key.size()));
    cipher.emplace(std::span<const uint8_t>(key).first<engine::DesCipher::kKeySize>());
}

void NetworkManager::SendMessage(const ByteBuffer& message) { SendOverTcp(message.ToBytes()); }

void NetworkManager::SendOverTcp(std::vector<uint8_t> message)
{
    // Each message to the game server ends with the number of the last one received from it. It is
    // added before encryption, so the cipher covers it. An unencrypted message to the login server
    // goes without.
    if (cipher || serverType == ServerType::kGameServer) AppendLittleEndian(message, serverIndex);
    socket.Send(cipher ? cipher->Encrypt(message) : message);
}

void NetworkManager::SendUdpConnectTo(const std::string& host, int port)
{
    // An existing client is used again; OnUdpToken resets it beforehand to get a new one.
    if (!udpSocket) udpSocket = std::make_unique<KcpUdpClient>(sockets, mEvents, GetEngine().clock);
    matchChannel = udpSocket->Number();
    udpSocket->Connect(host, port);
}

void NetworkManager::SendUdpMessage(ByteBuffer& message)
{
    if (udpSocket) udpSocket->Send(message.ToBytes());
    message.Close();
}

void NetworkManager::SendUdpMessage(PooledByteBuffer message)
{
    // Before the relay has accepted the client, the message takes the TCP connection, but only if
    // that is encrypted. With neither path it is dropped without a log entry.
    if (udpSocket && udpSocket->AuthState() == UdpAuthState::Success)
        udpSocket->Send(message.ReadableBytes());
    else if (cipher)
        SendOverTcp(message.ToArray());
}

void NetworkManager::SendPing()
{
    ByteBuffer ping;
    ping.WriteShort(Protocal::Ping);
    ping.WriteFloat(SecondsSinceStart());
    SendMessage(ping);
    // Every call arranges the next one, so a single call keeps the pings going.
    pingTimer = GetEngine().timers.After(kPingInterval, [this] { SendPing(); });
}

float NetworkManager::SecondsSinceStart() const { return static_cast<float>(GetEngine().clock.RealTime()); }

} // namespace drevan
