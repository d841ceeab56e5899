/*
 * Lets scripts create engine::Colour objects and use their four channels as fields.
 */
#include "engine/Colour.h"
#include "script/Class.h"

namespace drevan {

void RegisterColour(script::State& state)
{
    using engine::Colour;
    script::Class<Colour>(state, "Colour")
        .Constructor<>()
        .Static("New",
                [](float red, float green, float blue, std::optional<float> alpha) {
                    // Convert leaves alpha empty when a script omits it or passes nil, giving 1;
                    // an explicit 0 stays 0.
                    return Colour{red, green, blue, alpha.value_or(1)};
                })
        .Field("red", &Colour::red)
        .Field("green", &Colour::green)
        .Field("blue", &Colour::blue)
        .Field("alpha", &Colour::alpha);
}

} // namespace drevan
