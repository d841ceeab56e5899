#pragma once

#include "engine/LogListener.h"
#include "services/Base.h"

#include <memory>
#include <optional>
#include <string>

namespace drevan {

/// Hands errors and exceptions of the log on to Telemetry; of one that repeats itself the first.
class HandleLog : public Base {
public:
    HandleLog();
    ~HandleLog() override;

    /// Tells the game server instead, if the user is connected to it.
    void SendLogToServer(const std::string& message, int type) const;

protected:
    void OnEnable() override;
    void OnDisable() override { listener.reset(); }
    void OnFrame() override;

private:
    struct Heard;
    const std::shared_ptr<Heard> heard; ///< by any thread, until the main one takes it
    std::optional<engine::LogListener> listener;
};

} // namespace drevan
