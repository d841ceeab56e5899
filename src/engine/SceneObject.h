#pragma once

#include "engine/Component.h"
#include "engine/ComponentType.h"
#include "engine/Transform.h"

#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

class Scene;

/// A named thing in the scene. What it does and shows is the work of its components.
/// The scene or its parent owns it; keep a Handle to it where it may go away.
class SceneObject : public Tracked {
public:
    std::string name;
    std::string tag;
    int layer = 0;
    Transform transform;

    ~SceneObject();
    SceneObject(const SceneObject&) = delete;
    SceneObject& operator=(const SceneObject&) = delete;

    Scene& GetScene() const { return scene; }

    SceneObject* Parent() const;
    /// Null puts it at the top of the scene. With keepWorld it stays where it is in the world, else relative to its
    /// parent.
    void SetParent(SceneObject* newParent, bool keepWorld = true);
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return children; }
    /// The descendant at a path of names such as "Btn/Image", active or not.
    SceneObject* Find(std::string_view path) const;
    /// The first descendant of that name, however deep, active or not.
    SceneObject* FindBelow(std::string_view name) const;

    /// Active itself and all its parents too.
    bool IsActive() const;
    bool IsActiveSelf() const { return activeSelf; }
    void SetActive(bool on);

    /// Removes it with all its children at the end of the frame.
    void Destroy();
    /// Loading another scene leaves it, its children and its top-most parent alone.
    void SurviveLoads();

    template <class T, class... Args>
    T& AddComponent(Args&&... args)
    {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        Attach(std::move(component), ComponentType::Of<T>());
        return added;
    }
    /// The first component of that class or interface, or null.
    template <class T>
    T* GetComponent() const
    {
        CheckThread();
        for (const auto& component : components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    /// That of the descendant at a path; null where either is missing.
    template <class T>
    T* FindComponent(std::string_view path) const
    {
        const SceneObject* object = Find(path);
        return object ? object->GetComponent<T>() : nullptr;
    }
    template <class T>
    std::vector<T*> GetComponents() const
    {
        std::vector<T*> all;
        ForComponents<T>([&](T& component) { all.push_back(&component); });
        return all;
    }
    /// Also those of all objects below it, active or not.
    template <class T>
    std::vector<T*> GetComponentsBelow() const
    {
        std::vector<T*> all;
        AddComponentsBelow(all);
        return all;
    }
    /// Calls `use` with each of its own; it may not add or remove any.
    template <class T, class Use>
    void ForComponents(const Use& use) const
    {
        CheckThread();
        for (const auto& component : components)
            if (auto* found = dynamic_cast<T*>(component.get())) use(*found);
    }

private:
    friend class Component;
    friend class Scene;
    friend class Transform;

    SceneObject(Scene& scene, std::string name);
    void CheckThread() const;
    template <class T>
    void AddComponentsBelow(std::vector<T*>& all) const
    {
        ForComponents<T>([&](T& component) { all.push_back(&component); });
        for (const auto& child : children)
            child->AddComponentsBelow(all);
    }
    /// It or one of its parents is the other one.
    bool IsBelow(const SceneObject& other) const;
    void Attach(std::unique_ptr<Component> component, const ComponentType& type);
    std::unique_ptr<Component> Release(Component& component);
    std::unique_ptr<SceneObject> Release(SceneObject& child);
    /// Deletes the children that have ended.
    void RemoveEnded();

    Scene& scene;
    SceneObject* parent = nullptr; ///< null only for the scene's own roots
    std::vector<std::unique_ptr<SceneObject>> children;
    std::vector<std::unique_ptr<Component>> components;
    bool activeSelf = true;
    bool survivesLoads = false;
    bool ended = false; ///< its components have had their last calls
};

} // namespace drevan::engine
