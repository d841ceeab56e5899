#pragma once

#include "engine/LogListener.h"
#include "services/Base.h"

#include <memory>
#include <optional>
#include <string>

namespace drevan {

/// Forwards the log's errors and exceptions to Telemetry, without immediate repetitions.
class HandleLog : public Base {
public:
    HandleLog();
    ~HandleLog() override;

    /// Sends a message to the game server, if the user is connected to it.
    void SendLogToServer(const std::string& message, int type) const;

protected:
    void OnEnable() override;
    void OnDisable() override { listener.reset(); }
    void OnFrame() override;

private:
    struct Queue;
    const std::shared_ptr<Queue> queue; ///< filled by any thread and emptied by the main thread
    std::optional<engine::LogListener> listener;
};

} // namespace drevan
