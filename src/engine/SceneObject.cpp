/*
 * Keeps the tree of scene objects: each object owns its children and components, and points back
 * to its parent without owning it. Moving an object, switching it on or off and attaching a
 * component end in the scene's ApplyActivity, because each can change which components are active.
 * Destruction has two steps: Destroy only queues the object with the scene, and RemoveEnded later
 * deletes the children marked as ended.
 */
#include "engine/SceneObject.h"

#include "engine/Log.h"
#include "engine/Scene.h"

#include <algorithm>

namespace drevan::engine {

namespace {
template <class T>
std::unique_ptr<T> ReleaseFrom(std::vector<std::unique_ptr<T>>& list, const T& item)
{
    // The item must be in the list, since the result of the search is used unchecked.
    const auto found = std::find_if(list.begin(), list.end(), [&](const auto& entry) { return entry.get() == &item; });
    std::unique_ptr<T> released = std::move(*found);
    list.erase(found);
    return released;
}
} // namespace

SceneObject::SceneObject(Scene& scene, std::string name) : name(std::move(name)), scene(scene)
{
    transform.object = this;
}

SceneObject::~SceneObject() = default;

void SceneObject::CheckThread() const { scene.CheckThread(); }

// Top-level objects have one of the scene's own roots as parent. That root has no parent itself,
// so it is hidden here and null is returned.
SceneObject* SceneObject::Parent() const { return parent && parent->parent ? parent : nullptr; }

void SceneObject::SetParent(SceneObject* newParent, bool keepWorld)
{
    CheckThread();
    if (!newParent) newParent = scene.root.get();
    // IsBelow is also true for the object itself, so this refuses both itself and its descendants.
    // A cycle would make the upward recursions endless.
    if (newParent->IsBelow(*this))
        return Log::Error("{} can't become a child of its own descendant {}", name, newParent->name);
    if (newParent == parent) return;

    // Read before the move, while the old parent still determines the place in the world.
    const Vector3 position = transform.Position();
    const Quaternion rotation = transform.Rotation();
    const Vector3 scale = transform.Scale();

    newParent->children.push_back(parent->Release(*this));
    parent = newParent;
    transform.InvalidateWorld();
    if (keepWorld) {
        transform.SetPosition(position);
        transform.SetRotation(rotation);
        transform.SetScale(scale);
    }
    scene.ApplyActivity(*this);
}

bool SceneObject::IsBelow(const SceneObject& other) const
{
    return this == &other || (parent && parent->IsBelow(other));
}

std::unique_ptr<Component> SceneObject::Release(Component& component) { return ReleaseFrom(components, component); }

std::unique_ptr<SceneObject> SceneObject::Release(SceneObject& child) { return ReleaseFrom(children, child); }

void SceneObject::RemoveEnded()
{
    const auto first =
        std::stable_partition(children.begin(), children.end(), [](const auto& child) { return !child->ended; });
    // The removed children live on in this local list until the function returns, so their
    // destructors run when the list of children is already in order again.
    const std::vector<std::unique_ptr<SceneObject>> removed(std::make_move_iterator(first),
                                                            std::make_move_iterator(children.end()));
    children.erase(first, children.end());
}

SceneObject* SceneObject::Find(std::string_view path) const
{
    CheckThread();
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : children) {
        if (child->name != first) continue;
        // Goes on to the next child of the same name if the rest of the path isn't below this one.
        // With two children "Btn", "Btn/Image" finds the image even if only the second has it.
        SceneObject* found = slash == path.npos ? child.get() : child->Find(path.substr(slash + 1));
        if (found) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view wanted) const
{
    for (const auto& child : children) {
        if (child->name == wanted) return child.get();
        if (SceneObject* found = child->FindBelow(wanted)) return found;
    }
    return nullptr;
}

bool SceneObject::IsActive() const { return activeSelf && (!parent || parent->IsActive()); }

void SceneObject::SetActive(bool on)
{
    CheckThread();
    if (on == activeSelf) return;
    activeSelf = on;
    scene.ApplyActivity(*this);
}

void SceneObject::Destroy()
{
    CheckThread();
    scene.doomedObjects.push_back(this);
}

void SceneObject::SurviveLoads()
{
    CheckThread();
    SceneObject* top = this;
    // Only the topmost object gets the mark: for C in A/B/C that is A.
    while (top->Parent())
        top = top->Parent();
    top->survivesLoads = true;
}

void SceneObject::Attach(std::unique_ptr<Component> component, const ComponentType& type)
{
    CheckThread();
    component->type = &type;
    component->object = this;
    components.push_back(std::move(component));
    // Type and object must be set by now, because this may already call the component's hooks.
    scene.ApplyActivity(*components.back());
}

} // namespace drevan::engine
