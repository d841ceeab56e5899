#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "script/Class.h"
#include "script/Machine.h"
#include "script/State.h"

namespace drevan {

namespace {

/// Returns the first component whose class, or one of its bases, has that name in scripts.
engine::Component* GetComponent(const script::detail::Machine& machine, const engine::SceneObject& object,
                                const std::string& className)
{
    for (engine::Component* component : object.GetComponents<engine::Component>()) {
        const auto own = machine.classesByType.find(&typeid(*component));
        const script::detail::ClassInfo* type = own == machine.classesByType.end() ? nullptr : own->second;
        while (type && type->name != className)
            type = type->base;
        if (type) return component;
    }
    return nullptr;
}

} // namespace

void RegisterSceneObject(script::State& state)
{
    using engine::SceneObject;
    script::Class<SceneObject>(state, "SceneObject")
        .Field("name", &SceneObject::name)
        .Field("tag", &SceneObject::tag)
        .Field("layer", &SceneObject::layer)
        .ReadOnlyField("transform", &SceneObject::transform)
        .Property("parent", &SceneObject::Parent)
        .Function("SetParent",
                  [](SceneObject& object, SceneObject* parent, std::optional<bool> keepWorld) {
                      object.SetParent(parent, keepWorld.value_or(true));
                  })
        .Property("childCount", [](const SceneObject& object) { return object.Children().size(); })
        .Function("GetChild",
                  [](const SceneObject& object, size_t index) {
                      return index < object.Children().size() ? object.Children()[index].get() : nullptr;
                  })
        .Function("Find", &SceneObject::Find)
        .Function("GetComponent",
                  [&machine = state.GetMachine()](const SceneObject& object, const std::string& className) {
                      return GetComponent(machine, object, className);
                  })
        .Static("FindInScene", [](const std::string& path) { return engine::Engine::Current().scene.Find(path); })
        .Static("Create", [](const std::string& name) { return &engine::Engine::Current().scene.Create(name); })
        .Property("active", &SceneObject::IsActive)
        .Function("SetActive", &SceneObject::SetActive)
        .Function("Destroy", &SceneObject::Destroy)
        .Function("SurviveLoads", &SceneObject::SurviveLoads);
}

void RegisterComponent(script::State& state)
{
    using engine::Component;
    script::Class<Component>(state, "Component")
        .Property("gameObject", &Component::Object)
        .Property("enabled", &Component::IsEnabled, &Component::SetEnabled)
        .Function("Destroy", &Component::Destroy);
}

} // namespace drevan
