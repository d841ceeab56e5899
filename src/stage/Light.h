#pragma once

#include "engine/Colour.h"
#include "engine/Component.h"

#include <cstdint>

namespace drevan::stage {

/// The sun, the sky and the weather. It shines where its object's z points. A scene has one; another
/// below a camera shines for that camera alone.
class Light : public engine::Component {
public:
    engine::Colour sun{0.95f, 0.87f, 0.72f};
    engine::Colour sky{0.52f, 0.57f, 0.66f};  ///< comes from everywhere
    engine::Colour haze{0.74f, 0.82f, 0.90f}; ///< the colour of what is far away, and of the sky near the ground
    engine::Colour zenith{0.24f, 0.47f, 0.80f};
    engine::Colour grass; ///< multiplies its colour
    float hazePerKilometre = 1.1f;
    float shadow = 0.48f;    ///< how much darker the ground is in it
    float buildings = 0.95f; ///< how much of the light they get
    float clouds = 0.6f;
    float wetness = 0;
    float lamps = 0; ///< how much they glow
    /// A bit for each layer that the sun lights. What is on others has only the sky's light, and no shadow.
    uint32_t layers = ~0u;

    static void Describe(auto& fields)
    {
        fields.Field("sun", &Light::sun)
            .Field("sky", &Light::sky)
            .Field("haze", &Light::haze)
            .Field("zenith", &Light::zenith)
            .Field("grass", &Light::grass)
            .Field("hazePerKilometre", &Light::hazePerKilometre)
            .Field("shadow", &Light::shadow)
            .Field("buildings", &Light::buildings)
            .Field("clouds", &Light::clouds)
            .Field("wetness", &Light::wetness)
            .Field("lamps", &Light::lamps)
            .Field("layers", &Light::layers);
    }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace drevan::stage
