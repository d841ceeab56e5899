#pragma once

#include <string_view>
#include <vector>

namespace drevan::script {

class State;
class Value;

/// Gives the layers below the application access to the running scripts. The application registers the only host under
/// the facade key "LuaManager". Main thread only.
class ScriptHost {
public:
    virtual ~ScriptHost() = default;

    /// Returns the host, or null if none is registered.
    static ScriptHost* Current();

    /// Returns the interpreter, for calls that pass C++ objects, or null once it is closed.
    virtual State* GetState() = 0;
    /// Requests a garbage collection in the next frame. Further requests until then have no effect. With `ofAssets`,
    /// built-in resources that nobody uses any more are unloaded afterwards.
    virtual void RequestGarbageCollection(bool /*ofAssets*/) {}

    /// Calls a global function, such as "Game.ShowLoginPanel", and returns its results. If it fails or doesn't exist,
    /// logs an error and returns none.
    std::vector<Value> CallFunction(std::string_view name, const std::vector<Value>& arguments);
    /// Calls a global function through the current host, as CallFunction does. Does nothing if there is no host.
    static std::vector<Value> Call(std::string_view name, const std::vector<Value>& arguments);
};

} // namespace drevan::script
