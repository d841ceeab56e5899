/*
 * Finds what a ray hits among oriented boxes. Enabled boxes register themselves in the list of the
 * Boxes subsystem, and Cast walks that list, asks each box on a wanted layer for its distance and
 * keeps the nearest.
 */
#include "stage/effects/Box.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <utility>

namespace drevan::stage {

using engine::Vector3;

void Box::OnEnable() { GetEngine().Get<Boxes>().all.push_back(this); }
void Box::OnDisable() { std::erase(GetEngine().Get<Boxes>().all, this); }

std::optional<float> Box::Intersect(const Ray& ray) const
{
    const engine::Matrix toObject = Object().transform.WorldMatrix().Inverse();
    const Vector3 from = toObject * ray.from - centre, direction = toObject.Direction(ray.direction),
                  half = size * 0.5f;
    // The ray is inside the box once it has entered the box's range on every axis, until it leaves the first of them.
    float enters = 0, leaves = std::numeric_limits<float>::infinity();
    for (const auto& [at, step, reach] :
         {std::tuple(from.x, direction.x, half.x), {from.y, direction.y, half.y}, {from.z, direction.z, half.z}})
    {
        if (step == 0 && !(std::abs(at) <= reach)) return {};
        if (step == 0) continue;
        // With reach 0.5, at -2 and step 1, the ray is within this axis from 1.5 to 2.5.
        const auto [first, last] = std::minmax({(-reach - at) / step, (reach - at) / step});
        enters = std::max(enters, first);
        leaves = std::min(leaves, last);
    }
    // A ray that starts inside gives 0, and a box entirely behind it has a negative `leaves`,
    // which counts as a miss.
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

std::optional<Boxes::Hit> Boxes::Cast(Ray ray, float length, uint32_t layers) const
{
    // Unit length makes the distances from Intersect comparable with `length`.
    ray.direction = ray.direction.Normalized();
    std::optional<Hit> hit;
    for (Box* box : all) {
        if (!HasLayer(layers, box->Object().layer)) continue;
        const std::optional<float> distance = box->Intersect(ray);
        if (!distance || *distance > length) continue;
        length = *distance;
        hit = {box, ray.from + ray.direction * length};
    }
    return hit;
}

} // namespace drevan::stage
