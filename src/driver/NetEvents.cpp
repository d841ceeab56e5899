/*
 * Decides which message ids each network path may deliver, and implements the locked queue that
 * carries events between threads.
 */
#include "driver/NetEvents.h"

#include <algorithm>

namespace drevan {

bool IsAcceptedFrom(NetPath path, int id)
{
    switch (id) {
    case Protocal::Connect:
    case Protocal::Exception:
    case Protocal::Disconnect:
    case Protocal::Message:
    case Protocal::ReconnectBG: return false; // the program's own events
    case Protocal::Continue:
    case Protocal::UdpToken:
    case Protocal::UdpClose: return path == NetPath::Tcp;
    case Protocal::Ping:
    case Protocal::AuthUdp: return true;
    // Any other id, such as RemoteInput, is accepted over TCP and the reliable link, but not from
    // a lone datagram.
    default: return path != NetPath::Datagram;
    }
}

void NetEventQueue::Add(int id, ByteBuffer buffer, int connection)
{
    std::lock_guard lock(mutex);
    events.push_back({id, std::move(buffer), connection});
}

std::optional<NetEvent> NetEventQueue::Take()
{
    std::lock_guard lock(mutex);
    if (events.empty()) return {};
    NetEvent event = std::move(events.front());
    events.pop_front();
    return event;
}

size_t NetEventQueue::Size() const
{
    std::lock_guard lock(mutex);
    return events.size();
}

bool NetEventQueue::IsFull(int connection) const
{
    std::lock_guard lock(mutex);
    // Only this connection's waiting events count, so 1000 from one connection don't make another
    // one full.
    return std::ranges::count(events, connection, &NetEvent::connection) >= kFull;
}

} // namespace drevan
