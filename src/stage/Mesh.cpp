#include "stage/Mesh.h"

#include <algorithm>

namespace drevan::stage {

using engine::Vector3;

Mesh::Mesh(std::vector<Corner> corners, std::vector<uint32_t> triangles, std::vector<Bone> bones)
    : corners(std::move(corners)), triangles(std::move(triangles)), bones(std::move(bones))
{
}

const Sphere& Mesh::Bounds() const
{
    if (isMeasured) return bounds;
    isMeasured = true;
    bounds = {};
    if (bones.empty() && !corners.empty()) {
        Vector3 least = corners[0].place, most = least;
        for (const Corner& corner : corners) {
            const Vector3 p = corner.place;
            least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
            most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
        }
        bounds.centre = (least + most) * 0.5f;
    }
    for (const Corner& corner : corners) {
        const Vector3 place = bones.empty() ? corner.place : bones[corner.bones[0]].fromMesh * corner.place;
        bounds.radius = std::max(bounds.radius, (place - bounds.centre).Length());
    }
    return bounds;
}

} // namespace drevan::stage
