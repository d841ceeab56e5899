#pragma once

#include "animation/AnimationIndex.h"
#include "animation/HumanoidAnimation.h"
#include "data/Gait.h"
#include "data/GameDefines.h"
#include "math/FixMath.h"

#include <array>
#include <string>
#include <vector>

namespace drevan {

struct AnimationQuery;

/// A gait combined with a direction, relative to a body that faces -y.
struct DirectionSector {
    int id = 0;
    IntVector3 referenceVelocity;
    Gait level = Gait::Idle;
    SFix angle;
};

struct AnimationText {
    std::string name;
    std::string text;
};

/// All clips that the bodies of a match can play. A clip is identified by its index, which must be the same on both
/// sides of an online match: it depends on the files and their names only. Once loaded, any thread may read the clips.
class AnimationDatabase {
public:
    AnimationDatabase();

    /// Loads the clips and adds mirrored copies. Files whose names contain "templates" aren't played themselves: they
    /// are blended into transitions. The order of the files doesn't matter. Malformed files are logged and left out.
    void Load(std::vector<AnimationText> files, const HumanoidRig& rig);

    const std::vector<HumanoidAnimation>& Animations() const { return animations; }
    const HumanoidAnimation& GetAnimation(int index) const { return animations[index]; }
    const DirectionSector& GetSector(int id) const { return sectors[id]; }

    /// Appends the indexes of all clips that fit the query to the result.
    void Query(std::vector<int>& result, const AnimationQuery& query) const;

    // Speeds in m/s.
    static constexpr Gait GaitOfSpeed(SFix speed)
    {
        return speed < GameDefines::kIdleDribbleSwitch   ? Gait::Idle
               : speed < GameDefines::kDribbleWalkSwitch ? Gait::Dribble
               : speed < GameDefines::kWalkSprintSwitch  ? Gait::Walk
                                                         : Gait::Sprint;
    }
    static constexpr SFix GaitVelocity(Gait gait) { return FixMath::Unscaled(GaitSpeedKey(gait)); }
    /// Returns the standard speed of the gait that `speed` belongs to.
    static constexpr SFix SnapSpeed(SFix speed) { return GaitVelocity(GaitOfSpeed(speed)); }
    static constexpr SFix ClampSpeed(SFix speed) { return SFix::Clamp(speed, 0, GameDefines::kSprintVelocity); }

    // Speeds in 0.1 mm/s. The standard speed of a gait serves as its key.
    static constexpr Gait GaitOfSpeedKey(int64_t speed)
    {
        return speed < GameDefines::kIdleDribbleSwitchL   ? Gait::Idle
               : speed < GameDefines::kDribbleWalkSwitchL ? Gait::Dribble
               : speed < GameDefines::kWalkSprintSwitchL  ? Gait::Walk
                                                          : Gait::Sprint;
    }
    static constexpr int64_t GaitSpeedKey(Gait gait)
    {
        return gait == Gait::Dribble  ? GameDefines::kDribbleVelocityL
               : gait == Gait::Walk   ? GameDefines::kWalkVelocityL
               : gait == Gait::Sprint ? GameDefines::kSprintVelocityL
                                      : GameDefines::kIdleVelocityL;
    }
    static constexpr int64_t SpeedKey(int64_t speed) { return GaitSpeedKey(GaitOfSpeedKey(speed)); }
    static constexpr int64_t ClampSpeedKey(int64_t speed)
    {
        return FixMath::Clamp(speed, 0, GameDefines::kSprintVelocityL);
    }

    /// Returns the yaw of a body that faces the given heading.
    static constexpr SFix DirectionToYaw(SFix heading)
    {
        return FixMath::WrapSFix(-SFix::kPi, SFix::kPi, heading + SFix::kPiOver2);
    }
    static constexpr int64_t DirectionToYawL(int64_t heading)
    {
        return FixMath::Wrap(-FixMath::kPiL, FixMath::kPiL, heading + FixMath::kPiOver2L);
    }

private:
    void Register(HumanoidAnimation animation, const HumanoidRig& rig);
    int NearestSector(IntVector3 velocity) const;

    std::vector<HumanoidAnimation> animations;
    std::vector<DirectionSector> sectors;
    std::vector<IntVector3> endDirections;
    AnimationIndex index;
};

} // namespace drevan
