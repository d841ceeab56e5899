#pragma once

#include "engine/Component.h"
#include "stage/screen/Rect.h"

#include <optional>

namespace drevan::stage {

/// The rectangle of an object on a screen, with settings for everything in it. The object's local position is relative
/// to the anchor, a point in the rectangle of the parent.
class Widget : public engine::Component {
public:
    Widget() = default;
    explicit Widget(engine::Vector2 size) : size(size) {}

    engine::Vector2 size{100, 100};
    /// In fractions of the parent's rectangle. If not set, it's the centre or, on screens with y downward, the top left
    /// corner.
    std::optional<engine::Vector2> anchor;
    /// With this second anchor the widget grows with its parent: its size is added to the distance between both
    /// anchors.
    std::optional<engine::Vector2> anchorTo;
    /// The point of the widget itself that lies at the object's position, in fractions of its size. If not set, it's
    /// the same as the anchor, or the middle between both anchors.
    std::optional<engine::Vector2> pivot;

    float alpha = 1;       ///< opacity of the widget and everything in it
    bool touchable = true; ///< if false, nothing in the widget can be touched
    bool isFree = false;   ///< ignores `alpha` and `touchable` of the widgets around it
    bool clips = false;    ///< hides whatever reaches beyond the rectangle

    /// Returns the rectangle in the object's local coordinates, as of the last frame. In the world it's in metres.
    Rect Area() const;
    /// True if y points downward on the widget's canvas.
    bool IsDownward() const;
    /// True if the widget itself allows touches. Widgets around it may still prevent them.
    bool IsOpen() const { return touchable && alpha > 0; }

    static void Describe(auto& fields)
    {
        fields.Field("size", &Widget::size)
            .Field("anchor", &Widget::anchor)
            .Field("anchorTo", &Widget::anchorTo)
            .Field("pivot", &Widget::pivot)
            .Field("alpha", &Widget::alpha)
            .Field("touchable", &Widget::touchable)
            .Field("isFree", &Widget::isFree)
            .Field("clips", &Widget::clips);
    }

private:
    friend class Canvas;
    std::optional<Rect> area; ///< empty outside canvases and before the first frame
    bool isDownward = false;
};

} // namespace drevan::stage
