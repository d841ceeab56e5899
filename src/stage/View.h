#pragma once

#include "engine/Matrix.h"
#include "engine/Vector2.h"
#include "stage/Mesh.h"

#include <array>

namespace drevan::stage {

struct Ray {
    engine::Vector3 from, way;
};

/// Whether a set with a bit for each layer holds that one.
constexpr bool HasLayer(uint32_t layers, int layer) { return layers >> (layer & 31) & 1; }

/// How a picture is taken: from where, and what of it comes where.
struct View {
    engine::Matrix fromWorld; ///< to the camera: x to the right, y up, z ahead
    /// Half the width and height of what is seen, at distance 1; at every distance when the view is flat.
    float halfWidth = 1;
    float halfHeight = 1;
    bool isFlat = false;
    float near = 0.3f;
    float far = 1000;
    int pixelWidth = 0;
    int pixelHeight = 0;
    bool isScreen = false; ///< shows what lies on the screen, not what is in the world

    engine::Vector3 Eye() const { return fromWorld.Inverse().origin; }
    /// How many pixels a metre is at that distance.
    float PixelsPerMetre(float distance) const
    {
        return float(pixelHeight) / (2 * halfHeight * (isFlat ? 1 : distance > near ? distance : near));
    }
    bool Sees(const Sphere& sphere) const;
    /// From the eye through a place of the picture, in pixels from the bottom left.
    Ray Through(engine::Vector2 pixel) const;
    /// From the world to the picture, as the graphics driver wants it, column by column.
    std::array<float, 16> ToClip() const;
};

} // namespace drevan::stage
