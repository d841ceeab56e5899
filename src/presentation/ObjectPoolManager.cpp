/*
 * Recycles scene objects so that frequent effects and widgets needn't be created and destroyed
 * each time. Release parks an object on its pool's stack, stopped and hung below a shared root,
 * and Get takes the top of that stack or has the template copied. The stacks hold handles rather
 * than the objects themselves, so one that was destroyed elsewhere leaves an empty handle, which
 * Take skips.
 */
#include "presentation/ObjectPoolManager.h"

#include "engine/Log.h"
#include "engine/Scene.h"
#include "presentation/ParticalMgr.h"
#include "services/Base.h"

#include <algorithm>

namespace drevan {

ObjectPoolManager* Base::ObjPoolManager() const { return facade().GetManager<ObjectPoolManager>("ObjectPoolManager"); }

using engine::SceneObject;

// Fills the stack in advance; with a size of 0 the first Take makes the first copy. The template
// has just been passed by reference, so MakeCopy can't return null here.
SceneObjectPool::SceneObjectPool(std::string name, int size, SceneObject& original, SceneObject& root)
    : poolName(std::move(name)), poolObjectTemplate(&original), poolRoot(&root)
{
    for (int i = 0; i < size; ++i)
        Park(*MakeCopy());
}

// Returns null if the template was destroyed after the pool was made. Take and Park start and stop
// the effects through the ParticalMgr added here.
SceneObject* SceneObjectPool::MakeCopy() const
{
    if (!poolObjectTemplate) return nullptr;
    SceneObject& copy = poolObjectTemplate->GetScene().Instantiate(*poolObjectTemplate);
    copy.AddComponent<ParticalMgr>();
    return &copy;
}

SceneObject* SceneObjectPool::Take()
{
    SceneObject* object = nullptr;
    while (!object && !availableObjStack.empty()) { // some may have been destroyed in the meantime
        object = availableObjStack.back().Get();
        availableObjStack.pop_back();
    }
    if (!object) object = MakeCopy();
    if (auto* effects = object ? object->GetComponent<ParticalMgr>() : nullptr) effects->Play();
    return object;
}

void SceneObjectPool::Park(SceneObject& object)
{
    // An object parked twice would be handed out twice.
    if (std::ranges::any_of(availableObjStack, [&](const auto& parked) { return parked.Get() == &object; }))
        return engine::Log::Error("Something from the pool {} was returned twice", poolName);
    if (auto* effects = object.GetComponent<ParticalMgr>()) effects->Stop();
    availableObjStack.emplace_back(&object);
    object.SetParent(poolRoot.Get(), false);
    object.transform.SetLocalPosition({});
}

SceneObject& ObjectPoolManager::Root(engine::Handle<SceneObject>& root, const char* name, bool isActive)
{
    // Also true if the root was destroyed in the meantime; then a new one is made.
    if (!root) {
        root = &Object().GetScene().Create(name, &Object());
        root->transform.SetLocalPosition({10000, -10000, 10000}); // out of sight
        root->SetActive(isActive);
    }
    return *root;
}

SceneObject& ObjectPoolManager::PoolRootObject() { return Root(m_PoolRootObject, "ObjectPool", false); }

SceneObject& ObjectPoolManager::UIRootObject() { return Root(m_PoolRootUI, "UIPool", true); }

SceneObjectPool* ObjectPoolManager::CreatePool(const std::string& name, int size, int /*maxSize*/,
                                               SceneObject& original)
{
    auto& pool = m_SceneObjectPools[name];
    // An object taken from a replaced pool is parked in the new one when it is released under the
    // same name.
    pool = std::make_unique<SceneObjectPool>(name, size, original, PoolRootObject());
    return pool.get();
}

SceneObjectPool* ObjectPoolManager::GetPool(const std::string& name) const
{
    const auto pool = m_SceneObjectPools.find(name);
    return pool == m_SceneObjectPools.end() ? nullptr : pool->second.get();
}

SceneObject* ObjectPoolManager::Get(const std::string& name) const
{
    SceneObjectPool* pool = GetPool(name);
    return pool ? pool->Take() : nullptr;
}

void ObjectPoolManager::Release(const std::string& name, SceneObject& object) const
{
    object.name = name;
    if (SceneObjectPool* pool = GetPool(name)) pool->Park(object);
}

// Objects that callers have moved away from the roots survive this. Emptying the handles lets Root
// create new parents for later pools.
void ObjectPoolManager::Clear()
{
    m_SceneObjectPools.clear();
    for (auto* root : {&m_PoolRootObject, &m_PoolRootUI})
        if (*root) (*root)->Destroy();
    m_PoolRootObject = m_PoolRootUI = {};
}

} // namespace drevan
