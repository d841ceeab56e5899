#pragma once

#include "script/Value.h"

namespace drevan::engine {
class Component;
}

namespace drevan::script {

/// An interpreter with its scripts. It belongs to the thread that created it. Errors in scripts are logged with their
/// location, and never reach the C++ code that has called the script.
class State {
public:
    /// Returns the text of a script by its name, such as "Main.lua" or "logic/league", or nothing if there is none.
    using Loader = std::function<std::optional<std::string>(const std::string& name)>;

    State();
    ~State();
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    /// Sets the source of scripts for RunFile and for the scripts' `require`. `require "a.b"` loads "a/b".
    void SetLoader(Loader loader);
    /// Runs a script. Returns false after an error. `name` identifies the script in error messages.
    bool Run(std::string_view text, const std::string& name);
    bool RunFile(const std::string& name);

    /// Calls a global function by its name, such as "Game.ShowLoginPanel". Logs an error if it doesn't exist. For the
    /// result see Function::Call.
    template <class R = void, class... Args>
    typename detail::ResultOf<R>::Type Call(std::string_view name, Args&&... arguments)
    {
        detail::ScriptCall call(*machine);
        if (!call || !PushFunction(name)) return {};
        return call.Run<R>(std::forward<Args>(arguments)...);
    }
    /// Returns a global function to call later. If there is none, logs an error and returns an empty one.
    Function FindFunction(std::string_view name) const;
    /// Returns the table of all global variables.
    Table Globals() const;

    // The host calls Frame and LateFrame once per frame, and FixedStep once per fixed step. They raise the scripts'
    // events, continue their routines, and run callbacks that other threads have called.
    void Frame(double seconds);
    void LateFrame();
    void FixedStep(double seconds);

    /// Sets the component that runs the routines that C++ functions return to scripts.
    void RunRoutinesOn(engine::Component& host);

    void CollectGarbage();
    /// Limits the memory of all scripts together. A script that needs more fails with "not enough memory".
    void LimitMemory(size_t bytes);

    detail::Machine& GetMachine() const { return *machine; }

private:
    bool PushFunction(std::string_view name) const;
    /// Makes the loader the only source from which `require` takes scripts and libraries.
    void TakeModulesFromLoader();

    const std::shared_ptr<detail::Machine> machine;
    Function frame, lateFrame, fixedStep;
};

} // namespace drevan::script
