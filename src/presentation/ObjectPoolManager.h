#pragma once

#include "engine/SceneObject.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace drevan {

/// Copies of a template for repeated use. Unused copies are parked below the pools' root.
class SceneObjectPool {
public:
    SceneObjectPool(std::string poolName, int poolSize, engine::SceneObject& poolObjectTemplate,
                    engine::SceneObject& poolRoot);

    /// Returns the copy that was parked last, or a new one.
    engine::SceneObject* Take();
    void Park(engine::SceneObject& object);

private:
    engine::SceneObject* MakeCopy() const;

    const std::string poolName;
    const engine::Handle<engine::SceneObject> poolObjectTemplate;
    const engine::Handle<engine::SceneObject> poolRoot;
    std::vector<engine::Handle<engine::SceneObject>> availableObjStack;
};

/// Keeps pools of scene objects by name, for effects and widgets that come and go all the time. It is registered in the
/// facade as "ObjectPoolManager".
class ObjectPoolManager : public engine::Component {
public:
    /// The parent of parked objects, which hides them.
    engine::SceneObject& PoolRootObject();
    /// The parent of parked widgets, which stay active there.
    engine::SceneObject& UIRootObject();

    /// Creates a pool, replacing any of the same name. It grows as needed, whatever `maxSize` is.
    SceneObjectPool* CreatePool(const std::string& name, int size, int maxSize, engine::SceneObject& original);
    /// Returns null if there is no such pool.
    SceneObjectPool* GetPool(const std::string& name) const;

    /// Returns an object with its effects started, or null if there is no such pool. The object still lies below the
    /// pools' root or at the top of the scene, so the caller has to move it.
    engine::SceneObject* Get(const std::string& name) const;
    /// Parks the object again. Without such a pool the object stays where it is.
    void Release(const std::string& name, engine::SceneObject& object) const;
    /// Forgets all pools and destroys all parked objects.
    void Clear();

private:
    engine::SceneObject& Root(engine::Handle<engine::SceneObject>& root, const char* name, bool isActive);

    engine::Handle<engine::SceneObject> m_PoolRootObject;
    engine::Handle<engine::SceneObject> m_PoolRootUI;
    std::map<std::string, std::unique_ptr<SceneObjectPool>> m_SceneObjectPools;
};

} // namespace drevan
