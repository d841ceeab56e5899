#include "stage/screen/Widget.h"

namespace drevan::stage {

Rect Widget::Area() const
{
    if (area) return *area;
    const engine::Vector2 origin = size * pivot.value_or(engine::Vector2{0.5f, 0.5f});
    return {origin * -1, size - origin};
}

} // namespace drevan::stage
