#pragma once

#include "engine/Component.h"
#include "engine/ComponentType.h"
#include "engine/Transform.h"

#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {

class Scene;

/// A named object in the scene. Its components decide what it does and shows.
/// It is owned by its parent or the scene. To remember an object that may be destroyed, store a Handle.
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
    /// Moves the object to another parent; null puts it at the top of the scene. With `keepWorld` it keeps its place in
    /// the world, otherwise its place relative to the parent.
    void SetParent(SceneObject* newParent, bool keepWorld = true);
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return children; }
    /// Returns the descendant at a path of names such as "Btn/Image", active or not. Null if there is none.
    SceneObject* Find(std::string_view path) const;
    /// Returns the first descendant with a name, at any depth, active or not. Null if there is none.
    SceneObject* FindBelow(std::string_view name) const;

    /// True if the object and all its parents are active.
    bool IsActive() const;
    bool IsActiveSelf() const { return activeSelf; }
    void SetActive(bool on);

    /// Destroys the object and all its children at the end of the frame.
    void Destroy();
    /// Keeps the object when another scene is loaded, together with its topmost parent and everything below that
    /// parent.
    void SurviveLoads();

    template <class T, class... Args>
    T& AddComponent(Args&&... args)
    {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        Attach(std::move(component), ComponentType::Of<T>());
        return added;
    }
    /// Returns the first component of a class or interface, or null if there is none.
    template <class T>
    T* GetComponent() const
    {
        CheckThread();
        for (const auto& component : components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    /// Returns the component of the descendant at a path, or null if either is missing.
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
    /// Returns the components of this object and all its descendants, active or not.
    template <class T>
    std::vector<T*> GetComponentsBelow() const
    {
        std::vector<T*> all;
        AddComponentsBelow(all);
        return all;
    }
    /// Calls `use` for each of this object's components. It must not add or remove any.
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
    /// True if the object is `other` or one of its descendants.
    bool IsBelow(const SceneObject& other) const;
    void Attach(std::unique_ptr<Component> component, const ComponentType& type);
    std::unique_ptr<Component> Release(Component& component);
    std::unique_ptr<SceneObject> Release(SceneObject& child);
    /// Deletes the destroyed children whose components have all had their OnDestroy.
    void RemoveEnded();

    Scene& scene;
    SceneObject* parent = nullptr; ///< null only for the scene's own roots
    std::vector<std::unique_ptr<SceneObject>> children;
    std::vector<std::unique_ptr<Component>> components;
    bool activeSelf = true;
    bool survivesLoads = false;
    bool ended = false; ///< all components have had their OnDestroy
};

} // namespace drevan::engine
