#pragma once

#include "engine/Component.h"

namespace drevan::engine {

/// The settings for the quality of the graphics.
struct GraphicsQuality {
    int level = 3;              ///< from 1 to 3; higher is better
    int antiAliasing = 0;       ///< samples per pixel, up to 8
    int shadows = 2;            ///< only kept for scripts: shadows are always drawn, as they show how high the ball is
    int shadowProjection = 0;   ///< only kept for scripts, without effect
    float shadowDistance = 150; ///< in m; anything farther away has no shadow
};

// These have no effect. They exist because scripts switch them with MatchSetting::CheckCameraPostProcess.
class PostProcessLayer : public Component {};
class PostProcessVolume : public Component {};

} // namespace drevan::engine
