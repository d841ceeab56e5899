#include "stage/DrawList.h"

namespace drevan::stage {

void DrawList::Add(const Mesh& mesh, const Material& material, std::span<const engine::Matrix> at)
{
    const float distance = (view.fromWorld * at[0].origin).z;
    items.push_back({&material, &mesh, uint32_t(places.size()), uint32_t(at.size()), distance});
    places.insert(places.end(), at.begin(), at.end());
}

void DrawList::Add(const Material& material, std::span<const Corner> newCorners, std::span<const uint32_t> newTriangles,
                   engine::Vector3 middle)
{
    const float distance = (view.fromWorld * middle).z;
    items.push_back({&material, nullptr, uint32_t(triangles.size()), uint32_t(newTriangles.size()), distance});
    for (const uint32_t corner : newTriangles)
        triangles.push_back(uint32_t(corners.size()) + corner);
    corners.insert(corners.end(), newCorners.begin(), newCorners.end());
}

} // namespace drevan::stage
