/*
 * Derives world values from the local ones along the chain of parents. A setter changes a local
 * part and discards the cached matrices of the object and its descendants; WorldMatrix rebuilds
 * them on demand. The world setters convert their argument into the parent's coordinates and then
 * use the local setters.
 */
#include "engine/Transform.h"

#include "engine/Scene.h"
#include "engine/SceneObject.h"

namespace drevan::engine {

namespace {
Vector3 Multiply(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

/// Divides component by component. The result is 0 where b is 0, since a flattened axis can't be restored.
Vector3 Divide(Vector3 a, Vector3 b)
{
    return {b.x == 0 ? 0 : a.x / b.x, b.y == 0 ? 0 : a.y / b.y, b.z == 0 ? 0 : a.z / b.z};
}
} // namespace

const Transform* Transform::Parent() const
{
    object->scene.CheckThread();
    return object->parent ? &object->parent->transform : nullptr;
}

void Transform::InvalidateWorld()
{
    if (!isWorldValid) return; // then the children's matrices have been discarded already
    isWorldValid = false;
    for (const auto& child : object->children)
        child->transform.InvalidateWorld();
}

const Matrix& Transform::WorldMatrix() const
{
    if (!isWorldValid) {
        world = Matrix::From(base + localPosition, localRotation, localScale);
        // This also makes the parent's matrix valid. InvalidateWorld relies on that when it stops
        // at an object that is already invalid.
        if (const Transform* parent = Parent()) world = parent->WorldMatrix() * world;
        isWorldValid = true;
    }
    return world;
}

Vector3 Transform::ToLocal(Vector3 worldPoint) const
{
    if (const Transform* parent = Parent()) worldPoint = parent->ToLocal(worldPoint);
    // Undoes the steps of WorldMatrix in reverse: position, rotation, then scale.
    return Divide(Inverse(localRotation) * (worldPoint - base - localPosition), localScale);
}

void Transform::SetPosition(Vector3 position)
{
    const Transform* parent = Parent();
    // With a parent at x = 10 with scale 2 and a base of 1, world x = 16 is 3 for the parent and
    // gives a local x of 2.
    SetLocalPosition((parent ? parent->ToLocal(position) : position) - base);
}

Quaternion Transform::Rotation() const
{
    Quaternion rotation = localRotation;
    for (const Transform* parent = Parent(); parent; parent = parent->Parent())
        rotation = parent->localRotation * rotation;
    return rotation;
}

void Transform::SetRotation(Quaternion rotation)
{
    const Transform* parent = Parent();
    SetLocalRotation(parent ? Inverse(parent->Rotation()) * rotation : rotation);
}

Vector3 Transform::Scale() const
{
    Vector3 scale = localScale;
    for (const Transform* parent = Parent(); parent; parent = parent->Parent())
        scale = Multiply(parent->localScale, scale);
    return scale;
}

void Transform::SetScale(Vector3 scale)
{
    const Transform* parent = Parent();
    // A parent's scale of 2 and a wanted 6 give a local 3; on an axis that a parent has flattened,
    // the local scale becomes 0.
    SetLocalScale(parent ? Divide(scale, parent->Scale()) : scale);
}

} // namespace drevan::engine
