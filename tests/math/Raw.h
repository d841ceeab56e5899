#pragma once

#include "math/SFix.h"

namespace drevan {

/// Returns the number with these bits.
constexpr SFix Raw(int64_t raw) { return SFix::FromRaw(raw); }

} // namespace drevan
