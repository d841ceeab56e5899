#pragma once

#include "engine/Controller.h"

namespace drevan {

/// The command behind "DispatchMessage": passes a network message on to the match or to the scripts.
class NetMessageCommand : public engine::ControllerCommand {
public:
    void Execute(const engine::Message& message) override;
};

} // namespace drevan
