#pragma once

#include "engine/Vector2.h"

#include <algorithm>

namespace drevan::stage {

/// An axis-aligned rectangle. `from` is the lower left corner or, on screens with y downward, the upper left one; `to`
/// is the opposite corner.
struct Rect {
    engine::Vector2 from, to;

    engine::Vector2 Size() const { return to - from; }
    /// Returns a point of the rectangle, given in fractions of its size.
    engine::Vector2 At(engine::Vector2 part) const { return from + Size() * part; }
    bool Contains(engine::Vector2 p) const { return p.x >= from.x && p.x < to.x && p.y >= from.y && p.y < to.y; }
    bool Overlaps(const Rect& other) const
    {
        return from.x < other.to.x && to.x > other.from.x && from.y < other.to.y && to.y > other.from.y;
    }
    /// Returns the area that two rectangles share. If they don't overlap, its width or height is negative.
    friend Rect Common(const Rect& a, const Rect& b)
    {
        return {{std::max(a.from.x, b.from.x), std::max(a.from.y, b.from.y)},
                {std::min(a.to.x, b.to.x), std::min(a.to.y, b.to.y)}};
    }
    /// Returns the smallest rectangle that contains both.
    friend Rect Around(const Rect& a, const Rect& b)
    {
        return {{std::min(a.from.x, b.from.x), std::min(a.from.y, b.from.y)},
                {std::max(a.to.x, b.to.x), std::max(a.to.y, b.to.y)}};
    }
};

} // namespace drevan::stage
