#pragma once

#include "engine/Component.h"
#include "stage/screen/Rect.h"

#include <optional>

namespace drevan::stage {

/// The rectangle of an object on a screen, and what holds for all that lies in it. The object's local position counts
/// from the anchor: a place of the rectangle that it lies in.
class Widget : public engine::Component {
public:
    Widget() = default;
    explicit Widget(engine::Vector2 size) : size(size) {}

    engine::Vector2 size{100, 100};
    /// From 0, 0 to 1, 1. Left out it is the middle or, on screens that count downward, the top left corner.
    std::optional<engine::Vector2> anchor;
    /// With a second anchor the widget grows with what it lies in: its size is added to the part between both.
    std::optional<engine::Vector2> anchorTo;
    /// The point of the widget itself that lies at its place. Left out it is the same point as the anchor, or the
    /// middle between both.
    std::optional<engine::Vector2> pivot;

    float alpha = 1;       ///< of it and all that it holds
    bool touchable = true; ///< nothing in it is touched otherwise
    bool isFree = false;   ///< what it lies in has no say in its alpha and touchability
    bool clips = false;    ///< what reaches beyond it isn't shown

    /// In the object's own frame, as the last picture had it. In the world its units are metres.
    Rect Area() const;
    /// It lies on a canvas that counts downward.
    bool IsDownward() const;
    /// As far as it depends on itself it can be touched.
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
    std::optional<Rect> area; ///< nothing outside of canvases, and before the first picture
    bool isDownward = false;
};

} // namespace drevan::stage
