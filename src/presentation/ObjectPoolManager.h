#pragma once

#include "engine/SceneObject.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace drevan {

/// Copies of a template that are used again and again. Those that nobody uses now are parked below the pools' root.
class SceneObjectPool {
public:
    SceneObjectPool(std::string poolName, int poolSize, engine::SceneObject& poolObjectTemplate,
                    engine::SceneObject& poolRoot);

    /// The one that was parked last, or a new one.
    engine::SceneObject* Take();
    void Park(engine::SceneObject& object);

private:
    engine::SceneObject* MakeCopy() const;

    const std::string poolName;
    const engine::Handle<engine::SceneObject> poolObjectTemplate;
    const engine::Handle<engine::SceneObject> poolRoot;
    std::vector<engine::Handle<engine::SceneObject>> availableObjStack;
};

/// Keeps pools of scene objects by name, for effects and widgets that come and go all the time. It stands under the
/// facade key "ObjectPoolManager".
class ObjectPoolManager : public engine::Component {
public:
    /// All that is parked there is hidden.
    engine::SceneObject& PoolRootObject();
    /// Widgets that are parked here go on being active.
    engine::SceneObject& UIRootObject();

    /// Takes the place of a pool of the same name. The pool grows as it must, whatever its largest size.
    SceneObjectPool* CreatePool(const std::string& name, int size, int maxSize, engine::SceneObject& original);
    /// Null when there is none.
    SceneObjectPool* GetPool(const std::string& name) const;

    /// One to use, with its effects started, below the pools' root or at the top of the scene; null without such a
    /// pool.
    engine::SceneObject* Get(const std::string& name) const;
    /// Takes it back. Without such a pool it stays where it is.
    void Release(const std::string& name, engine::SceneObject& object) const;
    /// Forgets all pools and destroys all that is parked.
    void Clear();

private:
    engine::SceneObject& Root(engine::Handle<engine::SceneObject>& root, const char* name, bool isActive);

    engine::Handle<engine::SceneObject> m_PoolRootObject;
    engine::Handle<engine::SceneObject> m_PoolRootUI;
    std::map<std::string, std::unique_ptr<SceneObjectPool>> m_SceneObjectPools;
};

} // namespace drevan
