#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Vector2.h"
#include "engine/Vector3.h"
#include "stage/Material.h"
#include "stage/Renderer.h"

#include <vector>

namespace drevan::stage {

/// A ribbon through several points of the world that always turns its broad side to the camera.
class Line : public Renderer {
public:
    std::vector<engine::Vector3> points;
    bool isLocal = true;               ///< the points are measured from its object
    engine::Vector2 width{0.1f, 0.1f}; ///< at its start and its end
    engine::Colour colour;             ///< at its start
    engine::Colour endColour;
    engine::Asset<Material> material; ///< its texture lies once along all of it; plain without one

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
