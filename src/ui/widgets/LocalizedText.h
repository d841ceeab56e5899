#pragma once

#include "stage/Label.h"

#include <array>
#include <string>
#include <string_view>

namespace drevan {

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };
constexpr auto NamesOf(FontStyle)
{
    return std::array<std::string_view, 4>{"Normal", "Bold", "Italic", "BoldAndItalic"};
}

/// A label in the fonts of the language in use. Its text can be given by a key.
class LocalizedText : public stage::Label {
public:
    std::string localization; ///< the text's key; empty to keep `text` as it is
    FontStyle style = FontStyle::Normal;

    /// Copies the text and the look of another label, except for the font.
    void Copy(const LocalizedText& source, const std::string& newFont);

    static void Describe(auto& fields)
    {
        stage::Label::Describe(fields);
        fields.Field("localization", &LocalizedText::localization).Field("style", &LocalizedText::style);
    }

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    FontStyle authoredStyle = FontStyle::Normal; ///< the prefab's `style`, which OnStart resets after choosing the font
};

} // namespace drevan
