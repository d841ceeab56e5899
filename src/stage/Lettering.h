#pragma once

#include "engine/Subsystem.h"
#include "stage/Font.h"
#include "stage/Material.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// A row of letters, measured in pixels from the start of its base line, y upward.
struct TextRow {
    struct Letter {
        const Material* page;        ///< the picture that it is a part of
        float x, y, width, height;   ///< where it goes, from the bottom left
        float u, v, uWidth, vHeight; ///< its part of the picture, from the top left
    };
    std::vector<Letter> letters;
    float width = 0;
};

/// Turns texts into rows of letters, and keeps pictures of these. Typefaces are the built-in resources "Fonts/...".
class Lettering : public engine::Subsystem {
public:
    explicit Lettering(engine::Engine& engine);
    ~Lettering() override;

    std::string defaultFont = "Regular"; ///< for texts that name none
    /// Texts in that font get this typeface from now on, as long as its package is there. Others still stand in for
    /// what it lacks.
    void Use(const std::string& font, const engine::Asset<Font>& typeface);

    /// How letters look, in pixels. The font is "Regular", "Bold" or "Black"; others stand in for what it lacks.
    struct Look {
        std::string font;
        int size = 24;
        int outline = 0; ///< only the rim around each letter, so wide
        friend bool operator==(const Look&, const Look&) = default;
    };
    TextRow Set(std::string_view text, const Look& look);
    /// Rows hold as long as this number stays, which is at least until the frame ends.
    int Edition() const { return edition; }

private:
    class Typeface;
    class Page;
    struct Glyph;

    void OnInput() override;
    /// Null, with an error line, when there is no file or it is none of a typeface.
    std::unique_ptr<Typeface> MakeFace(const std::string& name, std::optional<std::string> file) const;
    Typeface* Load(const std::string& name);
    /// The first typeface of the font that has the character, or null.
    Typeface* Choose(const std::string& font, uint32_t character);
    void AddRun(TextRow& row, Typeface& face, std::string_view text, const Look& look);
    Glyph Paint(Typeface& face, uint32_t number, const Look& look);

    engine::Engine& engine;
    void* library = nullptr;
    std::map<std::string, std::unique_ptr<Typeface>> faces; ///< null for those that are missing
    struct GivenFace {
        engine::Asset<Font> font;
        std::unique_ptr<Typeface> face;
    };
    std::map<std::string, GivenFace> given; ///< by font: what came with Use
    std::vector<std::unique_ptr<Page>> pages;
    int edition = 0;
};

} // namespace drevan::stage
