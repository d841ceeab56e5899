#pragma once

#include <string>

namespace drevan {

/// The fonts for the texts of the language in use, as labels name them. They are read when one is first asked for, from
/// the built-in object "Fonts/TextFont_" with the language behind it or, without one, "Fonts/TextFont".
class FontLoader {
public:
    static const std::string& RegularFont() { return Load(regularFont); }
    static const std::string& BoldFont() { return Load(boldFont); }
    static const std::string& FallbackFont() { return Load(fallbackFont); }
    /// When there is no such object, an error line says so, and the next who asks tries again.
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
