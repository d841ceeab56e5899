#pragma once

#include <string>

namespace drevan {

/// The names of the fonts for the language in use. They are read when first needed, from the built-in prefab
/// "Fonts/TextFont_" followed by the language, or "Fonts/TextFont" if there is none.
class FontLoader {
public:
    static const std::string& RegularFont() { return Load(regularFont); }
    static const std::string& BoldFont() { return Load(boldFont); }
    static const std::string& FallbackFont() { return Load(fallbackFont); }
    /// Reads the names of the fonts. If there is no prefab, logs an error, and the next call for a font tries again.
    static void LoadFonts();

private:
    static const std::string& Load(const std::string& font)
    {
        if (font.empty()) LoadFonts();
        return font;
    }

    static inline std::string regularFont, boldFont, fallbackFont;
};

} // namespace drevan
