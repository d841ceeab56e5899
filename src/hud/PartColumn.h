#pragma once

#include <vector>

namespace drevan {

namespace stage {
class Widget;
}

/// Parts of the match screen that lie one beneath the other, as many as are there now.
class PartColumn {
public:
    explicit PartColumn(float top) : top(top) {}

    /// Beneath those that were added before.
    void Add(stage::Widget& part) { parts.push_back({&part}); }
    /// In each frame. What is there glides when something above it comes or goes.
    void Arrange(float seconds);

private:
    struct Part {
        stage::Widget* widget;
        bool wasThere = false;
    };

    const float top; ///< in units from the upper edge
    std::vector<Part> parts;
};

} // namespace drevan
