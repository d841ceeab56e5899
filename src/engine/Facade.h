#pragma once

#include "engine/Controller.h"
#include "engine/SceneObject.h"

#include <map>

namespace drevan::engine {

/// The registry by which the application's managers find each other: components under string keys, and messages by
/// name.
class Facade {
public:
    explicit Facade(Scene& scene) : scene(scene) {}
    /// The facade of the current engine.
    static Facade& Instance();

    /// Returns the manager with this key. If there is none, it is created on the scene object "GameManager".
    template <class T>
    T& AddManager(std::string_view key)
    {
        if (Component* manager = Find(key)) return dynamic_cast<T&>(*manager);
        T& manager = Root().AddComponent<T>();
        Register(key, manager);
        return manager;
    }
    /// Returns the manager with this key as a T, which is its class or one of its interfaces. Null if there is none or
    /// if it isn't a T.
    template <class T>
    T* GetManager(std::string_view key) const
    {
        return dynamic_cast<T*>(Find(key));
    }
    /// Destroys the manager at the end of the frame and frees its key at once.
    void RemoveManager(std::string_view key);

    template <class Command>
    void RegisterCommand(std::string_view name)
    {
        controller.RegisterCommand<Command>(name);
    }
    void RemoveCommand(std::string_view name) { controller.RemoveCommand(name); }
    void SendMessageCommand(std::string_view name, std::any body = {})
    {
        controller.ExecuteCommand({std::string(name), std::move(body)});
    }

    Controller controller;

private:
    Component* Find(std::string_view key) const;
    SceneObject& Root();
    void Register(std::string_view key, Component& manager);

    Scene& scene;
    Handle<SceneObject> root;
    std::map<std::string, Handle<Component>, std::less<>> managers;
};

} // namespace drevan::engine
