#pragma once

#include "math/IntVector3.h"

namespace drevan {

class Match;

/// From where the user sees the pitch. All views but these show it from the touch line at -y.
struct PitchView {
    enum Kind { Plain = 0, Vertical = 2, Follow = 4, Corner = 10, FreeKick = 11, Penalty = 12 };

    Kind kind = Plain;
    int32_t side = 1; ///< the sign of x toward which a penalty is seen
};

/// Turns what a stick says on the screen into a direction on the pitch. At set pieces it moves an aim, which stays when
/// the stick is let go.
class StickMapping {
public:
    /// Where a set piece aims at first.
    void SetAim(IntVector3 direction);
    /// The aim stays as it is while a kick is charged.
    void Freeze() { isFrozen = true; }

    IntVector3 Map(IntVector3 stick, const PitchView& view, const Match& match);

private:
    IntVector3 MoveCornerAim(IntVector3 stick) const;

    IntVector3 held{};
    int64_t aimAngle = 0; ///< 1/10000 rad
    bool isFrozen = false;
};

} // namespace drevan
