#pragma once

#include "engine/Colour.h"
#include "engine/Component.h"
#include "stage/View.h"

#include <cstdint>

namespace drevan::stage {

/// Takes a picture from the place of its object, looking along z. All enabled cameras together make what is seen.
class Camera : public engine::Component {
public:
    float fieldOfView = 60; ///< in degrees, from the top of the picture to the bottom
    float near = 0.3f;      ///< what is nearer or farther isn't seen
    float far = 1000;
    uint32_t layers = ~0u; ///< a bit for each layer that it sees
    int order = 0;         ///< later ones draw over earlier ones
    bool clears = true;    ///< begins with the background, not with what earlier cameras drew
    engine::Colour background{0.62f, 0.70f, 0.78f};

    View GetView(int pixelWidth, int pixelHeight) const;

    /// Where a point of the world is seen: x and y in pixels from the bottom left of the screen, z in metres ahead of
    /// the camera; negative behind it.
    engine::Vector3 WorldToScreen(engine::Vector3 point) const;

    static void Describe(auto& fields)
    {
        fields.Field("fieldOfView", &Camera::fieldOfView)
            .Field("near", &Camera::near)
            .Field("far", &Camera::far)
            .Field("layers", &Camera::layers)
            .Field("order", &Camera::order)
            .Field("clears", &Camera::clears)
            .Field("background", &Camera::background);
    }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace drevan::stage
