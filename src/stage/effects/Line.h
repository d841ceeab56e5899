#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Vector2.h"
#include "engine/Vector3.h"
#include "stage/Material.h"
#include "stage/Renderer.h"

#include <vector>

namespace drevan::stage {

/// A ribbon through several points that always turns its broad side to the camera.
class Line : public Renderer {
public:
    std::vector<engine::Vector3> points;
    bool isLocal = true;               ///< the points are in the object's local coordinates, not in the world's
    engine::Vector2 width{0.1f, 0.1f}; ///< at the start and at the end, in metres
    engine::Colour colour;             ///< at the start
    engine::Colour endColour;
    /// Its texture is stretched along the whole line. Without a material the line has plain colours.
    engine::Asset<Material> material;

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("points", &Line::points)
            .Field("local", &Line::isLocal)
            .Field("width", &Line::width)
            .Field("colour", &Line::colour)
            .Field("endColour", &Line::endColour)
            .Field("material", &Line::material);
    }
};

} // namespace drevan::stage
