#pragma once

#include "engine/Handle.h"
#include "engine/Matrix.h"

namespace drevan::engine {

class SceneObject;

/// The position, rotation and scale of a scene object. They are stored relative to its parent; world values follow from
/// them.
class Transform : public Tracked {
public:
    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position) { Move(localPosition, position); }
    void SetLocalRotation(Quaternion rotation) { Move(localRotation, rotation); }
    void SetLocalScale(Vector3 scale) { Move(localScale, scale); }
    /// The point, in the parent's coordinates, to which the local position is relative. On screens, the layout sets it.
    Vector3 Base() const { return base; }
    void SetBase(Vector3 point)
    {
        if (point != base) Move(base, point);
    }

    Vector3 Position() const { return WorldMatrix().origin; }
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    /// The product of the scales of the object and all its parents.
    Vector3 Scale() const;
    void SetScale(Vector3 scale);

    SceneObject& Object() const { return *object; }

    /// The matrix from the object's coordinates to the world's. It is computed only after a change.
    const Matrix& WorldMatrix() const;
    Vector3 ToWorld(Vector3 localPoint) const { return WorldMatrix() * localPoint; }
    Vector3 ToLocal(Vector3 worldPoint) const;

private:
    friend class SceneObject;

    template <class T>
    void Move(T& part, T value)
    {
        part = value;
        InvalidateWorld();
    }
    /// Marks the world matrix as out of date, after the object or one of its parents has moved.
    void InvalidateWorld();
    const Transform* Parent() const;

    Vector3 base;
    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
    SceneObject* object = nullptr;
    mutable Matrix world;
    mutable bool isWorldValid = false; ///< `world` is up to date, and so is the parent's
};

} // namespace drevan::engine
