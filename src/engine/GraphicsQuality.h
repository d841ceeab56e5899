#pragma once

#include "engine/Component.h"

namespace drevan::engine {

/// How much effort goes into the pictures.
struct GraphicsQuality {
    int level = 3;              ///< the more the better
    int antiAliasing = 0;       ///< samples for each pixel, up to 8
    int shadows = 2;            ///< kept for the scripts: those on the ground cost little, and tell how high a ball is
    int shadowProjection = 0;   ///< kept for the scripts: shadows on the ground are exact without one
    float shadowDistance = 150; ///< in m; what is farther away has none
};

// They change no picture: scripts switch them by MatchSetting::CheckCameraPostProcess.
class PostProcessLayer : public Component {};
class PostProcessVolume : public Component {};

} // namespace drevan::engine
