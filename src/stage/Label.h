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

/// Where a text lies in its room.
enum class Align { Start, Middle, End };
constexpr auto NamesOf(Align) { return std::array<std::string_view, 3>{"Start", "Middle", "End"}; }

/// A text in the widget of its object. Without a widget it stands in the world at the place of the object and always
/// faces the camera. TextLayout.h says how words get colours of their own.
class Label : public Renderer {
public:
    Label() = default;
    Label(std::string text, float size) : text(std::move(text)), size(size) {}

    std::string text;             ///< "\n" begins a new row
    std::string font;             ///< "Regular", "Bold" or "Black"; empty for the usual one
    float size = 24;              ///< of the letters, in units of the screen; in the world in metres
    float smallest = 0;           ///< what doesn't fit shrinks down to this and is then broken into rows; 0 for neither
    bool isPlain = false;         ///< marks for colours are shown as they are
    bool wraps = false;           ///< rows are broken where the room ends
    float rowHeight = 1.2f;       ///< against the size of the letters
    Align across = Align::Middle; ///< from left to right
    Align down = Align::Middle;   ///< from top to bottom
    engine::Colour colour;
    std::optional<engine::Colour> colourBelow; ///< into which the colour changes from top to bottom
    float outline = 0;                         ///< how wide, in units
    engine::Colour outlineColour{0, 0, 0};
    int letters = -1; ///< only the first ones are seen, and the others keep their room; -1 for all

    /// How wide and high the text itself is, in units.
    engine::Vector2 TextSize();
    /// How many letters there are to be seen; spaces are none.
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
    /// What the layout was made for.
    struct Wish {
        std::string text, font;
        float size = 0, smallest = 0, scale = 0, outline = 0, rowHeight = 0;
        engine::Vector2 room;
        bool wraps = false, isPlain = false;
        int edition = -1;
        friend bool operator==(const Wish&, const Wish&) = default;
    };

    /// Lays the text out anew when something has changed. `scale` is how many pixels a unit has.
    void Arrange(float scale, engine::Vector2 room);
    /// For the last picture or, before there is one, a pixel a unit.
    void ArrangeAgain();
    void AddLetters(class Quads& quads, DrawList& list, std::span<const TextRow::Letter> row, engine::Vector2 start,
                    float up, engine::Colour upper, engine::Colour lower) const;

    Wish wish;
    TextLayout layout;
    float letterSize = 0; ///< in pixels
};

} // namespace drevan::stage
