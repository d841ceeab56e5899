#pragma once

#include "engine/Colour.h"
#include "engine/Component.h"

namespace drevan::stage {

/// The sun and the sky. It shines where its object's z points; a scene has one.
class Light : public engine::Component {
public:
    engine::Colour sun{0.95f, 0.87f, 0.72f};
    engine::Colour sky{0.52f, 0.57f, 0.66f};  ///< comes from everywhere
    engine::Colour haze{0.74f, 0.82f, 0.90f}; ///< the colour of what is far away
    float hazePerKilometre = 1.1f;
    float shadow = 0.48f; ///< how much darker the ground is in it

    static void Describe(auto& fields)
    {
        fields.Field("sun", &Light::sun)
            .Field("sky", &Light::sky)
            .Field("haze", &Light::haze)
            .Field("hazePerKilometre", &Light::hazePerKilometre)
            .Field("shadow", &Light::shadow);
    }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace drevan::stage
