#include "engine/Transform.h"

#include "engine/Scene.h"
#include "engine/SceneObject.h"

namespace drevan::engine {

namespace {
Vector3 Multiply(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

/// 0 where b is 0: what was flattened has no way back.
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

Matrix Transform::WorldMatrix() const
{
    const Matrix own = Matrix::From(localPosition, localRotation, localScale);
    const Transform* parent = Parent();
    return parent ? parent->WorldMatrix() * own : own;
}

Vector3 Transform::ToWorld(Vector3 localPoint) const
{
    for (const Transform* at = this; at; at = at->Parent())
        localPoint = at->localPosition + at->localRotation * Multiply(at->localScale, localPoint);
    return localPoint;
}

Vector3 Transform::ToLocal(Vector3 worldPoint) const
{
    if (const Transform* parent = Parent()) worldPoint = parent->ToLocal(worldPoint);
    return Divide(Inverse(localRotation) * (worldPoint - localPosition), localScale);
}

void Transform::SetPosition(Vector3 position)
{
    const Transform* parent = Parent();
    localPosition = parent ? parent->ToLocal(position) : position;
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
    localRotation = parent ? Inverse(parent->Rotation()) * rotation : rotation;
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
    localScale = parent ? Divide(scale, parent->Scale()) : scale;
}

} // namespace drevan::engine
