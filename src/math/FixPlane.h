#pragma once

#include "math/SVector3.h"

#include <array>

namespace drevan {

/// A plane in space. Vector 0 is its normal and vector 1 one of its points. Any other index throws std::out_of_range.
class FixPlane {
public:
    FixPlane() = default;
    FixPlane(SVector3 normal, SVector3 point) : vectors{normal, point} {}

    SVector3 GetVector(int32_t i) const { return vectors.at(i); }
    void SetVector(int32_t i, SVector3 v) { vectors.at(i) = v; }
    /// Returns the offset for which (normal . p) + offset is 0 for every point p of the plane.
    SFix GetOffset() const { return -vectors[0].Dot(vectors[1]); }

private:
    std::array<SVector3, 2> vectors;
};

} // namespace drevan
