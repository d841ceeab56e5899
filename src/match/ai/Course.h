#pragma once

#include "math/IntVector3.h"

namespace drevan {

/// The direction and speed at which a player wants to run.
struct Course {
    IntVector3 direction{}; ///< of length 10000
    int64_t speed = 0;      ///< 0.1 mm/s

    constexpr IntVector3 Velocity() const { return direction * speed / 10000; }
};

} // namespace drevan
