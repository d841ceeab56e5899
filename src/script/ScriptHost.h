#pragma once

#include <string_view>
#include <vector>

namespace drevan::script {

class State;
class Value;

/// The running scripts, as the layers below the application see them. The application registers the one host under the
/// facade key "LuaManager". Main thread only.
class ScriptHost {
public:
    virtual ~ScriptHost() = default;

    /// Null before the scripts are hosted and after the host is gone.
    static ScriptHost* Current();

    /// Null once the scripts are closed. For calls that pass C++ objects.
    virtual State* GetState() = 0;
    /// Collects garbage in the next frame, once for all who ask for it until then.
    virtual void CollectSoon() {}

    /// Calls a function by its dotted name, such as "Game.ShowLoginPanel", and gives its results. A function that
    /// doesn't exist or fails is logged and has none.
    std::vector<Value> CallFunction(std::string_view name, const std::vector<Value>& arguments);
    /// The same for who has no host at hand. As long as there is none nothing happens.
    static std::vector<Value> Call(std::string_view name, const std::vector<Value>& arguments);
};

} // namespace drevan::script
