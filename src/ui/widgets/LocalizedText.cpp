#include "ui/widgets/LocalizedText.h"

#include "services/LTLocalization.h"
#include "ui/widgets/FontLoader.h"

namespace drevan {

void LocalizedText::OnStart()
{
    authoredStyle = style;
    const bool isBold = style == FontStyle::Bold || style == FontStyle::BoldAndItalic;
    font = isBold ? FontLoader::BoldFont() : FontLoader::RegularFont();
    style = FontStyle::Normal; // a bold font needs no bold style
    if (!localization.empty()) text = LTLocalization::GetText(localization);
}

/// Lets go of the language's font and restores the original style.
void LocalizedText::OnDestroy()
{
    font = FontLoader::FallbackFont();
    style = authoredStyle;
}

void LocalizedText::Copy(const LocalizedText& source, const std::string& newFont)
{
    text = source.text;
    font = newFont;
    style = source.style;
    size = source.size;
    smallest = source.smallest;
    rowHeight = source.rowHeight;
    isPlain = source.isPlain;
    wraps = source.wraps;
    across = source.across;
    down = source.down;
    colour = source.colour;
}

} // namespace drevan
