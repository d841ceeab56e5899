#pragma once

namespace drevan {

/// What the laws say about the lines of a pitch, in metres; the rest is in GameDefines.
struct PitchLines {
    static constexpr float kWidth = 0.12f, kCircle = 9.15f, kSpotToGoal = 11, kCorner = 1;
    struct Area {
        float depth, halfWidth;
    };
    static constexpr Area kAreas[] = {{16.5f, 20.16f}, {5.5f, 9.16f}};
};

} // namespace drevan
