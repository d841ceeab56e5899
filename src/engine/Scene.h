#pragma once

#include "engine/Handle.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

class Component;
class CopyMap;
class Engine;
class Routines;
class SceneObject;

/// All scene objects, and the order in which their components are called.
class Scene {
public:
    explicit Scene(Engine& engine);
    ~Scene();

    Engine& GetEngine() const { return engine; }

    SceneObject& Create(std::string name, SceneObject* parent = nullptr);

    /// Returns the first active object with a name, or with a path of names such as "GameManager/ObjectPool" that may
    /// start anywhere in the scene. Null if there is none.
    SceneObject* Find(std::string_view path) const;
    SceneObject* FindByTag(std::string_view tag) const;

    /// Creates a template: an object outside the scene that is never active and only serves to be copied.
    SceneObject& CreateTemplate(std::string name);
    /// Copies an object or template with its children and components. The copy's name gets "(Clone)" at its end.
    SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);

    /// Defines how a scene is filled, so that it can be loaded by its name.
    void Define(std::string name, std::function<void(Scene&)> fill);
    /// Changes to the named scene at the end of the frame. Only objects with SurviveLoads stay.
    void Load(std::string name);
    /// True from the call of Load until the new scene begins to be filled.
    bool IsLoading() const { return !nextName.empty(); }

    /// Asserts that this is the thread that created the engine. No other thread may use the scene.
    void CheckThread() const;

private:
    friend class Component;
    friend class Engine;
    friend class SceneObject;

    // Called by the engine
    void Frame();
    void ResumeRoutines();
    void LateFrame();
    void EndFrame();
    void Pause(bool paused);
    void End();

    template <class... Args>
    void Call(Component& component, void (Component::*hook)(Args...), Args... args);
    template <class... Args>
    void CallAll(void (Component::*hook)(Args...), Args... args);

    SceneObject& Add(std::unique_ptr<SceneObject> object, SceneObject& parent);
    std::unique_ptr<SceneObject> CopyOf(const SceneObject& original, CopyMap& copies);
    void FillNext();
    /// Destroys all objects at once; those that survive loads only with `survivorsToo`.
    void Clear(bool survivorsToo);
    /// Calls OnCreate, OnEnable or OnDisable for the components of an object and its descendants, after they may have
    /// become active or inactive.
    void ApplyActivity(SceneObject& top);
    void ApplyActivity(Component& component);
    static bool IsEnded(const Component* component);
    void End(Component& component);
    /// Ends the components of an object and its descendants. Returns false if there were none.
    bool End(SceneObject& object);
    void RemoveDoomed();

    Engine& engine;
    const void* const thread;
    std::unique_ptr<SceneObject> root;              ///< parent of all objects that have none
    std::unique_ptr<SceneObject> templates;         ///< parent of all templates; never active
    std::vector<Component*> order;                  ///< all components that have been created, oldest first
    std::vector<Handle<SceneObject>> doomedObjects; ///< destroyed at the end of the frame, like the components below
    std::vector<Handle<Component>> doomedComponents;
    int64_t fixedSteps = 0;
    std::unique_ptr<Routines> routines;
    std::map<std::string, std::function<void(Scene&)>, std::less<>> definitions;
    std::string nextName;
};

} // namespace drevan::engine
