#pragma once

#include "engine/Component.h"

#include <vector>

namespace drevan::stage {

/// Tells materials with the shader "ProjectedShadow" of its object and all below it where the light comes from, and
/// where the ground is.
class UpdateShadow : public engine::Component {
public:
    std::vector<float> shadowPlane{0, 1, 0, 0.1f};        ///< its normal, and how far along that it lies
    std::vector<float> shadowFadeParam{0, 1.5f, 0.7f, 0}; ///< from which distance to which it fades, and how dark it is
    float shadowFallOff = 0.5f;                           ///< the less, the later it fades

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
