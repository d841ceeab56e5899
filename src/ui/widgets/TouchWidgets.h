#pragma once

#include "engine/Component.h"
#include "stage/screen/Touching.h"
#include "stage/screen/TouchShape.h"

namespace drevan {

/// An area that shows nothing and is touched within a polygon only.
class UIPolygon : public stage::TouchShape, public stage::TouchHandler {};

/// Makes its widget a part of the button that it lies in: touches go outward, so that one hears of them.
class TouchButtonExtend : public engine::Component, public stage::TouchHandler {};

} // namespace drevan
