#pragma once

#include "Facets.h"

namespace drevan::stadium {

/// Twelve black pentagons and twenty white hexagons around the origin.
Facets MakeBall(float radius);

} // namespace drevan::stadium
