#pragma once

#include "math/SVector3.h"

#include <string_view>

namespace drevan {

/// Reads values from the texts of clips and tuning tables.
class AnimationValueParser {
public:
    /// Up to three numbers with commas between them; those that are missing are 0.
    static SVector3 VectorFromString(std::string_view text);
};

} // namespace drevan
