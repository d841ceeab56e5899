#pragma once

#include "engine/Handle.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

class Component;
class Engine;
class Routines;
class SceneObject;
class Twins;

/// All scene objects, and the order in which their components are called.
class Scene {
public:
    explicit Scene(Engine& engine);
    ~Scene();

    Engine& GetEngine() const { return engine; }

    SceneObject& Create(std::string name, SceneObject* parent = nullptr);

    /// Active objects only: by name, or by a path of names such as "GameManager/ObjectPool" that may start anywhere.
    SceneObject* Find(std::string_view path) const;
    SceneObject* FindByTag(std::string_view tag) const;

    /// A template is an object outside the scene: it is never active and only serves to be copied.
    SceneObject& CreateTemplate(std::string name);
    /// Copies an object or template with its children and components. The copy is named after it with "(Clone)" behind.
    SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);

    /// Tells how a scene is filled; the scene can then be loaded by that name.
    void Define(std::string name, std::function<void(Scene&)> fill);
    /// At the end of the frame everything goes that wasn't told to survive, and the named scene is filled.
    void Load(std::string name);
    /// Load was called and its scene isn't there yet.
    bool IsLoading() const { return !nextName.empty(); }

    /// Ends the program on any other thread than the one that made the engine: all scene calls belong there.
    void CheckThread() const;

private:
    friend class Component;
    friend class Engine;
    friend class SceneObject;

    // What the engine has it do.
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
    std::unique_ptr<SceneObject> CopyOf(const SceneObject& original, Twins& twins);
    void FillNext();
    /// Removes everything that doesn't survive loads, or everything.
    void Clear(bool survivorsToo);
    /// Creates, enables and disables the components of an object and of all below it as its activity now asks for.
    void Settle(SceneObject& top);
    void Settle(Component& component);
    static bool IsEnded(const Component* component);
    void End(Component& component);
    /// Ends the components of an object and of all below it; false when there are none.
    bool End(SceneObject& object);
    void RemoveDoomed();

    Engine& engine;
    const void* const thread;
    std::unique_ptr<SceneObject> root;      ///< parent of all objects that have none
    std::unique_ptr<SceneObject> templates; ///< parent of all templates; never active
    std::vector<Component*> order;          ///< every living component that was created, oldest first
    std::vector<Handle<SceneObject>> doomedObjects;
    std::vector<Handle<Component>> doomedComponents;
    int64_t fixedSteps = 0;
    std::unique_ptr<Routines> routines;
    std::map<std::string, std::function<void(Scene&)>, std::less<>> definitions;
    std::string nextName;
};

} // namespace drevan::engine
