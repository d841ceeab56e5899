/*
 * Lets scripts ask whether a key was pressed; the current engine is looked up at each call, not at
 * registration.
 */
#include "engine/Engine.h"
#include "script/Class.h"

namespace drevan {

void RegisterInput(script::State& state)
{
    script::Class<engine::Input>(state, "Input").Static("WasPressed", [](const std::string& key) {
        return engine::Engine::Current().input.WasPressed(key);
    });
}

} // namespace drevan
