#pragma once

#include "math/IntVector3.h"

namespace drevan {

class Match;

/// The camera's view of the pitch, on which the meaning of the stick depends. `Plain` stands for all views from the
/// touchline at -y.
struct PitchView {
    enum Kind { Plain = 0, Vertical = 2, Follow = 4, Corner = 10, FreeKick = 11, Penalty = 12 };

    Kind kind = Plain;
};

/// Turns the stick's direction on the screen into a direction on the pitch. At free kicks, corners and penalties the
/// stick moves an aim instead, which stays when the stick is released and while a kick is being charged.
class StickMapping {
public:
    /// Sets the aim with which a set piece begins.
    void SetAim(IntVector3 direction);

    IntVector3 Map(IntVector3 stick, const PitchView& view, const Match& match);

private:
    // `way` is the stick's direction on the pitch.
    IntVector3 RunOrAim(IntVector3 way, const Match& match);
    IntVector3 Aim(IntVector3 way, const Match& match);
    void TurnAim(IntVector3 way, const Match& match);
    IntVector3 MoveCornerAim(IntVector3 stick) const;

    IntVector3 held{};
    int64_t aimAngle = 0;     ///< 1/10000 rad
    int32_t turningSteps = 0; ///< input steps since the stick began to turn the aim
};

} // namespace drevan
