/*
 * Tests spheres against the visible volume, turns pixels into world rays and builds the clip
 * matrix, all from fromWorld and half sizes that grow with distance unless the view is flat.
 */
#include "stage/View.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

using engine::Vector3;

bool View::Sees(const Sphere& sphere) const
{
    const Vector3 p = fromWorld * sphere.centre;
    if (p.z + sphere.radius < near || p.z - sphere.radius > far) return false;
    // Each axis is tested alone, so a sphere just outside a corner may still pass.
    const auto isInside = [&](float side, float half) {
        if (isFlat) return std::abs(side) - sphere.radius < half;
        // The distance of the centre from the slanted side of the view frustum.
        return (std::abs(side) - p.z * half) / std::sqrt(1 + half * half) < sphere.radius;
    };
    return isInside(p.x, halfWidth) && isInside(p.y, halfHeight);
}

Ray View::Through(engine::Vector2 pixel) const
{
    const engine::Matrix toWorld = fromWorld.Inverse();
    // Pixel 0 gives -halfWidth, the middle of the frame 0.
    const float x = (2 * pixel.x / float(pixelWidth) - 1) * halfWidth;
    const float y = (2 * pixel.y / float(pixelHeight) - 1) * halfHeight;
    if (isFlat) return {toWorld * Vector3{x, y, 0}, toWorld.z};
    return {toWorld.origin, toWorld.Direction({x, y, 1})};
}

std::array<float, 16> View::ToClip() const
{
    const float depth = far - near;
    // The entries of the projection matrix: a factor for each axis, and the offset of the depth.
    const float x = 1 / halfWidth;
    const float y = 1 / halfHeight;
    const float z = isFlat ? 2 / depth : (far + near) / depth;
    // With this offset, z = near ends at -1 and z = far at 1 after the division by w.
    const float depthOffset = isFlat ? -(far + near) / depth : -2 * far * near / depth;
    const auto column = [&](Vector3 v, float w) {
        return std::array{v.x * x, v.y * y, v.z * z + depthOffset * w, isFlat ? w : v.z};
    };
    std::array<float, 16> all;
    const Vector3 axes[] = {fromWorld.x, fromWorld.y, fromWorld.z, fromWorld.origin};
    // Only the origin is a point: its w of 1 brings in the depth offset.
    for (int i = 0; i < 4; ++i)
        std::ranges::copy(column(axes[i], i == 3), all.begin() + i * 4);
    return all;
}

} // namespace drevan::stage
