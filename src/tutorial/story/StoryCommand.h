#pragma once

#include "engine/Log.h"
#include "engine/Text.h"

#include <string>
#include <string_view>
#include <vector>

namespace drevan {

namespace engine {
class Scene;
}

/// One command of a sequence: what happens on the stage while somebody speaks.
struct StoryCommand {
    std::string name;
    std::vector<std::string> parameters;

    /// Empty when it is left out.
    std::string Text(size_t place) const { return place < parameters.size() ? parameters[place] : ""; }
    /// What is no number is reported and counts as left out.
    template <class Number>
    Number As(size_t place, Number otherwise = {}) const
    {
        const std::string text = Text(place);
        if (!text.empty() && !engine::ParseNumber(text, otherwise))
            engine::Log::Error("{}: {} is no such number", name, text);
        return otherwise;
    }
    bool IsTrue(size_t place) const { return Text(place) == "true"; }

    /// Reads a sequence such as `SwitchLight(Coach, true); OnEnd(Shake(1); NotSkip(2))`: brackets keep their commas and
    /// semicolons. What is wrong is reported and left out.
    static std::vector<StoryCommand> ReadAll(std::string_view sequence);

    /// On the stage of the story that is told.
    void Run(const engine::Scene& scene) const;
};

} // namespace drevan
