#pragma once

#include "match/ai/PerceptionFrame.h"
#include "match/bodies/RootPath.h"
#include "math/FixLiteral.h"

#include <optional>

namespace drevan {

class MatchPlayer;
class SHumanoid;

/// When and how a clip will touch the ball.
struct BallContact {
    int32_t clip = 0;
    int32_t startFrame = 0;
    int32_t frame = -1;
    bool timeScaled = false;      ///< the clip has to play faster to be in time
    uint64_t time = 0;            ///< of the contact; 0 for a dive that misses
    IntVector3 ballPosition{};    ///< at the contact
    IntVector3 ikOffset{};        ///< from where the clip expects the ball to where it will be
    IntVector3 approachOffset{};  ///< how far the body shifts towards the ball
    SFix endTurn{};               ///< extra turn of the body, on top of the clip's
    bool missesOnPurpose = false; ///< the ball passes through the goalkeeper's arms
};

/// Finds a clip with which a body reaches the ball. For each clip, the search looks for a start frame that continues
/// the current pose, and predicts where the ball will be when the clip gets to its contact. All positions and
/// directions are relative to the body.
class ContactSearch {
public:
    /// `yaw` is the heading at which the clips start. `kickSeen` is true if this command or a preferred one is a kick.
    ContactSearch(const SHumanoid& body, const PerceptionFrame& view, const PathPlanner& planner,
                  const ActionCandidate& command, SFix yaw, bool kickSeen);

    /// Returns the first of the clips that reaches the ball, and fills in the body's path.
    std::optional<BallContact> ChooseBallActionAnim(std::span<const int> clips, RootPath& path);

    /// Returns how long a body takes for that many frames, in ms and whole ticks; less if the clip plays faster.
    static int32_t MsToContact(int32_t frames, SFix slowness, bool timeScaled);

private:
    /// The predicted ball at a contact of the clip.
    struct BallPrediction {
        IntVector3 position, velocity;
        bool fitsHeight = false;
    };
    struct ContactCandidate {
        int32_t frame = 0;
        BallPrediction ball, ballWhenScaled; ///< at the clip's own speed, and if it plays faster
        IntVector3 reach;                    ///< from the root to where the clip expects the ball
        IntVector3 rootMovement;             ///< the root's movement up to the contact
    };
    /// The body at the contact, and at the end of the clip.
    struct BodyPrediction {
        IntVector3 root, contact; ///< `contact` is where the body expects the ball
        IntVector3 velocity, endVelocity;
        SFix endAngle;
    };
    struct Tolerances {
        SFix horizontal = 0.3_fix, vertical{};
    };

    bool MayPlay(const HumanoidAnimation& clip) const;
    int32_t FindPoseMatchFrame(const HumanoidAnimation& clip, int32_t frame) const;
    void CollectContactCandidates(const HumanoidAnimation& clip, int32_t startFrame);
    bool IsBallOutAt(int32_t frames) const;
    BallPrediction BallAfter(int32_t ms, IntVector3 contact, const HumanoidAnimation& clip) const;
    bool FitsContactHeight(int64_t ball, int64_t contact, const HumanoidAnimation& clip) const;

    bool MeetsBall(BallContact& contact, RootPath& path);
    /// Returns the closest point to the contact on the ball's path, from 6 ms before to 3 ms after it.
    static IntVector3 NearestPoint(const BallPrediction& ball, IntVector3 contact);
    BodyPrediction PredictInStride(const HumanoidAnimation& clip, const ContactCandidate& candidate,
                                   int32_t startFrame) const;
    BodyPrediction PredictOnPath(const HumanoidAnimation& clip, const ContactCandidate& candidate, const RootPath& path,
                                 PathPlanner::End end) const;
    void ComputeReachTolerances(Tolerances& tolerances, int64_t ballHeight, int32_t frame) const;
    void Complete(BallContact& contact, const BodyPrediction& predicted, IntVector3 ball, RootPath& path) const;
    IntVector3 ApproachOffset(IntVector3 toBall, int64_t ballHeight) const;
    void ConsiderMiss(BallContact contact, SFix score, const BodyPrediction& predicted, IntVector3 ball,
                      const RootPath& path);

    // Reach
    /// Returns 1 if the ball is close enough and 0 if not, or a value in between for a dive that nearly gets there.
    SFix BallControlReachScore(const HumanoidAnimation& clip, const BodyPrediction& predicted, IntVector3 ball,
                               IntVector3 ballVelocity, Tolerances tolerances) const;
    SFix ReachRadiusFactor(const BodyPrediction& predicted, IntVector3 ball, SFix tolerance) const;
    SFix DeflectReach(const HumanoidAnimation& clip, const BodyPrediction& predicted, IntVector3 ball,
                      IntVector3 ballVelocity, IntVector3 direction, int64_t radius) const;
    bool DeflectSideChange(const HumanoidAnimation& clip, IntVector3 ball, IntVector3 contact) const;

    const SHumanoid& body;
    const MatchPlayer& player;
    const Match& match;
    const PerceptionFrame view;
    const PathPlanner& planner;
    const ActionCandidate& command;
    const SFix yaw;
    const bool kickSeen;
    const bool isInStride; ///< the ball is played on the run, so the clip may start at a later frame
    const bool holdsBall;
    const SFix slowness; ///< factor on the duration of this body's clips
    const IntVector3 bodyVelocity;
    struct Ankle {
        IntVector3 position, velocity;
    };
    std::array<Ankle, 2> ankles; ///< right, left

    FixedList<ContactCandidate, 8> candidates; ///< further contacts of a clip are ignored

    // A goalkeeper who is too late for the ball dives anyway.
    bool acceptsMiss;
    bool couldSave = false; ///< a clip would save the ball, but the command is to miss it
    struct Miss {
        BallContact contact;
        RootPath path;
    };
    std::optional<Miss> miss;
};

} // namespace drevan
