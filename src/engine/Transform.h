#pragma once

#include "engine/Handle.h"
#include "engine/Matrix.h"

namespace drevan::engine {

class SceneObject;

/// Where a scene object stands: relative to its parent, which is what is kept, or in the world.
class Transform : public Tracked {
public:
    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position) { Move(localPosition, position); }
    void SetLocalRotation(Quaternion rotation) { Move(localRotation, rotation); }
    void SetLocalScale(Vector3 scale) { Move(localScale, scale); }
    /// The point of the parent from which the local position counts. On a screen the layout sets it.
    Vector3 Base() const { return base; }
    void SetBase(Vector3 point)
    {
        if (point != base) Move(base, point);
    }

    Vector3 Position() const { return WorldMatrix().origin; }
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    /// The scales of the object and all its parents, multiplied.
    Vector3 Scale() const;
    void SetScale(Vector3 scale);

    SceneObject& Object() const { return *object; }

    /// From the object's own frame to the world. Worked out once after each change.
    const Matrix& WorldMatrix() const;
    Vector3 ToWorld(Vector3 localPoint) const { return WorldMatrix() * localPoint; }
    Vector3 ToLocal(Vector3 worldPoint) const;

private:
    friend class SceneObject;

    template <class T>
    void Move(T& part, T value)
    {
        part = value;
        ForgetWorld();
    }
    /// It or one of its parents was moved.
    void ForgetWorld();
    const Transform* Parent() const;

    Vector3 base;
    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
    SceneObject* object = nullptr;
    mutable Matrix world;
    mutable bool knowsWorld = false; ///< only when its parent does too
};

} // namespace drevan::engine
