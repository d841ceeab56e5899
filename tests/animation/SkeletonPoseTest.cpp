/*
 * Plays a small clip on a rig of four nodes and compares the place of the left ankle with values
 * worked out by hand. SetUp fills the clip, and Ankle reads the translation from the bone's
 * matrix. Results are integers with 10000 to the metre, while the clip's text is in metres.
 */
#include "animation/SkeletonPose.h"
#include "animation/HumanoidAnimation.h"
#include "animation/HumanoidRig.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

class SkeletonPoseTest : public testing::Test {
protected:
    /// A rig with a thigh at a height of 1 m, and an ankle 1 m below it while the leg hangs down.
    const HumanoidRig rig = *HumanoidRig::Parse("node,left_ankle,thigh,0,0,-10000\n"
                                                "node,player,,0,0,0\n"
                                                "node,body,player,0,0,5000\n"
                                                "node,thigh,body,1000,0,5000\n");
    HumanoidAnimation clip;
    // Must stay below rig, as members are initialised in the order of their declaration.
    SkeletonPose pose{rig};

    /// Makes a clip in which the leg swings forward by a quarter turn in ten frames while the root moves on.
    void SetUp() override
    {
        // In frame 10 the root is at (0, -10000, 5000), and the turn about x takes the ankle from
        // (0, 0, -10000) to (0, -10000, 0) as seen from the thigh. With the offsets of body and
        // thigh, that makes (1000, -20000, 15000).
        ASSERT_TRUE(clip.Parse("kick", "player,0,0,0,0,10,0,-1,0.5\nbody,0,0,0,0,1\n"
                                       "thigh,0,0,0,0,1,10,-0.70711,0,0,0.70711\n<prop></prop>"));
    }
    IntVector3 Ankle(const PlacedFrame& placed)
    {
        const SMatrix4x4& matrix = pose.BoneMatrix("left_ankle", placed);
        return {FixMath::Scaled(matrix.m03), FixMath::Scaled(matrix.m13), FixMath::Scaled(matrix.m23)};
    }
};

void ExpectNear(IntVector3 actual, IntVector3 expected)
{
    EXPECT_LE(IntVector3::Distance(actual, expected), 20) << actual.ToString() << " instead of " << expected.ToString();
}

} // namespace

TEST_F(SkeletonPoseTest, PlacesBonesInTheWorld)
{
    ExpectNear(Ankle({.animation = &clip}), {1000, 0, 0});
    ExpectNear(Ankle({.animation = &clip, .frame = 10}), {1000, -20000, 15000});
    // A given position replaces the root's horizontal movement but not its height, so y goes from
    // -20000 to -10000 while z stays.
    ExpectNear(Ankle({.animation = &clip, .frame = 10, .position = {{70000, 0, 0}}}), {71000, -10000, 15000});
    // A quarter turn takes (1000, -10000) to (10000, 1000).
    ExpectNear(Ankle({.animation = &clip, .frame = 10, .yaw = SFix::kPiOver2, .position = IntVector3::Zero}),
               {10000, 1000, 15000});
    // The scale applies below the root and not to the root's own height: 5000 + 2 * (5000 + 5000)
    // = 25000.
    ExpectNear(Ankle({.animation = &clip, .frame = 10, .position = IntVector3::Zero, .scale = {20000, 20000, 20000}}),
               {2000, -20000, 25000});
    EXPECT_EQ(pose.BoneMatrix("tail", {.animation = &clip}), SMatrix4x4::Zero);
}

TEST_F(SkeletonPoseTest, FollowsTheAnklesSeenFromTheBody)
{
    ExpectNear(pose.AnklePosition(true, clip, 10), {1000, -10000, 15000});
    const auto between = [&](int from, int to) {
        return (pose.AnklePosition(true, clip, to) - pose.AnklePosition(true, clip, from)) / 3;
    };
    // At the ends of the clip, the window of three frames is moved inside: frame 0 uses 0 to 2,
    // and frame 10 uses 8 to 10.
    EXPECT_EQ(pose.AnkleVelocity(true, clip, 0), between(0, 2));
    EXPECT_EQ(pose.AnkleVelocity(true, clip, 5), between(4, 6));
    EXPECT_EQ(pose.AnkleVelocity(true, clip, 10), between(8, 10));
    EXPECT_EQ(pose.AnklePosition(false, clip, 0), IntVector3::Zero) << "this rig has no right ankle";
}
