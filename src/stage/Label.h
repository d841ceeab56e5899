#pragma once

#include "engine/Colour.h"
#include "engine/Vector2.h"
#include "engine/Vector3.h"
#include "stage/Renderer.h"

#include <optional>
#include <string>

namespace drevan::stage {

struct TextRow;

/// A text: on the screen, or in the world at the place of its object, where it always faces the camera.
class Label : public Renderer {
public:
    Label() = default;
    Label(std::string text, float size) : text(std::move(text)), size(size) {}
    Label(std::string text, float size, engine::Vector2 onScreen)
        : text(std::move(text)), size(size), onScreen(onScreen)
    {
    }

    std::string text;             ///< "\n" begins a new row
    float size = 24;              ///< of the letters: in units of a 1280 x 720 screen, in the world in metres
    std::string font = "Regular"; ///< or "Bold", "Black"
    engine::Colour colour;
    /// A place on the screen, from 0, 0 at the bottom left to 1, 1 at the top right. The same point of the text lies
    /// there: at 0, 0 its own bottom left. The position of the object, in units of the screen, is added. Nothing in the
    /// world.
    std::optional<engine::Vector2> onScreen;

    void Draw(DrawList& list) override;

    static void Describe(auto& fields)
    {
        fields.Field("text", &Label::text)
            .Field("size", &Label::size)
            .Field("font", &Label::font)
            .Field("colour", &Label::colour)
            .Field("onScreen", &Label::onScreen);
    }

private:
    void AddRow(DrawList& list, const TextRow& row, engine::Vector3 start, engine::Vector3 right,
                engine::Vector3 up) const;
};

} // namespace drevan::stage
