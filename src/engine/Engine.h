#pragma once

#include "engine/Clock.h"
#include "engine/DebugDrawing.h"
#include "engine/GraphicsQuality.h"
#include "engine/Input.h"
#include "engine/Resources.h"
#include "engine/Scene.h"
#include "engine/Settings.h"
#include "engine/Subsystem.h"
#include "engine/Timers.h"

#include <typeindex>
#include <vector>

namespace drevan::engine {

class Facade;

/// The application: its clock, scene, settings and whatever else components need. A program has one engine, and each
/// test creates its own: `engine::Engine engine;` is ready for use and touches no files.
class Engine {
public:
    /// The settings are stored in the given file. Without a file they are lost with the engine.
    explicit Engine(const std::string& settingsFile = {});
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    /// The newest engine, for classes that can't be given one.
    static Engine& Current();

    /// Advances everything by one frame, in this order: input, OnStart, OnFixedStep, OnFrame, timers, tweens, routines,
    /// clips, OnLateFrame, drawing, routines that wait for the end of the frame, deletion of destroyed objects.
    void Frame(double seconds);

    /// Returns the subsystem of this class, which is created when it is first asked for.
    template <class T>
    T& Get()
    {
        const std::type_index wanted = typeid(T);
        for (const auto& [type, subsystem] : subsystems)
            if (type == wanted) return static_cast<T&>(*subsystem);
        return static_cast<T&>(*subsystems.emplace_back(wanted, std::make_unique<T>(*this)).second);
    }

    /// Runs frames in real time, at the clock's target frame rate, until Quit is called.
    void Run();
    void Quit() { quitting = true; }
    /// Called when the application goes to the background or comes back.
    void Pause(bool paused);

    /// The folder for the application's files. It is set before the first frame; from then on any thread may read it.
    std::string persistentFolder;

    Clock clock;
    Input input;
    Settings settings;
    Resources resources;
    Timers timers;
    Scene scene;
    const std::unique_ptr<Facade> facade;
    DebugDrawing debugDrawing;
    GraphicsQuality quality;

private:
    void CallSubsystems(void (Subsystem::*hook)());

    Engine* const outer; ///< the engine that was current before this one; null if there was none
    std::vector<std::pair<std::type_index, std::unique_ptr<Subsystem>>> subsystems;
    bool quitting = false;
};

} // namespace drevan::engine
