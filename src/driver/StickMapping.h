#pragma once

#include "math/IntVector3.h"

namespace drevan {

class Match;

/// From where the user sees the pitch. All views but these show it from the touch line at -y.
struct PitchView {
    enum Kind { Plain = 0, Vertical = 2, Follow = 4, Corner = 10, FreeKick = 11, Penalty = 12 };

    Kind kind = Plain;
};

/// Turns what a stick says on the screen into a direction on the pitch. At free kicks, corners and penalties it moves
/// an aim, which stays when the stick is let go, and while a kick is charged.
class StickMapping {
public:
    /// Where a set piece aims at first.
    void SetAim(IntVector3 direction);

    IntVector3 Map(IntVector3 stick, const PitchView& view, const Match& match);

private:
    // The way is that of the stick on the pitch.
    IntVector3 RunOrAim(IntVector3 way, const Match& match);
    IntVector3 Aim(IntVector3 way, const Match& match);
    void TurnAim(IntVector3 way, const Match& match);
    IntVector3 MoveCornerAim(IntVector3 stick) const;

    IntVector3 held{};
    int64_t aimAngle = 0;     ///< 1/10000 rad
    int32_t turningSteps = 0; ///< since the stick began to turn the aim
};

} // namespace drevan
