#pragma once

#include "engine/Matrix.h"
#include "engine/Vector2.h"
#include "stage/Mesh.h"

#include <array>

namespace drevan::stage {

struct Ray {
    engine::Vector3 from, direction;
};

/// True if `layers` has the bit of the given layer.
constexpr bool HasLayer(uint32_t layers, int layer) { return layers >> (layer & 31) & 1; }

/// The viewpoint and projection from which something is drawn.
struct View {
    engine::Matrix fromWorld; ///< into camera space: x to the right, y up, z ahead
    /// Half the width and height of the visible area at distance 1 or, in a flat (orthographic) view, at any distance.
    float halfWidth = 1;
    float halfHeight = 1;
    bool isFlat = false;
    float near = 0.3f;
    float far = 1000;
    int pixelWidth = 0;
    int pixelHeight = 0;
    bool isScreen = false; ///< shows a canvas, not the world

    engine::Vector3 Eye() const { return fromWorld.Inverse().origin; }
    /// Returns how many pixels a metre covers at the given distance.
    float PixelsPerMetre(float distance) const
    {
        return float(pixelHeight) / (2 * halfHeight * (isFlat ? 1 : distance > near ? distance : near));
    }
    bool Sees(const Sphere& sphere) const;
    /// Returns the ray from the eye through a point of the frame, in pixels from the bottom left corner.
    Ray Through(engine::Vector2 pixel) const;
    /// Returns the matrix from world to clip space for OpenGL, column by column.
    std::array<float, 16> ToClip() const;
};

} // namespace drevan::stage
