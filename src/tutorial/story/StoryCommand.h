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

/// A command of a sequence, which changes something on the stage while somebody speaks.
struct StoryCommand {
    std::string name;
    std::vector<std::string> parameters;

    /// Returns a parameter, or an empty text if it was left out.
    std::string Text(size_t index) const { return index < parameters.size() ? parameters[index] : ""; }
    /// Returns a parameter as a number, or `otherwise` if it was left out. Logs an error if it isn't a number.
    template <class Number>
    Number As(size_t index, Number otherwise = {}) const
    {
        const std::string text = Text(index);
        if (!text.empty() && !engine::ParseNumber(text, otherwise))
            engine::Log::Error("{}: \"{}\" isn't a valid number", name, text);
        return otherwise;
    }
    bool IsTrue(size_t index) const { return Text(index) == "true"; }

    /// Reads a sequence such as `SwitchLight(Coach, true); OnEnd(Shake(1); NotSkip(2))`. Commas and semicolons within
    /// brackets belong to the parameter. Logs errors and leaves out the commands that have them.
    static std::vector<StoryCommand> ReadAll(std::string_view sequence);

    /// Runs the command on the stage of the current story.
    void Run(const engine::Scene& scene) const;
};

} // namespace drevan
