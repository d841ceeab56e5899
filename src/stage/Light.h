#pragma once

#include "engine/Colour.h"
#include "engine/Component.h"

#include <cstdint>

namespace drevan::stage {

/// Sun, sky and weather. The sun shines along the z axis of the object. A scene has one light; another one below a
/// camera in the scene tree is used for that camera alone.
class Light : public engine::Component {
public:
    engine::Colour sun{0.95f, 0.87f, 0.72f};
    engine::Colour sky{0.52f, 0.57f, 0.66f};  ///< ambient light
    engine::Colour haze{0.74f, 0.82f, 0.90f}; ///< colour of distant things, and of the sky near the horizon
    engine::Colour zenith{0.24f, 0.47f, 0.80f};
    engine::Colour grass; ///< tints the grass
    float hazePerKilometre = 1.1f;
    float shadow = 0.48f;    ///< how much shadows darken the ground
    float buildings = 0.95f; ///< share of the light that buildings and crowd get
    float clouds = 0.6f;
    float wetness = 0;
    float lamps = 0; ///< brightness of the floodlights' glow
    /// One bit for each layer that the sun lights. Objects on other layers get only the light of the sky and have no
    /// shadow.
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
