#pragma once

#include "animation/AnimationQuery.h"
#include "animation/SkeletonPose.h"
#include "match/bodies/AnimationPlan.h"
#include "math/IntBox.h"
#include "math/Rollback.h"

#include <string_view>
#include <vector>

namespace drevan {

class AnimationDatabase;
class HumanoidAnimation;
class Match;
class MatchPlayerBase;
class PerceptionFrame;

struct BodyState {
    AnimationPlan plan;
    PlayerAction previousAction = PlayerAction::None;
    // Where the clip that plays began, and where it will end
    IntVector3 basePosition;
    SFix baseYaw;
    IntVector3 predictedEndPosition;
    SFix predictedEndYaw;
    MotionState motion;
    IntVector3 lastRootPosition;

    InterruptionType pendingInterruption = InterruptionType::None;
    int32_t interruptLockTicks = 0;
    int32_t pendingTripLevel = 0;
    IntVector3 tripDirection;
    IntVector3 pushVector;
    int32_t perceptionDelay = -1; ///< of the frame in use, in ms; -1 for none since it was placed

    // Of footballers only
    uint64_t LastTouchTime = 0;
    FootSide LastTouchFoot = FootSide::Left;
};

/// The body of a person on the pitch. It moves only by playing clips: whenever one ends or is cut short, its owner's
/// mind says what it wants, and the body plays the first wish for which it has a clip.
class SHumanoidBase : public Rollback<BodyState> {
public:
    SHumanoidBase(Match& match, MatchPlayerBase& owner);
    virtual ~SHumanoidBase() = default;

    /// One tick.
    virtual void Process();

    // Placing
    /// Stands it there, idle, facing the target.
    void PlaceAt(IntVector3 position, IntVector3 target);
    void FaceTowards(IntVector3 target);
    void SetPosition(IntVector3 position);
    /// Shifts it with all that is measured from its place.
    void Translate(IntVector3 offset);
    void Push(IntVector3 offset) { state.pushVector += offset; }

    /// Makes it fall in the next tick.
    void RequestTrip(IntVector3 direction, int32_t level);

    // How it moves
    const AnimationPlan& CurrentPlan() const { return state.plan; }
    const HumanoidAnimation& CurrentAnimation() const;
    PlayerAction CurrentAction() const { return state.plan.action; }
    PlayerAction PreviousAction() const { return state.previousAction; }
    const MotionState& Motion() const { return state.motion; }
    IntVector3 Position() const { return state.motion.position; }
    IntVector3 Velocity() const { return state.motion.velocity; }
    IntVector3 FacingDirection() const { return state.motion.facing; }
    int64_t PushStrength() const { return state.pushVector.Length(); }
    bool IsBallHigh() const;

    // Where its parts are
    const SMatrix4x4& GetBonePosition(std::string_view bone) const;
    IntVector3 BonePosition(std::string_view bone) const;
    struct ColliderBox {
        std::string_view name;
        IntBox box;
    };
    /// The boxes around its parts in this tick.
    const std::vector<ColliderBox>& ColliderBoxes() const;
    void SetModelScale(SFix width, SFix height) { modelScale = {width, width, height}; }

protected:
    Match& match;
    MatchPlayerBase& owner;
    const AnimationDatabase& database;
    SVector3 modelScale{1, 1, 1};

private:
    mutable SkeletonPose pose;
    mutable std::vector<ColliderBox> colliderBoxes;
};

} // namespace drevan
