#pragma once

#include "math/SFix.h"

namespace drevan {

/// Makes 0.35_fix the same number as SFix::FromRatio(35, 100). The compiler calculates it, so that no floating-point
/// arithmetic takes place during a match.
consteval SFix operator""_fix(long double value) { return SFix::FromRaw(static_cast<int64_t>(value * SFix::kOneRaw)); }

} // namespace drevan
