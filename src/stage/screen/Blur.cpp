/*
 * Fills a widget's area with a blurred copy of the frame. Draw keeps a smaller texture for the
 * copy in the material and maps the corners of the area to positions in the frame, so that the
 * picture lines up with what lies behind.
 */
#include "stage/screen/Blur.h"

#include "engine/SceneObject.h"
#include "stage/DrawList.h"
#include "stage/screen/Quads.h"
#include "stage/screen/Widget.h"

#include <algorithm>

namespace drevan::stage {

using engine::Vector2;
using engine::Vector3;

void Blur::Draw(DrawList& list)
{
    const auto* widget = Object().GetComponent<Widget>();
    if (!widget) return;
    constexpr int kDownscale = 2; // the copy that is blurred has half the size of the frame
    const View& view = list.view;
    // Halving a frame that is 1 pixel wide gives 0, hence the minimum.
    const std::pair size(std::max(view.pixelWidth / kDownscale, 1), std::max(view.pixelHeight / kDownscale, 1));
    if (!material.texture || material.texture->Size() != size) {
        material.texture = engine::Asset<Texture>::Make(size.first, size.second);
        material.texture->hasMipmaps = material.copiesFrame = true;
    }
    const engine::Matrix& world = Object().transform.WorldMatrix();
    const float distance = (view.fromWorld * world.origin).z;
    material.Set("blur", {reach * view.PixelsPerMetre(distance) * world.x.Length() / kDownscale / 2});

    const auto seenAt = [&](Vector2 corner) { // as a position in the frame, from 0, 0 at the top left to 1, 1
        const Vector3 p = view.fromWorld * (world * Vector3{corner.x, corner.y, 0});
        // A flat view has no perspective to divide by. Otherwise the near distance is the minimum,
        // so corners at or behind the camera don't divide by zero or flip over.
        const float depth = view.isFlat ? 1 : std::max(p.z, view.near);
        return Vector2{(p.x / depth / view.halfWidth + 1) / 2, (1 - p.y / depth / view.halfHeight) / 2};
    };
    const Rect area = widget->Area();
    Quads quads(world);
    quads.Add(area, {seenAt(area.from), seenAt(area.to)}, ToBytes(colour));
    quads.Draw(list, material);
}

} // namespace drevan::stage
