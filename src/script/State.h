#pragma once

#include "script/Value.h"

namespace drevan::engine {
class Component;
}

namespace drevan::script {

/// One interpreter with its scripts. It belongs to the thread that made it. Errors of scripts are logged with the place
/// where they happened and never leave the call in which they were raised.
class State {
public:
    /// Gives the text of a script by its name, such as "Main.lua" or "logic/league", or nothing when there is none.
    using Loader = std::function<std::optional<std::string>(const std::string& name)>;

    State();
    ~State();
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    /// From where RunFile and the scripts' `require` take scripts. `require "a.b"` asks for "a/b".
    void SetLoader(Loader loader);
    /// Runs a script; false after an error. The name is the one that errors show.
    bool Run(std::string_view text, const std::string& name);
    bool RunFile(const std::string& name);

    /// Calls a global function by its name, such as "Game.ShowLoginPanel"; see Function::Call. One that doesn't exist
    /// is logged.
    template <class R = void, class... Args>
    typename detail::ResultOf<R>::Type Call(std::string_view name, Args&&... arguments)
    {
        detail::ScriptCall call(*machine);
        if (!call || !PushFunction(name)) return {};
        return call.Run<R>(std::forward<Args>(arguments)...);
    }
    /// The same function to keep. Empty, and logged, when there is none.
    Function FindFunction(std::string_view name) const;
    /// The table of all global values.
    Table Globals() const;

    // The host calls these once a frame and once a fixed step. They raise the scripts' events, go on with their
    // routines and run the callbacks that came from other threads.
    void Frame(double seconds);
    void LateFrame();
    void FixedStep(double seconds);

    /// The component that runs the engine's routines for which scripts wait.
    void RunRoutinesOn(engine::Component& host);

    void CollectGarbage();
    /// Scripts that want more fail with "not enough memory".
    void LimitMemory(size_t bytes);

    detail::Machine& GetMachine() const { return *machine; }

private:
    bool PushFunction(std::string_view name) const;
    /// From then on `require` knows no other source of scripts and libraries.
    void TakeModulesFromLoader();

    const std::shared_ptr<detail::Machine> machine;
    Function frame, lateFrame, fixedStep;
};

} // namespace drevan::script
