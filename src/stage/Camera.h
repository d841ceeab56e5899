#pragma once

#include "engine/Colour.h"
#include "engine/Component.h"
#include "stage/screen/Rect.h"
#include "stage/Texture.h"
#include "stage/View.h"

#include <cstdint>
#include <string>

namespace drevan::stage {

/// Takes a picture from the place of its object, looking along z. All enabled cameras together make what is seen.
class Camera : public engine::Component {
public:
    float fieldOfView = 60; ///< in degrees, from the top of the picture to the bottom
    float flatHeight = 0;   ///< when set, it sees so many metres from top to bottom at every distance instead
    float near = 0.3f;      ///< what is nearer or farther isn't seen
    float far = 1000;
    uint32_t layers = ~0u; ///< a bit for each layer that it sees
    int order = 0;         ///< later ones draw over earlier ones
    bool clears = true;    ///< begins with the background, not over what earlier cameras drew
    engine::Colour background{0.62f, 0.70f, 0.78f};
    bool isSmooth = true;          ///< as smooth as the graphics quality allows
    Rect viewport{{0, 0}, {1, 1}}; ///< the part of the picture that it fills, counted from the lower left corner
    engine::Asset<Texture> target; ///< draws into that texture and not onto the screen
    std::string onlyTag;           ///< when set, only objects with that tag are seen
    std::string shader;            ///< shows them all with this shader in place of those of their materials

    View GetView(int pixelWidth, int pixelHeight) const;

    /// Where a point of the world is seen: x and y in pixels from the bottom left of the screen, z in metres ahead of
    /// the camera; negative behind it.
    engine::Vector3 WorldToScreen(engine::Vector3 point) const;
    /// The same with x and y from 0 to 1 across the viewport.
    engine::Vector3 WorldToView(engine::Vector3 point) const;
    /// The ray from the camera through a place of the screen, in pixels from the bottom left.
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
