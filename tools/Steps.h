#pragma once

#include "engine/Text.h"
#include "match/MatchTypes.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <span>
#include <string_view>

namespace drevan {

/// A step on the command line of a tool, such as "ball:55:35".
class Step {
public:
    explicit Step(std::string_view text) : words(text, ':') {}

    /// Returns the next word, or an empty one after the last.
    std::string_view Word()
    {
        std::string_view word;
        return words.Next(word) ? word : std::string_view();
    }
    /// Returns the next word as a number, or 0 if it isn't one.
    double Number()
    {
        double value = 0;
        return engine::ParseNumber(Word(), value) ? value : 0;
    }
    /// Reads the next word in metres, and returns it in the unit of the match.
    int64_t Distance() { return static_cast<int64_t>(Number() * 10000); }

private:
    engine::TextFields words;
};

/// The names of set pieces on command lines, in the order of SetPieceType.
inline constexpr std::string_view kRestarts[] = {"",       "kick-off", "goal-kick", "free-kick",
                                                 "corner", "throw-in", "penalty"};

/// Returns nothing if no set piece has the name.
inline std::optional<SetPieceType> FindRestart(std::string_view name)
{
    const auto* found = std::ranges::find(kRestarts, name);
    if (name.empty() || found == std::end(kRestarts)) return std::nullopt;
    return static_cast<SetPieceType>(found - kRestarts);
}

/// Calls `doStep` for each step of a command line. If that returns false for an unknown step, prints the usage and
/// returns false, too.
bool DoSteps(std::span<char* const> steps, const char* usage, auto&& doStep)
{
    for (const char* step : steps) {
        if (doStep(Step(step))) continue;
        fmt::print(stderr, "Unknown step: {}\n\n{}", step, usage);
        return false;
    }
    return true;
}

} // namespace drevan
