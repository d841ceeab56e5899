#pragma once

#include "math/SFix.h"

namespace drevan {

/// A value that is blended from one number to another.
struct SFixRange {
    SFix From;
    SFix To;

    /// Makes it the same from start to end.
    void Set(SFix value) { From = To = value; }
};

} // namespace drevan
