#pragma once

#include "driver/KcpUdpClient.h"
#include "driver/NetEvents.h"
#include "driver/PooledByteBuffer.h"
#include "driver/SocketThread.h"
#include "driver/TcpSocketClient.h"
#include "engine/Component.h"
#include "engine/DesCipher.h"
#include "engine/Timers.h"

#include <functional>

namespace drevan {

namespace script {
class Value;
}

/// What the network asks of the layers above it. What isn't set does nothing.
struct NetworkHooks {
    std::function<bool()> netAvailable = [] { return true; };
    std::function<void(const std::string&)> showTips = [](const std::string&) {};
    std::function<void()> onDisconnected = [] {}; ///< the connection to the login or game server is lost
    std::function<void()> stopHeartBeat = [] {};
    std::function<void()> closeWait = [] {};   ///< nobody waits for a connection any more
    std::function<void()> showNothing = [] {}; ///< the same for all that the user may be waiting for
};

/// Owns the application's two connections: over TCP to the login or game server, with which the scripts talk, and the
/// channel to the match relay. What arrives on any thread waits in one queue for the main thread. That handles what
/// concerns the connections and sends all else on as the facade message "DispatchMessage", whose body is a NetEvent.
class NetworkManager : public engine::Component {
public:
    enum class ServerType { kLoginServer, kGameServer };

    NetworkManager();

    void OnInit();
    void Unload();

    /// Calls a function of the scripts' module "Network".
    std::vector<script::Value> CallMethod(const std::string& function, const std::vector<script::Value>& arguments);

    /// Any thread may call it.
    static void AddEvent(int id, ByteBuffer data);

    /// The match driver's call, made while the simulation stands still: during a match its messages come up only here.
    void Process();
    /// The match driver says when there is a match.
    void SetMatchRunning(bool running);

    bool IsConnected() const { return socket.IsConnected(); }
    /// Neither connected nor about to be.
    bool IsClosed() const { return socket.IsClosed(); }
    void SendConnectLoginServer(const std::string& host, int port);
    void SendConnectTo(const std::string& host, int port, bool background);
    /// From now on the messages of the TCP connection are encrypted.
    void BeginEncrypt(const std::vector<uint8_t>& key, int64_t length);
    void SendMessage(const ByteBuffer& message);

    void SendUdpConnectTo(const std::string& host, int port);
    void SendUdpMessage(ByteBuffer& message);
    /// Goes encrypted over TCP as long as the relay hasn't accepted the client.
    void SendUdpMessage(PooledByteBuffer message);
    /// Asks the relay to accept the client, every second until it answers. One that is silent for ten seconds counts as
    /// a server that isn't there, unless the match can go over TCP.
    void AuthUdp();
    /// The relay has accepted the client.
    bool HasMatchChannel() const { return udpSocket && udpSocket->AuthState() == UdpAuthState::Success; }
    /// To the relay and back, in ms; 0 as long as it isn't known.
    int32_t MatchPing() const { return udpSocket ? udpSocket->RoundTrip() : 0; }

    /// Asks the server for a pong, again every 30 seconds.
    void SendPing();
    void ResetConnCount() { reconnectCount = 0; }
    void ResetConnection();

    NetworkHooks hooks;
    bool Logout = false;    ///< the scripts have logged out, so they don't want a lost connection back
    int reconnectCount = 0; ///< the scripts count their attempts here
    static inline float Ping = 0;

protected:
    void OnFrame() override { DrainEvents(!matchRunning); }
    void OnDestroy() override;

private:
    void DrainEvents(bool forMatchToo);
    bool IsCurrent(const NetEvent& event) const;
    std::optional<NetEvent> ReadFrame(ByteBuffer frame);
    void TakeServerIndex(const std::vector<uint8_t>& message);
    void Handle(NetEvent event);
    void Dispatch(NetEvent event);
    void OnConnectionLost();
    void OnPong(ByteBuffer& body);
    void OnAuthReply(ByteBuffer& body);
    void OnUdpToken(ByteBuffer& body);
    void SendOverTcp(std::vector<uint8_t> message);
    float SecondsSinceStart() const;

    SocketThread sockets;
    TcpSocketClient socket;
    std::unique_ptr<KcpUdpClient> udpSocket;
    int matchChannel = 0; ///< its number, also when it has been closed: what it has brought still counts
    std::optional<engine::DesCipher> cipher;
    ServerType serverType = ServerType::kLoginServer;
    uint16_t serverIndex = 0; ///< number of the last message from the game server
    bool matchRunning = false;
    std::vector<NetEvent> matchMessages; ///< wait for the match driver's call
    engine::Timer pingTimer;
    engine::Timer authTimer;
    int questions = 0; ///< that the relay hasn't answered
};

} // namespace drevan
