/*
 * Passes each line first to the newest listener, then either to the newest capture or to the
 * console. One mutex guards the capture, the listener and the counters for repeated lines, while
 * callbacks run without it. Captures form a chain through `outer`, so they have to be destroyed in
 * the reverse order of their creation.
 */
#include "engine/Log.h"

#include "engine/LogListener.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <mutex>

namespace drevan::engine {

namespace {
std::mutex mutex;
LogCapture* capture = nullptr;

size_t lastLine = 0;     ///< hash of the last line
int64_t repeated = 0;    ///< how often the last line came in a row
int64_t nextWritten = 1; ///< the occurrence of this line that is printed next

std::shared_ptr<const LogListener::Callback> listener;

void NotifyListener(LogKind kind, std::string_view text)
{
    constexpr std::string_view kTrace = "\nstack traceback:\n";
    std::shared_ptr<const LogListener::Callback> callback;
    {
        std::lock_guard lock(mutex);
        // The copied pointer keeps the function alive during the call, even if its listener is
        // destroyed meanwhile.
        callback = listener;
    }
    if (!callback) return;
    // Without a trace, both positions are the text's end and the trace is empty. For "boom\nstack
    // traceback:\nmain" they are 4 and 22, which gives "boom" and "main".
    const size_t end = std::min(text.find(kTrace), text.size());
    const size_t trace = std::min(end + kTrace.size(), text.size());
    (*callback)(kind, text.substr(0, end), text.substr(trace));
}
} // namespace

std::string TypeName(const std::type_info& type)
{
    // The demangled name is allocated with malloc and so needs free; if demangling fails, the raw
    // name is returned.
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                           &std::free);
    return name ? name.get() : type.name();
}

void Log::Write(LogLevel level, std::string_view text, std::string_view stamp)
{
    // The cast works because LogKind starts with the same three values as LogLevel.
    Write(level, LogKind(level), text, stamp);
}

void Log::Write(LogLevel level, LogKind kind, std::string_view text, std::string_view stamp)
{
    NotifyListener(kind, text);
    std::lock_guard lock(mutex);
    // A capture also gets lines below minLevel and every repetition, and leaves the counters
    // alone.
    if (capture) {
        capture->lines.push_back({level, fmt::format("{}{}", stamp, text)});
        return;
    }
    if (level < minLevel) return;
    if (const size_t hash = std::hash<std::string_view>()(text); hash != lastLine) {
        lastLine = hash;
        repeated = 0;
        nextWritten = 1;
    }
    // The first occurrence is printed and sets the limit to 10, so 2 to 9 are dropped and the 10th
    // appears with "(10 times)".
    if (++repeated < nextWritten) return;
    nextWritten *= 10;
    static constexpr const char* kPrefixes[] = {"", "warning: ", "error: "};
    const std::string count = repeated > 1 ? fmt::format(" ({} times)", repeated) : "";
    const std::string line = fmt::format("{}{}{}{}\n", kPrefixes[static_cast<int>(level)], stamp, text, count);
    std::FILE* const out = level == LogLevel::Info ? stdout : stderr;
    std::fwrite(line.data(), 1, line.size(), out); // errors don't matter: a full disk is no reason to fail
    std::fflush(out);
}

void Log::Exception(std::string_view where, const std::exception_ptr& exception)
{
    std::string what = "unknown exception";
    try {
        std::rethrow_exception(exception);
    } catch (const std::exception& error) {
        what = error.what();
    } catch (...) {
    }
    Write(LogLevel::Error, LogKind::Exception, fmt::format("{}: {}", where, what));
}

LogListener::LogListener(Callback function) : callback(std::make_shared<const Callback>(std::move(function)))
{
    std::lock_guard lock(mutex);
    listener = callback;
}

LogListener::~LogListener()
{
    std::lock_guard lock(mutex);
    // A newer listener may have taken the place, which then must stay.
    if (listener == callback) listener = nullptr;
}

LogCapture::LogCapture()
{
    std::lock_guard lock(mutex);
    outer = capture;
    capture = this;
}

LogCapture::~LogCapture()
{
    std::lock_guard lock(mutex);
    capture = outer;
}

std::vector<LogCapture::Line> LogCapture::Lines() const
{
    std::lock_guard lock(mutex);
    return lines;
}

size_t LogCapture::Count(LogLevel level) const
{
    std::lock_guard lock(mutex);
    return std::count_if(lines.begin(), lines.end(), [&](const Line& line) { return line.level == level; });
}

bool LogCapture::Contains(std::string_view part) const
{
    std::lock_guard lock(mutex);
    return std::any_of(lines.begin(), lines.end(),
                       [&](const Line& line) { return line.text.find(part) != std::string::npos; });
}

void LogCapture::Clear()
{
    std::lock_guard lock(mutex);
    lines.clear();
}

} // namespace drevan::engine
