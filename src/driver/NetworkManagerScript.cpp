/*
 * Makes NetworkManager available to the scripts under the name Quorvel.NetworkManager. The strings
 * are the names that scripts use, so they have to stay when a C++ member is renamed.
 */
#include "driver/NetworkManager.h"
#include "script/Class.h"

namespace drevan {

// SendUdpMessage has two overloads, so a cast selects the one for ByteBuffer; the one for
// PooledByteBuffer isn't registered. Neither are Process and SetMatchRunning, which belong to the
// match driver.
void RegisterNetworkManager(script::State& state)
{
    using Manager = NetworkManager;
    script::Class<Manager>(state, "Quorvel.NetworkManager")
        .Static("AddEvent", &Manager::AddEvent)
        .Function("OnInit", &Manager::OnInit)
        .Function("Unload", &Manager::Unload)
        .Function("CallMethod", &Manager::CallMethod)
        .Function("IsConnected", &Manager::IsConnected)
        .Function("SendConnectLoginServer", &Manager::SendConnectLoginServer)
        .Function("SendConnectTo", &Manager::SendConnectTo)
        .Function("BeginEncrypt", &Manager::BeginEncrypt)
        .Function("SendMessage", &Manager::SendMessage)
        .Function("SendUdpConnectTo", &Manager::SendUdpConnectTo)
        .Function("SendUdpMessage", static_cast<void (Manager::*)(ByteBuffer&)>(&Manager::SendUdpMessage))
        .Function("AuthUdp", &Manager::AuthUdp)
        .Function("SendPing", &Manager::SendPing)
        .Function("ResetConnCount", &Manager::ResetConnCount)
        .Function("ResetConnection", &Manager::ResetConnection)
        .Field("Logout", &Manager::Logout)
        .Field("reconnectCount", &Manager::reconnectCount)
        .StaticField("Ping", &Manager::Ping);
}

} // namespace drevan
