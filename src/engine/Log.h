#pragma once

#include <fmt/core.h>

#include <exception>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace drevan::engine {

/// The name of a type as sources write it.
std::string TypeName(const std::type_info& type);

enum class LogLevel { Info, Warning, Error };
/// What listeners take a line for.
enum class LogKind { Info, Warning, Error, Exception };

/// The one log of the process. Any thread may write; lines appear whole and in order.
class Log {
public:
    /// Lines below it aren't printed. Set when the program starts.
    static inline LogLevel least = LogLevel::Info;

    /// A line that repeats the one before it, but for its stamp, is counted; only its 10th, 100th and so on are
    /// written.
    static void Write(LogLevel level, std::string_view text, std::string_view stamp = {});

    template <class... Args>
    static void Info(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Warning(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Error(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
    }
    /// What the log service shall learn, which hears only of errors: it gets one, and whoever plays sees none.
    template <class... Args>
    static void Report(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Info, LogKind::Error, fmt::format(format, std::forward<Args>(args)...));
    }
    /// An error line: what was going on, and what the exception says; the one that was caught just now if none is
    /// given.
    static void Exception(std::string_view where, const std::exception_ptr& exception = std::current_exception());

private:
    static void Write(LogLevel level, LogKind kind, std::string_view text, std::string_view stamp = {});
};

/// While it lives, lines are kept here instead of being printed. Captures nest; the newest one gets the lines.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    struct Line {
        LogLevel level;
        std::string text;
    };
    std::vector<Line> Lines() const;
    size_t Count(LogLevel level) const;
    bool Contains(std::string_view part) const;
    void Clear();

private:
    friend class Log;
    LogCapture* outer;
    std::vector<Line> lines;
};

} // namespace drevan::engine
