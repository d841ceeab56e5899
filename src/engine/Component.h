#pragma once

#include "engine/Handle.h"

#include <cstdint>

namespace drevan::engine {

struct ComponentType;
class Engine;
class Routine;
class SceneObject;

/// When a component's OnLateFrame is called: what comes later finds all that came before where it belongs.
enum class LateTurn : uint8_t {
    Bodies, ///< poses
    Things, ///< what hangs on bodies, and all that asks for no turn
    Cameras,
    Followers, ///< what goes by the cameras
};

/// One behaviour of a scene object; the base of everything that lives in a scene.
///
/// The engine calls the hooks below in the order in which they stand. A component is created as soon as its object is
/// active; components of one phase are called in the order of their creation. An exception that leaves a hook is logged
/// and hurts nobody else. In the constructor the component has no object yet: set up in OnCreate. What a copy gets of
/// it is said in ComponentType.h.
class Component : public Tracked {
public:
    virtual ~Component() = default;

    SceneObject& Object() const { return *object; }
    Engine& GetEngine() const;

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);
    /// Removes the component at the end of the frame.
    void Destroy();

    /// Runs the routine to its first wait, then frame by frame until it ends. Whatever ends this component or makes its
    /// object inactive stops its routines too. Returns the number by which it can be stopped; 0, with an error line,
    /// when the object is inactive or the component has had its OnDestroy, and nothing runs.
    uint64_t StartRoutine(Routine routine);
    void StopRoutine(uint64_t id);
    void StopRoutines();

    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

protected:
    explicit Component(LateTurn lateTurn = LateTurn::Things) : lateTurn(lateTurn) {}

    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}     ///< once, before its first frame
    virtual void OnFixedStep() {} ///< every Clock::kFixedStep seconds of scaled time, none or several in a frame
    virtual void OnFrame() {}
    virtual void OnLateFrame() {} ///< after all others had their OnFrame and the routines went on
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

    virtual void OnPause(bool /*paused*/) {} ///< the application went to the background or came back
    virtual void OnQuit() {}                 ///< the application is about to end

private:
    friend class Scene;
    friend class SceneObject;

    enum class Stage : uint8_t { New, Created, Started, Ended };

    const ComponentType* type = nullptr;
    SceneObject* object = nullptr;
    const LateTurn lateTurn;
    Stage stage = Stage::New;
    bool enabled = true;
    bool running = false; ///< enabled, on an active object, and told so
};

} // namespace drevan::engine
