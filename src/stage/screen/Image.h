#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "stage/Renderer.h"
#include "stage/screen/Sprite.h"

#include <array>
#include <string_view>

namespace drevan::stage {

/// From where a picture is filled.
enum class FillFrom { Left, Right, Top, Bottom, Clockwise, CounterClockwise };
constexpr auto NamesOf(FillFrom)
{
    return std::array<std::string_view, 6>{"Left", "Right", "Top", "Bottom", "Clockwise", "CounterClockwise"};
}

/// Fills a widget with a picture or, without one, with a colour. Borders of the picture keep their size.
class Image : public Renderer {
public:
    Image() = default;
    explicit Image(engine::Asset<Sprite> sprite, engine::Colour colour = {}) : sprite(std::move(sprite)), colour(colour)
    {
    }

    engine::Asset<Sprite> sprite;
    engine::Colour colour;
    engine::Vector2 from, to{1, 1}; ///< the part of the sprite that is shown, from 0, 0 at its top left on
    float fill = 1;                 ///< how much of the picture is there, as a bar or a clock shows it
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
