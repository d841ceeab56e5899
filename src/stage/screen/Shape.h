#pragma once

#include "engine/Colour.h"
#include "engine/Vector2.h"
#include "stage/Renderer.h"

#include <vector>

namespace drevan::stage {

/// A convex polygon, or a line through several points, with a colour for each point.
class Shape : public Renderer {
public:
    std::vector<engine::Vector2> points;
    std::vector<engine::Colour> colours; ///< the last colour is used for all further points
    float line = 0;                      ///< width of the line; 0 for a filled polygon
    bool hasRoundEnds = false;           ///< only for lines

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("points", &Shape::points)
            .Field("colours", &Shape::colours)
            .Field("line", &Shape::line)
            .Field("hasRoundEnds", &Shape::hasRoundEnds);
    }
};

} // namespace drevan::stage
