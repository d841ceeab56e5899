#pragma once

#include <fmt/core.h>

#include <exception>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace drevan::engine {

/// Returns the name of a type as it is written in the sources.
std::string TypeName(const std::type_info& type);

enum class LogLevel { Info, Warning, Error };
/// The kind of a line, as a LogListener gets it.
enum class LogKind { Info, Warning, Error, Exception };

/// The one log of the process. Any thread may write; lines appear whole and in order.
class Log {
public:
    /// The lowest level that is printed. Set when the program starts.
    static inline LogLevel minLevel = LogLevel::Info;

    /// Writes a line with the stamp in front. While the same text repeats, only its 1st, 10th, 100th ... occurrence is
    /// printed; the stamp may differ.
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
    /// Reports something to the log service, which only takes errors. It is printed as an info line.
    template <class... Args>
    static void Report(fmt::format_string<Args...> format, Args&&... args)
    {
        Write(LogLevel::Info, LogKind::Error, fmt::format(format, std::forward<Args>(args)...));
    }
    /// Logs an exception as an error, by default the one that is being handled. `where` names the code that threw it.
    static void Exception(std::string_view where, const std::exception_ptr& exception = std::current_exception());

private:
    static void Write(LogLevel level, LogKind kind, std::string_view text, std::string_view stamp = {});
};

/// Collects the lines of the log, which aren't printed as long as it lives. Captures nest; the newest one gets the
/// lines.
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
