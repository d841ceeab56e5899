#pragma once

#include "engine/Colour.h"
#include "engine/Component.h"
#include "stage/screen/Rect.h"
#include "stage/Texture.h"
#include "stage/View.h"

#include <cstdint>
#include <string>

namespace drevan::stage {

/// Shows the scene from the position of its object, looking along the z axis. Enabled cameras draw over one another,
/// except those with a `target`.
class Camera : public engine::Component {
public:
    float fieldOfView = 60; ///< vertical, in degrees
    /// If not 0, the projection is orthographic and shows this many metres from top to bottom.
    float flatHeight = 0;
    float near = 0.3f; ///< distance of the near clipping plane in metres
    float far = 1000;
    uint32_t layers = ~0u; ///< one bit for each layer that is drawn
    int order = 0;         ///< higher orders are drawn over lower ones
    bool clears = true;    ///< draws its background first; otherwise earlier cameras show through
    engine::Colour background{0.62f, 0.70f, 0.78f};
    bool isSmooth = true;          ///< anti-aliased, if the graphics quality allows it
    Rect viewport{{0, 0}, {1, 1}}; ///< part of the screen or target to fill; 0, 0 is the lower left corner
    engine::Asset<Texture> target; ///< the texture to draw into; empty for the screen
    std::string onlyTag;           ///< if set, only objects with this tag are drawn
    std::string shader;            ///< if set, replaces the shaders of all materials

    View GetView(int pixelWidth, int pixelHeight) const;

    /// Projects a point of the world onto the screen. Returns x and y in pixels from the bottom left corner, and z as
    /// the distance ahead of the camera in metres, which is negative behind it.
    engine::Vector3 WorldToScreen(engine::Vector3 point) const;
    /// Like WorldToScreen, but with x and y from 0 to 1 across the viewport.
    engine::Vector3 WorldToView(engine::Vector3 point) const;
    /// Returns the ray from the camera through a point of the screen, in pixels from the bottom left corner.
    Ray Through(engine::Vector2 place) const;

    static void Describe(auto& fields)
    {
        fields.Field("fieldOfView", &Camera::fieldOfView)
            .Field("near", &Camera::near)
            .Field("far", &Camera::far)
            .Field("layers", &Camera::layers)
            .Field("order", &Camera::order)
            .Field("clears", &Camera::clears)
            .Field("background", &Camera::background)
            .Field("flatHeight", &Camera::flatHeight)
            .Field("smooth", &Camera::isSmooth)
            .Field("target", &Camera::target)
            .Field("onlyTag", &Camera::onlyTag)
            .Field("shader", &Camera::shader);
    }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace drevan::stage
