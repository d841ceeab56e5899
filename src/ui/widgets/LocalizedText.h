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

/// A text in the fonts of the language in use. It can name itself by its key.
class LocalizedText : public stage::Label {
public:
    std::string localization; ///< the key; empty for a text that stays as it is
    FontStyle style = FontStyle::Normal;

    /// Looks like the other one from now on, but for the font.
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
    FontStyle authoredStyle = FontStyle::Normal;
};

} // namespace drevan
