#pragma once

#include "data/Gait.h"
#include "math/FixMath.h"
#include "math/SFix.h"

namespace drevan {

class AnimationDatabase {
public:
    static constexpr int64_t SpeedKey(int64_t speed)
    {
        return speed < 18000 ? 0 : speed < 42000 ? 35000 : speed < 60000 ? 50000 : 80000;
    }
    /// The yaw of a body that faces the heading.
    static constexpr SFix DirectionToYaw(SFix heading)
    {
        return FixMath::WrapSFix(-SFix::kPi, SFix::kPi, heading + SFix::kPiOver2);
    }
    static constexpr int64_t DirectionToYawL(int64_t heading)
    {
        return FixMath::Wrap(-FixMath::kPiL, FixMath::kPiL, heading + FixMath::kPiOver2L);
    }
};

} // namespace drevan
