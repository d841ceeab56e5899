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

/// Callbacks to the layers above the network. By default they do nothing.
struct NetworkHooks {
    std::function<bool()> netAvailable = [] { return true; };
    std::function<void(const std::string&)> showTips = [](const std::string&) {};
    std::function<void()> onDisconnected = [] {}; ///< the connection to the login or game server is lost
    std::function<void()> stopHeartBeat = [] {};
    std::function<void()> closeWait = [] {};   ///< hides the waiting sign
    std::function<void()> showNothing = [] {}; ///< hides all messages; if no server is needed, only the waiting sign
};

/// The owner of the application's two connections: over TCP to the login or game server, with which the scripts talk,
/// and the channel to the match relay. Messages from both wait in one queue for the main thread, which handles those
/// about the connections and forwards all others as the facade message "DispatchMessage" with a NetEvent as its body.
class NetworkManager : public engine::Component {
public:
    enum class ServerType { kLoginServer, kGameServer };

    NetworkManager();

    // Call "Start" and "Unload" in the scripts' module "Network"
    void OnInit();
    void Unload();

    /// Calls a function of the scripts' module "Network".
    std::vector<script::Value> CallMethod(const std::string& function, const std::vector<script::Value>& arguments);

    /// Adds an event to the queue. May be called on any thread.
    static void AddEvent(int id, ByteBuffer data);

    /// Handles the messages for the match. The match driver calls this between two batches of ticks; during a
    /// match they are handled nowhere else.
    void Process();
    /// Called by the match driver when a match begins and ends.
    void SetMatchRunning(bool running);

    bool IsConnected() const { return socket.IsConnected(); }
    /// True if the TCP connection is neither open nor being opened.
    bool IsClosed() const { return socket.IsClosed(); }
    void SendConnectLoginServer(const std::string& host, int port);
    /// Connects to the game server. TcpSocketClient::Connect explains `background`.
    void SendConnectTo(const std::string& host, int port, bool background);
    /// Encrypts the messages of the TCP connection from now on, with the first 8 bytes of the key. `length` is its
    /// size.
    void BeginEncrypt(const std::vector<uint8_t>& key, int64_t length);
    void SendMessage(const ByteBuffer& message);

    void SendUdpConnectTo(const std::string& host, int port);
    void SendUdpMessage(ByteBuffer& message);
    /// Sends a message to the relay, or encrypted over TCP until the relay has accepted the client.
    void SendUdpMessage(PooledByteBuffer message);
    /// Asks the relay to accept the client, every second until it answers. After ten seconds without an answer the
    /// server counts as lost, unless the match can use the TCP connection.
    void AuthUdp();
    /// True once the relay has accepted the client.
    bool HasMatchChannel() const { return udpSocket && udpSocket->AuthState() == UdpAuthState::Success; }
    /// The round-trip time to the relay in ms; 0 until it is known.
    int32_t MatchPing() const { return udpSocket ? udpSocket->RoundTrip() : 0; }

    /// Pings the server, now and every 30 seconds from now on.
    void SendPing();
    void ResetConnCount() { reconnectCount = 0; }
    /// Ends the encryption and, for the login server, resets the counters. The connection itself stays.
    void ResetConnection();

    NetworkHooks hooks;
    bool Logout = false;          ///< the scripts have logged out, so a lost connection isn't restored
    int reconnectCount = 0;       ///< attempts to reconnect, as counted by the scripts
    static inline float Ping = 0; ///< only scripts use this

protected:
    void OnFrame() override { DrainEvents(!matchRunning); }
    void OnDestroy() override;

private:
    void DrainEvents(bool forMatchToo);
    bool IsCurrent(const NetEvent& event) const;
    std::optional<NetEvent> ReadFrame(ByteBuffer frame);
    void ReadServerIndex(const std::vector<uint8_t>& message);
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
    int matchChannel = 0; ///< number of the last relay channel: its messages still count after it has been closed
    std::optional<engine::DesCipher> cipher;
    ServerType serverType = ServerType::kLoginServer;
    uint16_t serverIndex = 0; ///< number of the last message from the game server
    bool matchRunning = false;
    std::vector<NetEvent> matchMessages; ///< wait until the match driver calls Process
    engine::Timer pingTimer;
    engine::Timer authTimer;
    int unansweredRequests = 0; ///< how often AuthUdp has asked the current relay
};

} // namespace drevan
