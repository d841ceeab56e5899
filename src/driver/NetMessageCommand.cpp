#include "driver/NetMessageCommand.h"

#include "driver/NetworkManager.h"
#include "engine/Facade.h"

namespace drevan {

void NetMessageCommand::Execute(const engine::Message& message)
{
    const auto* event = std::any_cast<NetEvent>(&message.body);
    if (!event) return;
    switch (event->id) {
    case Protocal::RemoteInput:
    case Protocal::Continue:
    case Protocal::StateVerify: return; // no match is played over the network yet
    default:
        if (auto* network = engine::Facade::Instance().GetManager<NetworkManager>("NetworkManager"))
            network->CallMethod("OnSocket", {event->id, event->buffer});
    }
}

} // namespace drevan
