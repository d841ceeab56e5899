/*
 * Routes a network event by its id: match messages go to the current Launch, everything else to
 * the scripts' function Network.OnSocket.
 */
#include "driver/NetMessageCommand.h"

#include "driver/Launch.h"
#include "driver/NetEvents.h"
#include "script/ScriptHost.h"
#include "script/State.h"

namespace drevan {

void NetMessageCommand::Execute(const engine::Message& message)
{
    const auto* event = std::any_cast<NetEvent>(&message.body);
    if (!event) return;
    Launch* launch = Launch::Instance();
    switch (event->id) {
    case Protocal::RemoteInput:
        // Without a Launch the message is dropped here; it isn't offered to the scripts instead.
        if (launch) launch->OnPlayerInput(event->buffer);
        return;
    case Protocal::Continue:
        if (launch) launch->Continue();
        return;
    case Protocal::StateVerify:
    case Protocal::RelayLost:
        if (launch) launch->EndLockstep();
        return;
    default:
        if (auto* host = script::ScriptHost::Current())
            if (auto* state = host->GetState()) state->Call("Network.OnSocket", event->id, event->buffer);
    }
}

} // namespace drevan
