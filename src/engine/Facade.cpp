/*
 * Maps string keys to handles of managers, which are components of one root object. A handle
 * doesn't keep its manager alive, so Find returns null once the component is gone.
 */
#include "engine/Facade.h"

#include "engine/Engine.h"

namespace drevan::engine {

Facade& Facade::Instance() { return *Engine::Current().facade; }

void Facade::RemoveManager(std::string_view key)
{
    const auto manager = managers.find(key);
    if (manager == managers.end()) return;
    if (manager->second) manager->second->Destroy();
    managers.erase(manager);
}

Component* Facade::Find(std::string_view key) const
{
    const auto manager = managers.find(key);
    return manager == managers.end() ? nullptr : manager->second.Get();
}

SceneObject& Facade::Root()
{
    constexpr const char* kName = "GameManager";
    // Also runs again when the root has been destroyed; an existing object of this name is
    // preferred to a new one.
    if (!root) root = scene.Find(kName);
    if (!root) root = &scene.Create(kName);
    return *root;
}

void Facade::Register(std::string_view key, Component& manager)
{
    // Replaces the empty handle that remains under a key if its manager was destroyed without
    // RemoveManager.
    managers.insert_or_assign(std::string(key), Handle<Component>(&manager));
}

} // namespace drevan::engine
