#pragma once

#include <vector>

namespace drevan {

namespace stage {
class Widget;
}

/// Arranges parts of the screen in a column. Hidden parts leave no gap.
class PartColumn {
public:
    explicit PartColumn(float top) : top(top) {}

    /// Adds a part below the earlier ones.
    void Add(stage::Widget& part) { parts.push_back({&part}); }
    /// Moves the parts to their places; to be called every frame. Parts glide when one above them appears or
    /// disappears.
    void Arrange(float seconds);

private:
    struct Part {
        stage::Widget* widget;
        bool wasVisible = false;
    };

    const float top; ///< in units from the upper edge of the screen
    std::vector<Part> parts;
};

} // namespace drevan
