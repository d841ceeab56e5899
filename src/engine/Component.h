#pragma once

#include "engine/Handle.h"

#include <cstdint>

namespace drevan::engine {

struct ComponentType;
class Engine;
class Routine;
class SceneObject;

/// The order in which components have their OnLateFrame. Each group finds the ones before it in their final places.
enum class LateTurn : uint8_t {
    Bodies, ///< sets poses
    Things, ///< whatever is attached to bodies; the default
    Cameras,
    Followers, ///< whatever depends on the cameras
};

/// One behaviour of a scene object; the base class of everything that lives in a scene.
///
/// The engine calls the hooks below in the order in which they are declared, and each hook for all components in the
/// order of their creation (OnLateFrame first by LateTurn). OnCreate is called as soon as the object is active. An
/// exception from a hook is logged and doesn't affect other components. In the constructor the component has no object
/// yet, so set it up in OnCreate. ComponentType.h explains which fields a copy gets.
class Component : public Tracked {
public:
    virtual ~Component() = default;

    SceneObject& Object() const { return *object; }
    Engine& GetEngine() const;

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);
    /// Removes the component at the end of the frame.
    void Destroy();

    /// Runs a routine to its first wait, then frame by frame until it ends. It also stops when this component is
    /// destroyed or its object becomes inactive. Returns the id for StopRoutine. If the object is inactive or the
    /// component has had its OnDestroy, nothing runs, an error is logged, and the result is 0.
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
    virtual void OnLateFrame() {} ///< after the OnFrame of all components, and after the routines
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
    bool running = false; ///< enabled and on an active object; OnEnable has been called
};

} // namespace drevan::engine
