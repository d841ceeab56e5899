#include "driver/NetMessageCommand.h"

#include "driver/NetEvents.h"
#include "script/ScriptHost.h"
#include "script/State.h"

namespace drevan {

void NetMessageCommand::Execute(const engine::Message& message)
{
    const auto* event = std::any_cast<NetEvent>(&message.body);
    if (!event) return;
    switch (event->id) {
    case Protocal::RemoteInput:
    case Protocal::Continue:
    case Protocal::StateVerify:
    case Protocal::RelayLost: return; // no match is played over the network yet
    default:
        if (auto* host = script::ScriptHost::Current())
            if (auto* state = host->GetState()) state->Call("Network.OnSocket", event->id, event->buffer);
    }
}

} // namespace drevan
