#pragma once

#include "data/GameDefines.h"

#include <array>
#include <cmath>

namespace drevan {

/// The lines of the pitch on which the next match is played, in metres.
struct PitchLines {
    static constexpr float kWidth = 0.12f, kCircle = 9.15f, kCorner = 1;

    struct Area {
        float depth, halfWidth;
    };
    /// The penalty area and the goal area.
    static std::array<Area, 2> Areas()
    {
        const float depth = SFix::ToFloat(GameDefines::boxWidth), inner = depth / 3;
        return {{{depth, SFix::ToFloat(GameDefines::boxHalfH)},
                 {inner, SFix::ToFloat(GameDefines::goalHalfWidth) + inner}}};
    }
    static float SpotToGoal() { return float(GameDefines::penaltyMark) / 10000; }
    /// Half the angle that the penalty arc spans around the spot, in radians.
    static float ArcReach() { return std::acos((Areas()[0].depth - SpotToGoal()) / kCircle); }
};

} // namespace drevan
