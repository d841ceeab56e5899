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

/// Where a body looks in its clips.
inline constexpr IntVector3 kClipForward = IntVector3::NegAxisY;

struct BodyState {
    AnimationPlan plan{};
    PlayerAction previousAction = PlayerAction::None;
    // Where the clip that plays began, and where it will end
    IntVector3 basePosition{};
    SFix baseYaw{};
    IntVector3 predictedEndPosition{};
    SFix predictedEndYaw{};
    MotionState motion{};
    IntVector3 lastRootPosition{};

    InterruptionType pendingInterruption = InterruptionType::None;
    int32_t interruptLockTicks = 0;
    int32_t pendingTripLevel = 0;
    IntVector3 tripDirection{};
    IntVector3 pushVector{};
    int32_t perceptionDelay = -1; ///< of the frame in use, in ms; -1 for none since it was placed

    // Of footballers only
    uint64_t lastTouchTime = 0;
    FootSide lastTouchFoot = FootSide::Left;
};

/// What there is to see of a body after a tick.
struct AnimationPlayState {
    const HumanoidAnimation* animation = nullptr;
    int32_t startFrame = 0;
    uint64_t startTime = 0; ///< another one says that another clip has begun
    SFix timeMs, playbackSpeed;
    IntVector3 rootPosition;
    SFix yaw;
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
    /// Makes it stand there and face the target.
    void PlaceAt(IntVector3 position, IntVector3 target);
    /// At a restart: it has seen and touched nothing yet.
    void FaceTowards(IntVector3 target);
    void SetPosition(IntVector3 position) { state.basePosition = state.motion.position = position; }
    /// Shifts it with all that is measured from its place. It feels that as a push.
    void Translate(IntVector3 offset);

    /// Makes it fall in the next tick, unless it is already on its way down. The direction has length 10000.
    void RequestTrip(IntVector3 direction, int32_t level);

    // How it moves
    MatchPlayerBase& Owner() const { return owner; }
    const AnimationPlan& CurrentPlan() const { return state.plan; }
    const HumanoidAnimation& CurrentAnimation() const { return database.GetAnimation(state.plan.animationIndex); }
    PlayerAction CurrentAction() const { return state.plan.action; }
    PlayerAction PreviousAction() const { return state.previousAction; }
    const MotionState& Motion() const { return state.motion; }
    IntVector3 Position() const { return state.motion.position; }
    IntVector3 Velocity() const { return state.motion.velocity; }
    /// Where it will be then if it goes on like that.
    IntVector3 PositionIn(int32_t ms) const { return Position() + Velocity() * ms / 1000; }
    IntVector3 FacingDirection() const { return state.motion.facing; }
    int64_t PushStrength() const { return state.pushVector.Length(); }
    /// At which it plays clips.
    virtual SFix PlaySpeed() const { return 1; }
    bool IsBallHigh() const;
    virtual AnimationPlayState PlayState() const;
    /// By how much the people of the clips are stretched to be like this one.
    const SVector3& ModelScale() const { return modelScale; }

    // Where its parts are
    const SMatrix4x4& GetBonePosition(std::string_view bone) const;
    IntVector3 BonePosition(std::string_view bone) const;
    // As seen from a body that stands upright at the origin and faces forward.
    IntVector3 CurrentAnklePosition(bool left) const;
    IntVector3 CurrentAnkleVelocity(bool left) const;
    struct ColliderBox {
        std::string_view name;
        IntBox box;
    };
    /// The boxes around its parts in this tick.
    const std::vector<ColliderBox>& ColliderBoxes() const;

protected:
    // The steps of a tick
    void DecayPush();
    /// Moves it to where its plan has led it, and finds how it moves now.
    void StepMotion();
    /// What its mind wants, or how it falls.
    void CollectWishes(ActionCandidateList& wishes);
    /// Plays a clip that stays there, from a frame on.
    void StandAt(IntVector3 position, IntVector3 target, int32_t clip, int32_t frame);

    // Choosing a clip, which will start at the yaw
    void PrepareSelectionState();
    AnimationQuery BuildAnimationQuery(const ActionCandidate& command) const;
    MoveTarget TargetOf(const ActionCandidate& command, SFix yaw) const;
    /// Where it shall look in the end, as seen from it.
    IntVector3 EndFacing(const ActionCandidate& command, SFix yaw) const;
    /// Orders the clips by how well they go on from how it moves now.
    void RankClips(const ActionCandidate& command, SFix yaw, int32_t idleLevel);
    /// The clip of one who stands; with a ball in the hand when the bone that holds it is named.
    int32_t SelectIdleAnim(std::string_view heldWith = "");
    void StartPlan(const ActionCandidate& command, int32_t clip, SFix yaw, const RootPath& path, SFix endTurn);
    void CalculatePredictedSituation();

    Match& match;
    MatchPlayerBase& owner;
    const AnimationDatabase& database;
    SVector3 modelScale{1, 1, 1};
    ClipRanking ranking; ///< for the wish that is being tried

private:
    bool SelectAnim(const ActionCandidate& command);
    IntVector3 RootPosition() const;
    IntVector3 BodyDirection() const;
    PlacedFrame CurrentFrame() const;

    mutable SkeletonPose pose;
    mutable std::vector<ColliderBox> colliderBoxes;
};

} // namespace drevan
