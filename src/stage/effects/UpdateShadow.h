#pragma once

#include "engine/Component.h"

#include <vector>

namespace drevan::stage {

/// Passes the direction of the light and the position of the ground to all materials with the shader "ProjectedShadow"
/// on its object and the objects below it.
class UpdateShadow : public engine::Component {
public:
    std::vector<float> shadowPlane{0, 1, 0, 0.1f}; ///< normal of the ground plane and its distance from the origin
    /// Distance from the object at which the shadow starts to fade, length of the fade, and opacity. The last value has
    /// no effect.
    std::vector<float> shadowFadeParam{0, 1.5f, 0.7f, 0};
    float shadowFallOff = 0.5f; ///< lower values keep the shadow dark for longer

    static void Describe(auto& fields)
    {
        fields.Field("shadowPlane", &UpdateShadow::shadowPlane)
            .Field("shadowFadeParam", &UpdateShadow::shadowFadeParam)
            .Field("shadowFallOff", &UpdateShadow::shadowFallOff);
    }

protected:
    void OnLateFrame() override;
};

} // namespace drevan::stage
