/*
 * Builds flat shapes as indexed triangles. Corners are moved into the world as they are added, and
 * Draw hands the whole batch to a DrawList at once.
 */
#include "stage/screen/Quads.h"

#include "stage/DrawList.h"

namespace drevan::stage {

void Quads::Add(const Rect& area, const Rect& part, const std::array<Bytes4, 4>& colours)
{
    const Vertex around[] = {
        {{area.from.x, area.from.y, 0}, {}, part.from.x, part.from.y, colours[0]},
        {{area.to.x, area.from.y, 0}, {}, part.to.x, part.from.y, colours[1]},
        {{area.to.x, area.to.y, 0}, {}, part.to.x, part.to.y, colours[2]},
        {{area.from.x, area.to.y, 0}, {}, part.from.x, part.to.y, colours[3]},
    };
    AddFan(around);
}

void Quads::AddFan(std::span<const Vertex> fan)
{
    // Indices continue behind the vertices of earlier calls: a second rectangle starts at 4 and
    // gives the triangles 4, 5, 6 and 4, 6, 7.
    const auto first = uint32_t(vertices.size());
    for (Vertex vertex : fan) {
        vertex.position = object * vertex.position;
        vertices.push_back(vertex);
    }
    for (uint32_t i = 2; i < fan.size(); ++i)
        triangles.insert(triangles.end(), {first, first + i - 1, first + i});
}

void Quads::Draw(DrawList& list, const Material& material)
{
    if (!vertices.empty()) list.Add(material, vertices, triangles, object.origin);
    vertices.clear();
    triangles.clear();
}

} // namespace drevan::stage
