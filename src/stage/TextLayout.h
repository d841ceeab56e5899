#pragma once

#include "engine/Colour.h"
#include "stage/Lettering.h"

namespace drevan::stage {

/// A text in rows, measured in pixels. Words can have colours of their own: "[color=#ff0000]red[/color]" or, from top
/// to bottom, "[color=#ffffff,#808080]grey[/color]".
class TextLayout {
public:
    /// They multiply those of the whole text.
    struct Colours {
        engine::Colour upper, lower;
    };
    struct Run {
        TextRow letters, outline;
        float x = 0; ///< from the start of the row
        Colours colours;
    };
    struct Row {
        std::vector<Run> runs;
        float width = 0;
    };

    TextLayout() = default;
    /// Rows are broken where they would be wider than `room`; 0 for never. In a plain text marks are words like others.
    TextLayout(Lettering& lettering, std::string_view text, const Lettering::Look& look, float room, bool isPlain);

    std::vector<Row> rows;
    float width = 0; ///< of the widest

private:
    void AddRun(Lettering& lettering, std::string_view words, const Lettering::Look& look, const Colours& colours);
    /// As many rows as it needs.
    void AddBroken(Lettering& lettering, std::string_view line, const Lettering::Look& look, const Colours& colours,
                   float room);
};

} // namespace drevan::stage
