#pragma once

#include "animation/AnimationQuery.h"
#include "animation/SkeletonPose.h"
#include "match/bodies/AnimationPlan.h"
#include "match/bodies/SelectionKeys.h"
#include "math/IntBox.h"
#include "math/Rollback.h"

#include <string_view>
#include <vector>

namespace drevan {

class Match;
class MatchPlayerBase;

/// The direction in which bodies face in their clips.
inline constexpr IntVector3 kClipForward = IntVector3::NegAxisY;

struct BodyState {
    AnimationPlan plan{};
    PlayerAction previousAction = PlayerAction::None;
    // The start of the current clip, and the expected end
    IntVector3 basePosition{};
    SFix baseYaw{};
    IntVector3 predictedEndPosition{};
    SFix predictedEndYaw{}; ///< direction of movement, not the body's yaw
    MotionState motion{};
    IntVector3 lastRootPosition{};

    InterruptionType pendingInterruption = InterruptionType::None;
    int32_t interruptLockTicks = 0; ///< ticks in which a run can't interrupt another run
    int32_t pendingTripLevel = 0;
    IntVector3 tripDirection{};
    IntVector3 pushVector{}; ///< recent shifts by Translate(); fades with each tick
    /// The delay with which the body perceives the match, in ms. A restart sets it to -1, which makes the next
    /// perception immediate.
    int32_t perceptionDelay = -1;

    // Footballers only
    uint64_t lastTouchTime = 0;
    FootSide lastTouchFoot = FootSide::Left;
};

/// What is needed to show a body after a tick.
struct AnimationPlayState {
    const HumanoidAnimation* animation = nullptr;
    int32_t startFrame = 0;
    uint64_t startTime = 0; ///< changes whenever another clip begins
    SFix timeMs, playbackSpeed;
    IntVector3 rootPosition;
    SFix yaw;
};

/// The body of a person on the pitch. It moves only by playing clips: whenever a clip ends or is interrupted, the
/// owner's controller proposes actions, the best first, and the body plays the first one for which it has a clip.
class SHumanoidBase : public Rollback<BodyState> {
public:
    SHumanoidBase(Match& match, MatchPlayerBase& owner);
    virtual ~SHumanoidBase() = default;

    /// Advances the body by one tick.
    virtual void Process();

    // Placing
    /// Makes the body stand at the position and face the target.
    void PlaceAt(IntVector3 position, IntVector3 target);
    /// Turns the body towards the target for a restart, and forgets what it has seen and touched.
    void FaceTowards(IntVector3 target);
    void SetPosition(IntVector3 position) { state.basePosition = state.motion.position = position; }
    /// Shifts the body together with its current clip. Counts as a push.
    void Translate(IntVector3 offset);

    /// Makes the body fall in the next tick, unless it is already falling, sliding or holding the ball. Level 1 is a
    /// stumble, 2 and 3 are falls. The direction has length 10000.
    void RequestTrip(IntVector3 direction, int32_t level);

    // Movement
    MatchPlayerBase& Owner() const { return owner; }
    const AnimationPlan& CurrentPlan() const { return state.plan; }
    const HumanoidAnimation& CurrentAnimation() const { return database.GetAnimation(state.plan.animationIndex); }
    PlayerAction CurrentAction() const { return state.plan.action; }
    PlayerAction PreviousAction() const { return state.previousAction; }
    const MotionState& Motion() const { return state.motion; }
    IntVector3 Position() const { return state.motion.position; }
    IntVector3 Velocity() const { return state.motion.velocity; }
    /// Returns the position in `ms` if the velocity stays the same.
    IntVector3 PositionIn(int32_t ms) const { return Position() + Velocity() * ms / 1000; }
    IntVector3 FacingDirection() const { return state.motion.facing; }
    int64_t PushStrength() const { return state.pushVector.Length(); }
    /// Returns the speed at which the body plays clips; 1 is normal.
    virtual SFix PlaySpeed() const { return 1; }
    bool IsBallHigh() const;
    virtual AnimationPlayState PlayState() const;
    /// Returns the body's scale against the model for which the clips were made.
    const SVector3& ModelScale() const { return modelScale; }

    // Parts of the body
    /// Returns the bone's world transform, in spite of its name.
    const SMatrix4x4& GetBonePosition(std::string_view bone) const;
    IntVector3 BonePosition(std::string_view bone) const;
    // Relative to a body that stands upright at the origin and faces forward
    IntVector3 CurrentAnklePosition(bool left) const;
    IntVector3 CurrentAnkleVelocity(bool left) const;
    struct ColliderBox {
        std::string_view name;
        IntBox box;
    };
    /// Returns bounding boxes around the body's parts in this tick.
    const std::vector<ColliderBox>& ColliderBoxes() const;

protected:
    // The steps of a tick
    void DecayPush();
    /// Moves the body along its current clip and updates how it is moving.
    void StepMotion();
    /// Lists the actions that the owner's controller proposes or, if the body has been tripped, the ways to fall.
    void CollectActions(ActionCandidateList& actions);
    /// Makes the body stand at the position and play the clip from the given frame on.
    void StandAt(IntVector3 position, IntVector3 target, int32_t clip, int32_t frame);

    // Choice of the next clip; `yaw` is the heading at which it starts
    /// Updates the foot side and, if the clip leaves the body lying or the like, the speed.
    void PrepareSelectionState();
    AnimationQuery BuildAnimationQuery(const ActionCandidate& command) const;
    MoveTarget TargetOf(const ActionCandidate& command, SFix yaw) const;
    /// Returns the direction to face at the end of the clip, relative to the body.
    IntVector3 EndFacing(const ActionCandidate& command, SFix yaw) const;
    /// Sorts the clips by how well they continue the current movement.
    void RankClips(const ActionCandidate& command, SFix yaw, int32_t idleLevel);
    /// Returns a clip for standing still. `holdingBone` is the bone that holds the ball, or empty.
    int32_t SelectIdleAnim(std::string_view holdingBone = "");
    void StartPlan(const ActionCandidate& command, int32_t clip, SFix yaw, const RootPath& path, SFix endTurn);
    /// Predicts where the current clip ends.
    void CalculatePredictedSituation();

    Match& match;
    MatchPlayerBase& owner;
    const AnimationDatabase& database;
    SVector3 modelScale{1, 1, 1};
    ClipRanking ranking; ///< for the command that is being tried

private:
    bool SelectAnim(const ActionCandidate& command);
    IntVector3 RootPosition() const;
    IntVector3 BodyDirection() const;
    PlacedFrame CurrentFrame() const;

    mutable SkeletonPose pose;
    mutable std::vector<ColliderBox> colliderBoxes;
};

} // namespace drevan
