#pragma once

#include "engine/Vector3.h"

#include <fmt/core.h>

#include <string_view>
#include <utility>

namespace drevan {

/// Writes errors as engine::Log does, with the date and time in front. The other levels write nothing. They mark places
/// that may interest a developer; a call costs nothing as long as its arguments are plain values.
class GameLog {
public:
    template <class... Args>
    static void Error(fmt::format_string<Args...> format, Args&&... args)
    {
        WriteError(fmt::format(format, std::forward<Args>(args)...));
    }

    template <class... Args>
    static constexpr void Log(std::string_view, const Args&...)
    {
    }
    template <class... Args>
    static constexpr void Debug(std::string_view, const Args&...)
    {
    }
    template <class... Args>
    static constexpr void Info(std::string_view, const Args&...)
    {
    }
    template <class... Args>
    static constexpr void Trace(std::string_view, const Args&...)
    {
    }
    static constexpr void Assert(bool) {}
    static constexpr void LogPoint(engine::Vector3) {}

private:
    static void WriteError(std::string_view text);
};

} // namespace drevan
