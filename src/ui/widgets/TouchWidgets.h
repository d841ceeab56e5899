#pragma once

#include "engine/Component.h"
#include "stage/screen/TouchEvent.h"
#include "stage/screen/TouchShape.h"

namespace drevan {

/// An invisible touch area in the shape of a polygon.
class UIPolygon : public stage::TouchShape, public stage::TouchHandler {};

/// Makes its widget a part of the button around it, which then gets the widget's touches, too.
class TouchButtonExtend : public engine::Component, public stage::TouchHandler {};

} // namespace drevan
