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

/// A class of speeds and directions, as seen from a body that faces -y.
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

/// All clips that the bodies of a match can play. A clip is known by its position here, which both sides of an online
/// match have to agree on: it depends on the files and their names only. After loading nothing changes, so any thread
/// may ask.
class AnimationDatabase {
public:
    AnimationDatabase();

    /// Takes in the clips, mirrored copies of them, and transitions between the clips whose names hold "templates". The
    /// order of the files doesn't matter. A malformed file is left out; the log says why.
    void Load(std::vector<AnimationText> files, const HumanoidRig& rig);

    const std::vector<HumanoidAnimation>& Animations() const { return animations; }
    const HumanoidAnimation& GetAnimation(int index) const { return animations[index]; }
    const DirectionSector& GetSector(int id) const { return sectors[id]; }

    /// Adds to the result every clip that fits.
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
    /// The speed of its class.
    static constexpr SFix SnapSpeed(SFix speed) { return GaitVelocity(GaitOfSpeed(speed)); }
    static constexpr SFix ClampSpeed(SFix speed) { return SFix::Clamp(speed, 0, GameDefines::kSprintVelocity); }

    // Speeds in 0.1 mm/s; the speed of a class is its key.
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

    /// The yaw of a body that faces a heading.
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
