/*
 * Registers the engine's vectors, quaternions and transforms with an interpreter, so that scripts
 * can calculate with them and place objects. Each function builds one script::Class on the given
 * state and chains entries onto it: fields and engine methods are bound by pointer, operators by
 * small lambdas under Lua's metamethod names. The functions share no state and don't call each
 * other.
 */
#include "engine/SceneObject.h"
#include "script/Class.h"

namespace drevan {

void RegisterVector3(script::State& state)
{
    using engine::Vector3;
    // Lua passes operands to __mul in the order written, and the lambda takes the vector first: v
    // * 2 fits it, 2 * v doesn't.
    script::Class<Vector3>(state, "Vector3")
        .Constructor<>()
        .Static("New",
                [](float x, float y, float z) {
                    return Vector3{x, y, z};
                })
        .Field("x", &Vector3::x)
        .Field("y", &Vector3::y)
        .Field("z", &Vector3::z)
        .Static("__add", [](Vector3 a, Vector3 b) { return a + b; })
        .Static("__sub", [](Vector3 a, Vector3 b) { return a - b; })
        .Static("__mul", [](Vector3 a, float s) { return a * s; })
        .Static("Dot", [](Vector3 a, Vector3 b) { return Dot(a, b); })
        .Static("Cross", [](Vector3 a, Vector3 b) { return Cross(a, b); });
}

void RegisterQuaternion(script::State& state)
{
    using engine::Quaternion;
    using engine::Vector3;
    // The two __mul entries differ only in their second operand: a quaternion combines two
    // rotations, a vector is rotated.
    script::Class<Quaternion>(state, "Quaternion")
        .Constructor<>()
        .Field("x", &Quaternion::x)
        .Field("y", &Quaternion::y)
        .Field("z", &Quaternion::z)
        .Field("w", &Quaternion::w)
        .Static("FromEuler", &Quaternion::FromEuler)
        .Function("ToEuler", &Quaternion::ToEuler)
        .Static("__mul", [](Quaternion a, Quaternion b) { return a * b; })
        .Static("__mul", [](Quaternion q, Vector3 v) { return q * v; });
}

void RegisterTransform(script::State& state)
{
    using engine::Transform;
    script::Class<Transform>(state, "Transform")
        .Property("gameObject", &Transform::Object)
        .Property("localPosition", &Transform::LocalPosition, &Transform::SetLocalPosition)
        .Property("localRotation", &Transform::LocalRotation, &Transform::SetLocalRotation)
        .Property("localScale", &Transform::LocalScale, &Transform::SetLocalScale)
        .Property("position", &Transform::Position, &Transform::SetPosition)
        .Property("rotation", &Transform::Rotation, &Transform::SetRotation)
        .Property("scale", &Transform::Scale, &Transform::SetScale)
        .Function("ToWorld", &Transform::ToWorld)
        .Function("ToLocal", &Transform::ToLocal);
}

} // namespace drevan
