#pragma once

#include "engine/Log.h"

#include <functional>
#include <memory>
#include <string_view>

namespace drevan::engine {

/// Hears each line of the log as long as it lives, on the thread that writes it; only the newest one does. Another
/// thread may be in the middle of a call when it ends, so let the function own what it needs.
class LogListener {
public:
    /// Errors of scripts have a trace: where they stood.
    using Hear = std::function<void(LogKind kind, std::string_view text, std::string_view scriptTrace)>;

    explicit LogListener(Hear hear);
    ~LogListener();
    LogListener(const LogListener&) = delete;
    LogListener& operator=(const LogListener&) = delete;

private:
    const std::shared_ptr<const Hear> hear;
};

} // namespace drevan::engine
