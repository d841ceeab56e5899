#pragma once

#include "engine/Log.h"

#include <functional>
#include <memory>
#include <string_view>

namespace drevan::engine {

/// Calls a function for each line of the log, on the thread that writes it. Only the newest listener is called. Another
/// thread may still be inside the function when the listener is destroyed, so the function has to own whatever it
/// needs.
class LogListener {
public:
    /// `scriptTrace` is the stack trace if a script has failed.
    using Callback = std::function<void(LogKind kind, std::string_view text, std::string_view scriptTrace)>;

    explicit LogListener(Callback callback);
    ~LogListener();
    LogListener(const LogListener&) = delete;
    LogListener& operator=(const LogListener&) = delete;

private:
    const std::shared_ptr<const Callback> callback;
};

} // namespace drevan::engine
