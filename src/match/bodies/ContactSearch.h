#pragma once

#include "match/ai/PerceptionFrame.h"
#include "match/bodies/RootPath.h"
#include "math/FixLiteral.h"

#include <optional>

namespace drevan {

class MatchPlayer;
class SHumanoid;

/// How a clip will meet the ball.
struct BallContact {
    int32_t clip = 0;
    int32_t startFrame = 0;
    int32_t frame = -1;
    bool timeScaled = false;     ///< only in time when the clip plays faster
    uint64_t time = 0;           ///< 0 for a dive that misses
    IntVector3 ballPosition{};   ///< then
    IntVector3 ikOffset{};       ///< from where the clip would have the ball to where it will be
    IntVector3 approachOffset{}; ///< by which the body moves over to it
    SFix endTurn{};              ///< of the body, beyond that of the clip
    bool usesHands = false;
};

/// Looks for the clip with which a body gets to the ball: it predicts where the ball will be when a clip, entered at a
/// frame that goes on from the present pose, reaches its contact. All places and directions are seen from the body.
class ContactSearch {
public:
    /// The clips start at that yaw. `kickSeen` says that a kick is wished for, or was wished for more.
    ContactSearch(const SHumanoid& body, const PerceptionFrame& view, const PathPlanner& planner,
                  const ActionCandidate& command, SFix yaw, bool kickSeen);

    /// The first of the clips that gets there, and the way of the body.
    std::optional<BallContact> ChooseBallActionAnim(std::span<const int> clips, RootPath& path);

    /// How long a body takes for so many frames, in whole ticks; less when it hurries.
    static int32_t MsToContact(int32_t frames, SFix slowness, bool timeScaled);

private:
    /// The ball when a clip has it at a contact.
    struct BallThen {
        IntVector3 position, velocity;
        bool fitsHeight = false;
    };
    struct ContactCandidate {
        int32_t frame = 0;
        BallThen ball, ballWhenScaled; ///< when the clip plays at its own speed, and faster
        IntVector3 reach;              ///< from the root to where the clip has the ball
        IntVector3 rootWay;            ///< of the clip until then
    };
    /// The body when it meets the ball, and when the clip ends.
    struct Meeting {
        IntVector3 root, contact; ///< the contact is where it wants the ball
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
    BallThen BallAfter(int32_t ms, IntVector3 contact, const HumanoidAnimation& clip) const;
    bool FitsContactHeight(int64_t ball, int64_t contact, const HumanoidAnimation& clip) const;

    bool MeetsBall(BallContact& contact, RootPath& path);
    /// Where the ball comes nearest to the contact, from a moment before to one after.
    static IntVector3 NearestPoint(const BallThen& ball, IntVector3 contact);
    Meeting MeetingInStride(const HumanoidAnimation& clip, const ContactCandidate& candidate, int32_t startFrame) const;
    Meeting MeetingOnPath(const HumanoidAnimation& clip, const ContactCandidate& candidate, const RootPath& path,
                          PathPlanner::End end) const;
    void ComputeReachTolerances(Tolerances& tolerances, int64_t ballHeight, int32_t frame) const;
    void Complete(BallContact& contact, const Meeting& meeting, IntVector3 ball, RootPath& path) const;
    IntVector3 ApproachOffset(IntVector3 way, int64_t ballHeight) const;
    void ConsiderMiss(BallContact contact, SFix score, const Meeting& meeting, IntVector3 ball, const RootPath& path);

    // Whether the ball is near enough: 1 when it is, else 0; less than 1 for a dive that nearly gets it.
    SFix BallControlReachScore(const HumanoidAnimation& clip, const Meeting& meeting, IntVector3 ball,
                               IntVector3 ballVelocity, Tolerances tolerances) const;
    SFix ReachRadiusFactor(const Meeting& meeting, IntVector3 ball, SFix tolerance) const;
    SFix DeflectReach(const HumanoidAnimation& clip, const Meeting& meeting, IntVector3 ball, IntVector3 ballVelocity,
                      IntVector3 direction, int64_t radius) const;
    bool DeflectSideChange(const HumanoidAnimation& clip, IntVector3 ball, IntVector3 contact) const;

    const SHumanoid& body;
    const MatchPlayer& player;
    const Match& match;
    const PerceptionFrame view;
    const PathPlanner& planner;
    const ActionCandidate& command;
    const SFix yaw;
    const bool kickSeen;
    const bool isInStride; ///< the ball is met while running on, so the clip may start in its midst
    const bool holdsBall;
    const SFix slowness; ///< clips take so much longer with this body
    const IntVector3 bodyVelocity;
    struct Ankle {
        IntVector3 position, velocity;
    };
    std::array<Ankle, 2> ankles; ///< right, left

    FixedList<ContactCandidate, 8> candidates; ///< no more of them, however many a clip has

    // A keeper who comes too late dives all the same.
    bool acceptsMiss;
    bool couldSave = false;
    struct Miss {
        BallContact contact;
        RootPath path;
    };
    std::optional<Miss> miss;
};

} // namespace drevan
