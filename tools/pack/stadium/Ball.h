#pragma once

#include "Facets.h"

namespace drevan::stadium {

/// Makes a ball around the origin, with twelve black pentagons and twenty white hexagons.
Facets MakeBall(float radius);

} // namespace drevan::stadium
