/*
 * Collects errors and exceptions from the log and passes them to Telemetry once per frame. The
 * listener that OnEnable creates adds lines to a queue, from whichever thread logs them, and
 * OnFrame empties it; the queue's mutex guards both sides.
 */
#include "app/telemetry/HandleLog.h"

#include "app/MainManager.h"
#include "app/telemetry/Telemetry.h"
#include "driver/NetworkManager.h"

#include <deque>
#include <mutex>

namespace drevan {

using engine::LogKind;

struct HandleLog::Queue {
    struct Line {
        std::string text, trace;
        bool operator==(const Line&) const = default;
    };
    static constexpr size_t kMax = 100; ///< lines for each frame; any others are dropped

    void Add(LogKind kind, Line line)
    {
        if (kind != LogKind::Error && kind != LogKind::Exception) return;
        const std::lock_guard lock(mutex);
        Line& last = kind == LogKind::Error ? lastError : lastException;
        // Text and trace both count, and each kind has its own last line: the errors A, A, B, A
        // are kept as A, B, A, even if an exception comes between the first two.
        if (line == last) return;
        last = line;
        if (lines.size() < kMax) lines.emplace_back(kind, std::move(line));
    }

    std::mutex mutex;
    std::deque<std::pair<LogKind, Line>> lines;
    Line lastError, lastException;
};

HandleLog::HandleLog() : queue(std::make_shared<Queue>()) {}
HandleLog::~HandleLog() = default;

void HandleLog::SendLogToServer(const std::string& message, int type) const
{
    constexpr uint16_t kLogMessage = 65444;
    if (!MainManager::Instance()->ConnectGameServerSuc) return;
    ByteBuffer log;
    log.WriteShort(kLogMessage);
    log.WriteInt(type);
    log.WriteString(message);
    NetManager()->SendMessage(log);
}

void HandleLog::OnEnable()
{
    // The listener shares ownership of the queue and doesn't capture this, so the queue exists as
    // long as the listener's function does.
    listener.emplace([queue = queue](LogKind kind, std::string_view text, std::string_view trace) {
        queue->Add(kind, {std::string(text), std::string(trace)});
    });
}

void HandleLog::OnFrame()
{
    std::deque<std::pair<LogKind, Queue::Line>> lines;
    {
        const std::lock_guard lock(queue->mutex);
        // The lines are reported after unlocking: an error logged meanwhile by this thread would
        // otherwise lock the mutex twice.
        lines.swap(queue->lines);
    }
    for (const auto& [kind, line] : lines)
        MainManager::Instance()->telemetry->HandleLog(line.text, line.trace,
                                                      kind == LogKind::Error ? "Error" : "Exception");
}

} // namespace drevan
