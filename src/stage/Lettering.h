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

/// A line of letters, measured in pixels from the start of its baseline, with y upward.
struct TextRow {
    struct Letter {
        const Material* page;        ///< shows the texture that the letter is painted on
        float x, y, width, height;   ///< its rectangle in the line, from the bottom left corner
        float u, v, uWidth, vHeight; ///< its rectangle in the texture, from the top left corner
    };
    std::vector<Letter> letters;
    float width = 0;
};

/// Turns texts into lines of letters and caches the painted letters in textures. The typefaces are the built-in
/// resources "Fonts/...".
class Lettering : public engine::Subsystem {
public:
    explicit Lettering(engine::Engine& engine);
    ~Lettering() override;

    std::string defaultFont = "Regular"; ///< for texts that don't name a font
    /// Shows texts in `font` with the given typeface for as long as its package is loaded. The built-in typefaces still
    /// fill in for characters that it lacks.
    void Use(const std::string& font, const engine::Asset<Font>& typeface);

    /// Font, size and outline of a text, in pixels. The font is one of kFonts in Lettering.cpp, such as "Bold", or one
    /// that was passed to Use.
    struct Look {
        std::string font;
        int size = 24;
        int outline = 0; ///< if not 0, paints only an outline of this width around each letter
        friend bool operator==(const Look&, const Look&) = default;
    };
    TextRow Typeset(std::string_view text, const Look& look);
    /// Changes when all texts have to be passed to Typeset again. The letters of a TextRow stay valid at least until
    /// the end of the frame.
    int Edition() const { return edition; }

private:
    class Typeface;
    class Page;
    struct Glyph;

    void OnInput() override;
    /// Returns null, after logging an error, if the file is missing or isn't a typeface.
    std::unique_ptr<Typeface> MakeFace(const std::string& name, std::optional<std::string> file) const;
    Typeface* Load(const std::string& name);
    /// Returns the first typeface of the font that has the character. If there is none, returns the first one that
    /// could be loaded, or null.
    Typeface* Choose(const std::string& font, uint32_t character);
    void AddRun(TextRow& row, Typeface& face, std::string_view text, const Look& look);
    Glyph Paint(Typeface& face, uint32_t glyphIndex, const Look& look);

    engine::Engine& engine;
    void* library = nullptr;
    std::map<std::string, std::unique_ptr<Typeface>> faces; ///< by name; null for those that can't be loaded
    struct AddedFace {
        engine::Asset<Font> font;
        std::unique_ptr<Typeface> face;
    };
    std::map<std::string, AddedFace> addedFaces; ///< typefaces passed to Use, by font
    std::vector<std::unique_ptr<Page>> pages;
    int edition = 0;
};

} // namespace drevan::stage
