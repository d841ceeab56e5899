#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "stage/Renderer.h"
#include "stage/screen/Sprite.h"

#include <array>
#include <string_view>

namespace drevan::stage {

/// The side from which a picture is filled, or the direction in which the hand of a clock fills it.
enum class FillFrom { Left, Right, Top, Bottom, Clockwise, CounterClockwise };
constexpr auto NamesOf(FillFrom)
{
    return std::array<std::string_view, 6>{"Left", "Right", "Top", "Bottom", "Clockwise", "CounterClockwise"};
}

/// Fills a widget with a picture or a plain colour. The borders of the picture keep their thickness.
class Image : public Renderer {
public:
    Image() = default;
    explicit Image(engine::Asset<Sprite> sprite, engine::Colour colour = {}) : sprite(std::move(sprite)), colour(colour)
    {
    }

    engine::Asset<Sprite> sprite;
    engine::Colour colour;
    engine::Vector2 from, to{1, 1}; ///< visible part of the sprite, from 0, 0 at its top left to 1, 1
    float fill = 1;                 ///< visible share of the picture, for bars and clocks
    FillFrom fillFrom = FillFrom::Left;

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("sprite", &Image::sprite)
            .Field("colour", &Image::colour)
            .Field("from", &Image::from)
            .Field("to", &Image::to)
            .Field("fill", &Image::fill)
            .Field("fillFrom", &Image::fillFrom);
    }

private:
    void AddSliced(class Quads& quads, const Rect& area, const Rect& part, bool isDownward) const;
};

} // namespace drevan::stage
