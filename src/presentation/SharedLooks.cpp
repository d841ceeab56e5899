/*
 * Caches materials by key and merged meshes by the list of their parts. Each request first drops
 * the entries whose asset is no longer shared, then returns the stored asset or makes and stores a
 * new one.
 */
#include "presentation/SharedLooks.h"

#include <algorithm>

namespace drevan {

SharedLooks::Material SharedLooks::Get(const std::string& key, const std::function<Material()>& make)
{
    std::erase_if(materials, [](const auto& entry) { return !entry.second.IsShared(); });
    Material& material = materials[key];
    if (!material) material = make();
    return material;
}

SharedLooks::Mesh SharedLooks::Merge(std::vector<Mesh> parts)
{
    std::erase_if(merged, [](const Merged& entry) { return !entry.mesh.IsShared(); });
    // The parts are compared in order, so the same meshes in another order give another merged
    // mesh.
    const auto known = std::ranges::find(merged, parts, &Merged::parts);
    if (known != merged.end()) return known->mesh;
    std::vector<stage::Mesh::Part> sources;
    for (const Mesh& part : parts)
        sources.push_back({part.Get(), {}, {}});
    const Mesh mesh = stage::Mesh::Merge(sources);
    merged.push_back({std::move(parts), mesh});
    return mesh;
}

} // namespace drevan
