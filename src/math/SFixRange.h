#pragma once

#include "math/SFix.h"

namespace drevan {

/// The start and the end of a value that is blended.
struct SFixRange {
    SFix From;
    SFix To;

    /// Makes the value constant.
    void Set(SFix value) { From = To = value; }
};

} // namespace drevan
