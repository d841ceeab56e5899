#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"

#include <vector>

namespace drevan::stage {

/// Limits the area where a widget can be touched to a polygon.
class TouchShape : public engine::Component {
public:
    std::vector<engine::Vector2> points; ///< in the object's local coordinates

    bool Contains(engine::Vector2 place) const
    {
        bool isInside = false; // a line to the right crosses an odd number of edges
        for (size_t i = 0, previous = points.size() - 1; i < points.size(); previous = i++) {
            const engine::Vector2 a = points[i], b = points[previous];
            if ((a.y > place.y) != (b.y > place.y) && place.x < a.x + (b.x - a.x) * (place.y - a.y) / (b.y - a.y))
                isInside = !isInside;
        }
        return isInside;
    }
    static void Describe(auto& fields) { fields.Field("points", &TouchShape::points); }
};

} // namespace drevan::stage
