#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "engine/Vector3.h"
#include "stage/Renderer.h"

#include <vector>

namespace drevan::stage {

class Material;

/// A line on the ground through several points in the local coordinates of its object. It covers the ground and is
/// covered by everything that stands on it.
class GroundLine : public Renderer {
public:
    GroundLine() = default;
    GroundLine(std::vector<engine::Vector3> points, float width, engine::Colour colour = {})
        : points(std::move(points)), width(width), colour(colour)
    {
    }
    /// Returns the points of a circle or of an arc, with angles in degrees from the x axis towards the z axis.
    static std::vector<engine::Vector3> Arc(engine::Vector3 centre, float radius, float from = 0, float to = 360);

    std::vector<engine::Vector3> points;
    float width = 0.12f;
    engine::Colour colour;

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("points", &GroundLine::points)
            .Field("width", &GroundLine::width)
            .Field("colour", &GroundLine::colour);
    }
};

} // namespace drevan::stage
