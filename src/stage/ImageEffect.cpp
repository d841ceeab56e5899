/*
 * Lets an image effect copy a camera's frame or fill it, or another texture, with a material,
 * using a square that covers the whole view.
 */
#include "stage/ImageEffect.h"

#include "stage/Drawing.h"

namespace drevan::stage {

void DrawnFrame::CopyTo(const Texture& texture) const { drawing.CopyTo(texture); }

void DrawnFrame::Cover(const Material& with, const Texture* texture) const
{
    drawing.DrawInto(texture ? texture : target);
    View view; // x and y from -1 to 1
    view.isFlat = true;
    view.near = -1;
    view.far = 1;
    DrawList list(view);
    constexpr uint32_t kTriangles[] = {0, 1, 2, 0, 2, 3};
    // v runs against y because textures are measured from their top edge.
    const Vertex vertices[] = {{.position = {-1, -1, 0}, .u = 0, .v = 1},
                               {.position = {1, -1, 0}, .u = 1, .v = 1},
                               {.position = {1, 1, 0}, .u = 1, .v = 0},
                               {.position = {-1, 1, 0}, .u = 0, .v = 0}};
    list.Add(with, vertices, kTriangles, {});
    drawing.Draw(list, {}, 0);
    // Without this, whatever is drawn next would still go into `texture`.
    drawing.DrawInto(target);
}

} // namespace drevan::stage
