#include "driver/NetEvents.h"

namespace drevan {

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

} // namespace drevan
