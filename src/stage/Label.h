#pragma once

#include "engine/Colour.h"
#include "stage/Renderer.h"
#include "stage/screen/Rect.h"
#include "stage/TextLayout.h"

#include <array>
#include <optional>
#include <span>
#include <string>

namespace drevan::stage {

/// Alignment of a text within its rectangle.
enum class Align { Start, Middle, End };
constexpr auto NamesOf(Align) { return std::array<std::string_view, 3>{"Start", "Middle", "End"}; }

/// A text in the widget of its object. Without a widget it stands in the world at the object's position and always
/// faces the camera. TextLayout.h shows how to give single words a colour of their own.
class Label : public Renderer {
public:
    Label() = default;
    Label(std::string text, float size) : text(std::move(text)), size(size) {}

    std::string text; ///< "\n" starts a new line
    std::string font; ///< such as "Bold", see Lettering::Look; empty for Lettering::defaultFont
    float size = 24;  ///< font size, in canvas units or, in the world, in metres
    /// A text that doesn't fit shrinks down to this font size and, if that isn't enough, is broken into lines. 0 turns
    /// both off.
    float smallest = 0;
    bool isPlain = false;         ///< shows colour tags as text instead of applying them
    bool wraps = false;           ///< breaks lines at the edge of the widget
    float rowHeight = 1.2f;       ///< relative to the font size
    Align across = Align::Middle; ///< horizontal alignment
    Align down = Align::Middle;   ///< vertical alignment
    engine::Colour colour;
    std::optional<engine::Colour> colourBelow; ///< if set, letters fade from `colour` at the top to this
    float outline = 0;                         ///< width of the outline in canvas units; 0 for none
    engine::Colour outlineColour{0, 0, 0};
    int letters = -1; ///< number of visible letters, the others keep their space; -1 for all

    /// Returns the width and height of the text itself, in canvas units.
    engine::Vector2 TextSize();
    /// Returns the number of letters in the text, without spaces.
    int LetterCount();

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("text", &Label::text)
            .Field("font", &Label::font)
            .Field("size", &Label::size)
            .Field("smallest", &Label::smallest)
            .Field("isPlain", &Label::isPlain)
            .Field("wraps", &Label::wraps)
            .Field("rowHeight", &Label::rowHeight)
            .Field("across", &Label::across)
            .Field("down", &Label::down)
            .Field("colour", &Label::colour)
            .Field("colourBelow", &Label::colourBelow)
            .Field("outline", &Label::outline)
            .Field("outlineColour", &Label::outlineColour);
    }

private:
    /// Everything that the layout depends on.
    struct Request {
        std::string text, font;
        float size = 0, smallest = 0, scale = 0, outline = 0, rowHeight = 0;
        engine::Vector2 room;
        bool wraps = false, isPlain = false;
        int edition = -1;
        friend bool operator==(const Request&, const Request&) = default;
    };

    /// Updates the layout if anything has changed. `scale` is the number of pixels per canvas unit.
    void Arrange(float scale, engine::Vector2 room);
    /// Updates the layout at the scale of the last frame or, before there was one, at one pixel per unit.
    void ArrangeAgain();
    void AddLetters(class Quads& quads, DrawList& list, std::span<const TextRow::Letter> row, engine::Vector2 start,
                    float up, engine::Colour upper, engine::Colour lower) const;

    Request request;
    TextLayout layout;
    float letterSize = 0; ///< in pixels
};

} // namespace drevan::stage
