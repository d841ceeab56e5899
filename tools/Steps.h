#pragma once

#include "engine/Text.h"

#include <fmt/format.h>

#include <span>
#include <string_view>

namespace drevan {

/// What a tool is told to do, such as "ball:55:35".
class Step {
public:
    explicit Step(std::string_view text) : words(text, ':') {}

    /// The next word, empty behind the last one.
    std::string_view Word()
    {
        std::string_view word;
        return words.Next(word) ? word : std::string_view();
    }
    /// The next word as a number; 0 when it is none.
    double Number()
    {
        double value = 0;
        return engine::ParseNumber(Word(), value) ? value : 0;
    }
    /// The next word, in metres, in the unit of the match.
    int64_t Place() { return static_cast<int64_t>(Number() * 10000); }

private:
    engine::TextFields words;
};

/// How the tools call the restarts, in the order of SetPieceType.
inline constexpr std::string_view kRestarts[] = {"",       "kick-off", "goal-kick", "free-kick",
                                                 "corner", "throw-in", "penalty"};

/// Does the steps of a command line in their order. False, with the usage, when one isn't understood.
bool DoSteps(std::span<char* const> steps, const char* usage, auto&& doStep)
{
    for (const char* step : steps) {
        if (doStep(Step(step))) continue;
        fmt::print(stderr, "There is no step {}\n\n{}", step, usage);
        return false;
    }
    return true;
}

} // namespace drevan
