#pragma once

#include "math/IntVector3.h"

namespace drevan {

class Match;

/// The camera's view of the pitch, on which the meaning of the stick depends. `Plain` stands for all views from the
/// touchline at -y; the other numbers are those of CameraViewType.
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
    // `direction` is the stick's direction on the pitch.
    IntVector3 RunOrAim(IntVector3 direction, const Match& match);
    IntVector3 Aim(IntVector3 direction, const Match& match);
    void TurnAim(IntVector3 direction, const Match& match);
    IntVector3 MoveCornerAim(IntVector3 stick) const;

    IntVector3 aim{};         ///< the aim of a set piece; 0 if there is none
    int64_t aimAngle = 0;     ///< turns the stick's "up" to the initial aim; in 1/10000 rad
    int32_t turningSteps = 0; ///< input steps since the stick began to turn the aim
};

} // namespace drevan
