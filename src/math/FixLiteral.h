#pragma once

#include "math/SFix.h"

namespace drevan {

/// 0.35_fix is 35 / 100, truncated as everywhere; worked out by the compiler, so that no float comes into a match.
consteval SFix operator""_fix(long double value) { return SFix::FromRaw(static_cast<int64_t>(value * SFix::kOneRaw)); }

} // namespace drevan
