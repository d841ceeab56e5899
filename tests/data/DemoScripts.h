#pragma once

#include "engine/Engine.h"
#include "script/State.h"

#include <memory>
#include <string>

namespace drevan {

/// The demonstration tables, and scripts that know the match data.
class DemoScripts {
public:
    DemoScripts();
    ~DemoScripts();

    /// Runs the script and gives what it returns; null, with an error in the log, when that is nothing of the kind.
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
