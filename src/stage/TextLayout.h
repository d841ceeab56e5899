#pragma once

#include "engine/Colour.h"
#include "stage/Lettering.h"

namespace drevan::stage {

/// A text broken into lines, measured in pixels. Tags give words a colour of their own: "[color=#ff0000]red[/color]"
/// or, fading from top to bottom, "[color=#ffffff,#808080]grey[/color]".
class TextLayout {
public:
    /// Multiplied with the colours of the whole text.
    struct Colours {
        engine::Colour upper, lower;
    };
    struct Run {
        TextRow letters, outline;
        float x = 0; ///< distance from the start of the line
        Colours colours;
    };
    struct Row {
        std::vector<Run> runs;
        float width = 0;
    };

    TextLayout() = default;
    /// Breaks lines that would be wider than `room`, unless it's 0. In a plain text, colour tags are ordinary words.
    TextLayout(Lettering& lettering, std::string_view text, const Lettering::Look& look, float room, bool isPlain);

    std::vector<Row> rows;
    float width = 0; ///< width of the widest line

private:
    void AddRun(Lettering& lettering, std::string_view words, const Lettering::Look& look, const Colours& colours);
    /// Adds a line of text, broken into as many rows as it needs.
    void AddBroken(Lettering& lettering, std::string_view line, const Lettering::Look& look, const Colours& colours,
                   float room);
};

} // namespace drevan::stage
