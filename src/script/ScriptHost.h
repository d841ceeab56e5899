#pragma once

#include <string_view>
#include <vector>

namespace drevan::script {

class Value;

/// The running scripts, as the layers below the application see them. The application registers the one host under the
/// facade key "LuaManager". Main thread only.
class ScriptHost {
public:
    virtual ~ScriptHost() = default;

    /// Null before the scripts are hosted and after they are closed.
    static ScriptHost* Current();

    /// Calls a function by its dotted name, such as "Game.ShowLoginPanel", and gives its results. A function that
    /// doesn't exist or fails is logged and has none.
    virtual std::vector<Value> CallFunction(std::string_view name, const std::vector<Value>& arguments) = 0;
};

} // namespace drevan::script
