/*
 * Lets scripts read, change and save the engine's settings through static functions, so a script
 * needs no Settings object.
 */
#include "engine/Engine.h"
#include "script/Class.h"

namespace drevan {

namespace {

// Finds the engine anew on each call, so a function uses the engine that is current when the
// script calls it, not when it was registered.
engine::Settings& Stored() { return engine::Engine::Current().settings; }

} // namespace

void RegisterSettings(script::State& state)
{
    script::Class<engine::Settings>(state, "Settings")
        .Static("Has", [](const std::string& key) { return Stored().Has(key); })
        .Static("GetInt", [](const std::string& key,
                             std::optional<int> fallback) { return Stored().GetInt(key, fallback.value_or(0)); })
        .Static("GetString",
                [](const std::string& key, const std::optional<std::string>& fallback) {
                    // The fallback is optional for scripts; GetInt uses 0 in its place.
                    return Stored().GetString(key, fallback.value_or(""));
                })
        .Static("SetInt", [](const std::string& key, int value) { Stored().SetInt(key, value); })
        .Static("SetString", [](const std::string& key, const std::string& value) { Stored().SetString(key, value); })
        .Static("Delete", [](const std::string& key) { Stored().Delete(key); })
        .Static("Save", [] { return Stored().Save(); });
}

} // namespace drevan
