#pragma once

#include "engine/Text.h"

#include <fmt/format.h>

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
    /// Reads the next word as a coordinate in metres, and returns it in 0.1 mm, the unit of the match.
    int64_t Coordinate() { return static_cast<int64_t>(Number() * 10000); }

private:
    engine::TextFields words;
};

/// The names of set pieces on command lines, in the order of SetPieceType.
inline constexpr std::string_view kRestarts[] = {"",       "kick-off", "goal-kick", "free-kick",
                                                 "corner", "throw-in", "penalty"};

/// Performs the steps of a command line in order. Prints the usage and returns false if a step isn't understood.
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
