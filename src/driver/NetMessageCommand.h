#pragma once

#include "engine/Controller.h"

namespace drevan {

/// Takes the messages that the network sends on as "DispatchMessage" to where they belong.
class NetMessageCommand : public engine::ControllerCommand {
public:
    void Execute(const engine::Message& message) override;
};

} // namespace drevan
