#pragma once

#include "engine/Quaternion.h"

namespace drevan {

/// Smooth movement through a row of rotations (spherical quadrangle interpolation). None of it looks for the shorter
/// way round; a row of which neighbours have a positive dot product takes it.
class QuaternionMath {
public:
    static engine::Quaternion Exp(engine::Quaternion q);
    static engine::Quaternion Log(engine::Quaternion q);
    static engine::Quaternion Add(engine::Quaternion a, engine::Quaternion b);
    static engine::Quaternion Scale(engine::Quaternion q, float factor);
    static engine::Quaternion Normalized(engine::Quaternion q);
    static engine::Quaternion Slerp(engine::Quaternion a, engine::Quaternion b, float t);

    /// The rotation that bends the way past `current` towards its neighbours.
    static engine::Quaternion SquadControl(engine::Quaternion previous, engine::Quaternion current,
                                           engine::Quaternion next);
    /// From q1 (0) to q2 (1), bent by the control rotations a and b.
    static engine::Quaternion Squad(engine::Quaternion q1, engine::Quaternion q2, engine::Quaternion a,
                                    engine::Quaternion b, float t);
    /// From q1 (0) to q2 (1) on the way from q0 to q3.
    static engine::Quaternion SquadSpline(engine::Quaternion q0, engine::Quaternion q1, engine::Quaternion q2,
                                          engine::Quaternion q3, float t);
};

} // namespace drevan
