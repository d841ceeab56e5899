#pragma once

#include "math/IntVector3.h"

namespace drevan {

enum class InfluenceKind { Attract = 0, Repel = 1 };
enum class InfluenceFalloff { Constant = 0, Variable = 1 };

/// A point on the pitch that attracts or repels players.
struct FieldInfluence {
    FieldInfluence() : FieldInfluence(0) {}
    explicit FieldInfluence(SFix exponent) : Exponent(exponent) {}
    void Reset() { *this = FieldInfluence(0); }

    IntVector3 Position;
    InfluenceKind Kind = InfluenceKind::Attract;
    InfluenceFalloff Falloff = InfluenceFalloff::Constant;
    // With variable falloff the strength is scaled by clamp(1 - distance / Radius, 0, 1) to the power of Exponent.
    SFix Exponent;
    SFix Strength;
    SFix Radius; ///< in metres
};

} // namespace drevan
