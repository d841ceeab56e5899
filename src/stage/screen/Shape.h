#pragma once

#include "engine/Colour.h"
#include "engine/Vector2.h"
#include "stage/Renderer.h"

#include <vector>

namespace drevan::stage {

/// A polygon without dents, or a line through several points, with a colour for each corner.
class Shape : public Renderer {
public:
    std::vector<engine::Vector2> points;
    std::vector<engine::Colour> colours; ///< the last one goes for all that lack one
    float line = 0;                      ///< how thick the line is; 0 for a filled polygon
    bool hasRoundEnds = false;           ///< of the line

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
