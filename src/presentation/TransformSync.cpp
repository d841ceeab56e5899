#include "presentation/TransformSync.h"

#include "math/SQuaternion.h"

namespace drevan {

void TransformSync::Apply(const SVector3& position, const SQuaternion& rotation) const
{
    // The displayed world has y and z swapped, so rotations go the other way round.
    using engine::Quaternion;
    const engine::Vector3 angles = rotation.ToEulerFloat() * -engine::kDegrees;
    transform->SetPosition(position.RevertToVec3());
    transform->SetRotation(Quaternion::FromEuler({angles.x, 0, 0}) * Quaternion::FromEuler({0, 0, angles.y}) *
                           Quaternion::FromEuler({0, angles.z, 0}));
}

} // namespace drevan
