#pragma once

#include "engine/Engine.h"
#include "script/State.h"

#include <memory>
#include <string>

namespace drevan {

/// Loads the demonstration tables, and hosts scripts that can use the match data.
class DemoScripts {
public:
    DemoScripts();
    ~DemoScripts();

    /// Runs a script and returns its result. If the result isn't a T, logs an error and returns null.
    template <class T>
    std::shared_ptr<T> Make(const std::string& script)
    {
        state.Run("function Make() " + script + " end", "test");
        return state.Call<std::shared_ptr<T>>("Make").value_or(nullptr);
    }

    engine::Engine engine;
    script::State& state;
};

} // namespace drevan
