#pragma once

#include "math/SVector3.h"

#include <string_view>

namespace drevan {

/// Parses values in clip files and tuning tables.
class AnimationValueParser {
public:
    /// Parses up to three numbers, separated by commas. Missing ones are 0.
    static SVector3 VectorFromString(std::string_view text);
};

} // namespace drevan
