/*
 * Finds a widget's rectangle and y direction, from the values its canvas has stored or, without
 * them, from its own size and the nearest Canvas above it.
 */
#include "stage/screen/Widget.h"

#include "engine/SceneObject.h"
#include "stage/screen/Canvas.h"

namespace drevan::stage {

Rect Widget::Area() const
{
    if (area) return *area;
    const engine::Vector2 defaultPivot = IsDownward() ? engine::Vector2() : engine::Vector2{0.5f, 0.5f};
    // A size of 100 x 40 with the pivot in the middle gives a rectangle from (-50, -20) to (50,
    // 20).
    const engine::Vector2 origin = size * pivot.value_or(defaultPivot);
    return {origin * -1, size - origin};
}

bool Widget::IsDownward() const
{
    if (area) return isDownward;
    for (const engine::SceneObject* object = &Object(); object; object = object->Parent())
        if (const auto* canvas = object->GetComponent<Canvas>()) return canvas->isDownward;
    return false;
}

} // namespace drevan::stage
