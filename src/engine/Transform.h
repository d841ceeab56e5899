#pragma once

#include "engine/Handle.h"
#include "engine/Matrix.h"

namespace drevan::engine {

class SceneObject;

/// Where a scene object stands: the fields are relative to its parent, the functions speak of the world.
class Transform : public Tracked {
public:
    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};

    Vector3 Position() const { return ToWorld({}); }
    void SetPosition(Vector3 position);
    Quaternion Rotation() const;
    void SetRotation(Quaternion rotation);
    /// The scales of the object and all its parents, multiplied.
    Vector3 Scale() const;
    void SetScale(Vector3 scale);

    SceneObject& Object() const { return *object; }

    /// From the object's own frame to the world.
    Matrix WorldMatrix() const;
    Vector3 ToWorld(Vector3 localPoint) const;
    Vector3 ToLocal(Vector3 worldPoint) const;

private:
    friend class SceneObject;
    const Transform* Parent() const;

    SceneObject* object = nullptr;
};

} // namespace drevan::engine
