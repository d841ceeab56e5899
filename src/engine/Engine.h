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

/// The application: time, scene, settings and all else that its components stand on. A program has one, a test makes
/// its own: `engine::Engine engine;` is ready for use and touches no file.
class Engine {
public:
    /// The stored settings are kept in that file; without one they end with the engine.
    explicit Engine(const std::string& settingsFile = {});
    ~Engine();
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    /// The newest engine. For classes that nobody can hand one.
    static Engine& Current();

    /// Advances everything by one frame: input, first frames, fixed steps, frames, timers, tweens, routines, clips, late
    /// frames, drawing, ends of frame; then what was destroyed goes.
    void Frame(double seconds);

    /// The one part of that kind, made from the engine when there is none.
    template <class T>
    T& Get()
    {
        const std::type_index kind = typeid(T);
        for (const auto& [of, subsystem] : subsystems)
            if (of == kind) return static_cast<T&>(*subsystem);
        return static_cast<T&>(*subsystems.emplace_back(kind, std::make_unique<T>(*this)).second);
    }

    /// Frames in real time, as many a second as the clock's target frame rate, until Quit.
    void Run();
    void Quit() { quitting = true; }
    /// The application goes to the background or comes back.
    void Pause(bool paused);

    /// Where the application keeps its files. Set before the first frame; any thread may read it then.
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

    Engine* const outer;
    std::vector<std::pair<std::type_index, std::unique_ptr<Subsystem>>> subsystems;
    bool quitting = false;
};

} // namespace drevan::engine
