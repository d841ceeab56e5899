/*
 * Passes log messages to a changeable set of outputs. The four Log functions differ only in their
 * level; they pack their arguments for WriteFormatted, which builds the text once and hands it to
 * Write for all outputs.
 */
#pragma once

#include <fmt/core.h>

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace drevan::Config {

enum class TableLogLevel : int32_t { Debug, Info, Warnning, Error };

class TableLogOutput {
public:
    virtual ~TableLogOutput() = default;
    // The text of the Log functions is a temporary, so an output that needs it after this call
    // must copy it.
    virtual void Write(TableLogLevel level, std::string_view text) = 0;
};

/// The log for failed lookups in a configuration. It has no outputs at first, since a failed lookup is often harmless.
class TableLogger {
public:
    // The logger shares ownership of the output. One that is added twice receives each message
    // twice.
    void AddOutput(std::shared_ptr<TableLogOutput> output) { outputs.push_back(std::move(output)); }
    void ClearOutputs() { outputs.clear(); }

    void Write(TableLogLevel level, std::string_view text) const
    {
        for (const auto& output : outputs)
            output->Write(level, text);
    }

    template <class... Args>
    void LogError(fmt::format_string<Args...> format, Args&&... args) const
    {
        // `make_format_args` only refers to the arguments. That is enough here, as the text is
        // finished before this call returns.
        WriteFormatted(TableLogLevel::Error, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void LogWarning(fmt::format_string<Args...> format, Args&&... args) const
    {
        WriteFormatted(TableLogLevel::Warnning, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void LogInfo(fmt::format_string<Args...> format, Args&&... args) const
    {
        WriteFormatted(TableLogLevel::Info, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void LogDebug(fmt::format_string<Args...> format, Args&&... args) const
    {
        WriteFormatted(TableLogLevel::Debug, format, fmt::make_format_args(args...));
    }

private:
    void WriteFormatted(TableLogLevel level, fmt::string_view format, fmt::format_args args) const
    {
        // Without outputs the text isn't even built, which keeps failed lookups cheap.
        if (!outputs.empty()) Write(level, fmt::vformat(format, args));
    }

    std::vector<std::shared_ptr<TableLogOutput>> outputs;
};

} // namespace drevan::Config
