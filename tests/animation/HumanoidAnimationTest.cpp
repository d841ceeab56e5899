/*
 * Pins down how HumanoidAnimation reads its text format and what it derives from it: speed keys,
 * angles, sampled poses and mirrored copies. The tests write tiny clips as text and pass them
 * through Read, so they need no asset package. Positions and rotation parts are compared as
 * integers with 10000 to one, and a frame lasts 10 ms. Exact comparisons show where values are
 * cut, while the angle tests allow a small tolerance.
 */
#include "animation/HumanoidAnimation.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {

/// Reads a clip. Each line is a track with its keys: the frame, and then the position for "player" (the root) or the
/// rotation for any other bone.
HumanoidAnimation Read(std::string_view text, std::string_view name = "clip")
{
    // The check has to be EXPECT_TRUE, because gtest's ASSERT macros work only in functions that
    // return void. After a failure the caller still gets the clip, in whatever state Parse left
    // it.
    HumanoidAnimation clip;
    clip.AddExtension("football");
    EXPECT_TRUE(clip.Parse(name, text)) << text;
    return clip;
}

// The smallest property block that Parse accepts; a clip without one is rejected.
constexpr std::string_view kProp = "<prop></prop>";
/// Returns a clip file with the given keys for the root's position and the body's rotation.
std::string Moving(std::string_view rootKeys, std::string_view bodyKeys = "0,0,0,0,1")
{
    // The body track is needed even when a test cares only about the root, since a clip with no
    // other track is rejected. The default is a single key that turns nothing.
    return fmt::format("player,{}\nbody,{}\n{}", rootKeys, bodyKeys, kProp);
}

} // namespace

TEST(HumanoidAnimation, ReadsTracksBallAndFeet)
{
    // A line with just a carriage return adds no track, though a wholly empty one is an error. The
    // spine's lines merge into one track, sorted by frame. The knee's second key is dropped
    // because its frame is no number, and the unregistered extension is passed over despite its
    // missing values.
    const HumanoidAnimation clip = Read("player,0,0,0,0,1,0,0.5,0\r\n"
                                        "\r\n"
                                        "spine\n"
                                        "spine,4,0,0,0,1,2,0,0,0,0\n"
                                        "spine,4,0.6,0,0,0.8\n"
                                        "knee,1,0,0,0,1,x,0,0,0,1\n"
                                        "extension,football,4,0.5,-0.25,0.125,3,0.1,0,0\n"
                                        "extension,other,1\n"
                                        "ikclip,left,3,9,Left,10,12\n"
                                        "<prop><type>shot</type><type>nonsense</type><leftfoot>false</leftfoot>\n"
                                        "<steps> +2 </steps><lastditch>TRUE</lastditch><touchfoot>le\n"
                                        "ft</touchfoot><priority>4</priority><failedsave>0</failedsave>\n"
                                        "<incomingballdirection>3,4</incomingballdirection><unknown>1</unknown>\n"
                                        "<touch_maxpowerfactor>0.5</touch_maxpowerfactor></prop>\n");
    // The last key is at frame 4, which makes five frames. The ikclip ranges run on to frame 12
    // but don't lengthen the clip.
    EXPECT_EQ(clip.FrameCount(), 5);
    ASSERT_EQ(clip.Tracks().size(), 3u);
    EXPECT_EQ(clip.Tracks()[0].keys[1].pose.position, IntVector3(0, 5000, 0));
    const PoseTrack& spine = *clip.FindTrack("spine");
    ASSERT_EQ(spine.keys.size(), 2u);
    EXPECT_EQ(spine.keys[0].pose.rotation, IntQuaternion::Identity) << "a rotation of nothing but zeros turns nothing";
    EXPECT_EQ(spine.keys[1].pose.rotation, IntQuaternion(6000, 0, 0, 8000)) << "the later value counts";
    EXPECT_EQ(clip.FindTrack("knee")->keys.size(), 1u);

    IntVector3 ball;
    int frame = 0;
    const KeyedAnimationExtension& football = *clip.GetExtension("football");
    // The first key is the one with the lowest frame, 3, although the file lists frame 4 before
    // it.
    ASSERT_TRUE(football.FirstKey(ball, frame));
    EXPECT_EQ(frame, 3);
    EXPECT_EQ(ball, IntVector3(999, 0, 0)) << "decimals are cut, not rounded";
    ASSERT_TRUE(football.TryGetPosition(4, ball));
    EXPECT_EQ(ball, IntVector3(5000, -2500, 1250));
    EXPECT_FALSE(football.TryGetPosition(2, ball));

    ASSERT_EQ(clip.ikClips.size(), 2u);
    EXPECT_EQ(clip.ikClips[0].side, IKSide::Left);
    // The second range says "Left" with a capital, which doesn't count as left.
    EXPECT_EQ(clip.ikClips[1].side, IKSide::Right);
    EXPECT_EQ(clip.ikClips[1].lastFrame, 12);

    // The unknown second type doesn't replace the valid one before it.
    EXPECT_EQ(clip.AnimationType(), AnimationTag::shot);
    EXPECT_EQ(clip.Foot(), FootSide::Left); // the tag <leftfoot> is enough, whatever it contains
    EXPECT_EQ(clip.EndFootSide(), FootSide::Left);
    EXPECT_TRUE(clip.properties.lastDitch);
    // The line break inside the value is removed.
    EXPECT_EQ(clip.properties.touchFoot, "left");
    EXPECT_EQ(clip.properties.failedSave, 0);
    EXPECT_EQ(clip.properties.touchMaxPowerFactor, SFix::kHalf);
    // The direction is scaled to length one: 3,4 becomes 0.6 and 0.8, each a unit short after
    // cutting, and the missing z counts as 0.
    EXPECT_EQ(clip.properties.incomingBallDirection, IntVector3(5999, 7999, 0));
    EXPECT_EQ(clip.GetProperty("priority"), 4);
    EXPECT_EQ(clip.GetProperty("steps"), 0); // can't be read by its name
}

TEST(HumanoidAnimation, RejectsAMalformedFileAndNamesTheLine)
{
    const struct {
        int line;
        std::string text;
    } cases[] = {
        {2, "player,0,0,0,0\n\n<prop></prop>"}, // an empty line
        {1, "player,0,0,0\n<prop></prop>"},     // no z
        {1, "player,401,0,0,0\n<prop></prop>"}, // frames go up to 400
        {2, "player,0,0,0,0\nbody,-1,0,0,0,1\n<prop></prop>"},
        {2, "player,0,0,0,0\nextension\r\n<prop></prop>"},              // no name
        {2, "player,0,0,0,0\nextension,football,1,0,0\n<prop></prop>"}, // no z
        {2, "player,0,0,0,0\nikclip,left,1\n<prop></prop>"},            // no last frame
        {2, "player,0,0,0,0\nikclip,left,1,last\n<prop></prop>"},
        {3, "player,0,0,0,0\nikclip,left,1,2\nextension,football,1,0,0,0\n<prop></prop>"}, // the wrong order
        {2, "player,0,0,0,0\n<property></property>"},
        {4, "player,0,0,0,0\n<prop>\n<type>shot</type>\n<steps>many</steps></prop>"},
        {3, "player,0,0,0,0\n<prop>\n<type>shot</prop>"},
        {2, "player,0,0,0,0,9,0,0,0\nextension,football,5,0,0,0\n<prop><type>deflect</type></prop>"}, // before frame 6
        {2, "player,0,0,0,0,5,0,0,0\nextension,football,6,0,0,0\n<prop></prop>"}, // the ball comes after the end
        {1, "player,0,0,0,0\n<prop></prop>"},                                     // only one frame
        {1, "player,0,0,0,0,5,0,0,0\n<prop></prop>"},                             // no other track
        {1, "player\n<prop></prop>"},
        {2, "player,0,0,0,0"}, // no properties
        {1, ""},
    };
    for (const auto& [line, text] : cases) {
        // A new capture for each case keeps an earlier message from satisfying a later check.
        engine::LogCapture log;
        HumanoidAnimation clip;
        // Needed for the cases with a faulty football line, as extensions that aren't registered
        // are skipped without an error.
        clip.AddExtension("football");
        EXPECT_FALSE(clip.Parse("bad clip", text)) << text;
        EXPECT_TRUE(log.Contains(fmt::format("bad clip, line {}:", line))) << text;
    }
}

TEST(HumanoidAnimation, DescribesStartAndEnd)
{
    const std::string turnedLeft = "0,0,0,0,1,3,0,0,0.7071,0.7071"; // ends a quarter turn to the left
    const std::string turnedRight = "0,0,0,0,1,3,0,0,-0.7071,0.7071";
    // A body that ends up moving straight back could have turned either way. The angle stops at 99
    // percent of a half turn, and its sign follows the side to which the body turned.
    const SFix almostBack = SFix::kPi * SFix::FromRatio(99, 100);
    const struct {
        std::string root, body;
        int64_t startSpeedKey, endSpeedKey; ///< 0 at rest, 35000 for dribbling, 50000 for walking, 80000 for sprinting
        // The offset is the body's final yaw minus the movement angle. In the second case the body
        // faces ahead while moving at a quarter turn, so the offset is minus a quarter turn. At
        // rest the movement angle is the yaw itself, which leaves 0.
        SFix endMoveAngle, endYawOffset;
    } cases[] = {
        {"0,0,0,0,1,0,-0.04,0,3,0,-0.20,0", "0,0,0,0,1", 35000, 80000, 0, 0},
        {"0,0,0,0,2,0.1,0,0,10,0.5,0,0", "0,0,0,0,1", 50000, 50000, SFix::kPiOver2, -SFix::kPiOver2},
        {"0,0,0,0,3,0,0.15,0", turnedLeft, 50000, 50000, almostBack, SFix::kPiOver2 - almostBack},
        {"0,0,0,0,3,0,0.15,0", turnedRight, 50000, 50000, -almostBack, almostBack - SFix::kPiOver2},
        {"0,0,0,0,3,0,0.01,0", turnedLeft, 0, 0, SFix::kPiOver2, 0},
    };
    const auto expectNear = [](SFix actual, SFix expected) {
        EXPECT_LE(SFix::Abs(actual - expected), SFix::FromRatio(2, 1000)) << actual.ToString() << expected.ToString();
    };
    // In the first case the root covers 0.04 m in the first frame, or 4 m/s, which gives the key
    // 35000. It then covers 0.16 m in two frames, or 8 m/s, which gives 80000.
    for (const auto& [root, body, startSpeedKey, endSpeedKey, endMoveAngle, endYawOffset] : cases) {
        SCOPED_TRACE(root + " " + body);
        const HumanoidAnimation clip = Read(Moving(root, body));
        EXPECT_EQ(clip.StartSpeedKey(), startSpeedKey);
        EXPECT_EQ(clip.EndSpeedKey(), endSpeedKey);
        expectNear(clip.EndMoveAngle(), endMoveAngle);
        expectNear(clip.EndYawOffset(), endYawOffset);
        expectNear(FixMath::Unscaled(clip.EndMoveAngleL()), endMoveAngle);
        expectNear(FixMath::Unscaled(clip.EndYawOffsetL()), endYawOffset);

        // Mirroring swaps left and right, so both angles must change sign. It works in place,
        // hence the copy.
        HumanoidAnimation mirrored = clip;
        mirrored.Mirror();
        expectNear(mirrored.EndYawOffset(), -endYawOffset);
        expectNear(mirrored.EndMoveAngle(), -endMoveAngle);
    }
}

TEST(HumanoidAnimation, FacesForwardAtAStartFromRestOnly)
{
    const std::string properties = "extension,football,1,0,-1,0\n<prop><balldirection>0,-1,0</balldirection></prop>";
    const std::string body = "body,0,0,0,0.7071,0.7071\n"; // a quarter turn to the left
    // The root covers 1 m in four frames, which is a sprint from the first frame, so the quarter
    // turn stays.
    const HumanoidAnimation resting = Read("player,0,0,0,0,4,0,-1,0,5,0,-1.5,0\n" + body + properties);
    EXPECT_EQ(resting.StartSpeedKey(), 80000) << "a start at speed keeps its direction";
    EXPECT_NE(resting.StartYaw(), 0);

    // Here the root rests for four frames, so the whole clip is turned until the body faces ahead.
    const HumanoidAnimation turned = Read("player,0,0,0,0,4,0,0,0,5,0,-1.5,0\n" + body + properties);
    EXPECT_LE(std::abs(turned.StartYawL()), 20);
    IntVector3 ball;
    ASSERT_TRUE(turned.GetExtension("football")->TryGetPosition(1, ball));
    // Undoing a quarter turn to the left takes negative y to negative x. The ball, the ball
    // direction and the root's path must all turn along with the body, or they would no longer fit
    // together. Each has length one, so one tolerance serves all three.
    for (const IntVector3 v : {ball, turned.properties.ballDirection, turned.EndRootOffset().Normalized()})
        EXPECT_LE(IntVector3::Distance(v, -IntVector3::AxisX), 20) << v.ToString();
}

TEST(HumanoidAnimation, SamplesBetweenAndBeyondKeys)
{
    const HumanoidAnimation clip = Read("player,0,0,0,0,2,0,-1,0,6,0,-3,0\nbody,0,0,0,0,1\n" + std::string(kProp));
    // Before the first key the position is held. After the last one it goes on at the speed of the
    // last pair of keys: from -10000 to -30000 in four frames is -5000 a frame, so frame 8 gives
    // -40000.
    const struct {
        int frame;
        bool onKey;
        int64_t y;
    } cases[] = {{-1, false, 0},     {0, true, 0},      {1, false, -5000}, {2, true, -10000},
                 {5, false, -25000}, {6, true, -30000}, {8, false, -40000}};
    for (const auto& [frame, onKey, y] : cases) {
        BonePose pose;
        // The result tells whether the frame has a key of its own; the pose is filled in either
        // way.
        EXPECT_EQ(clip.SampleBone("player", frame, pose), onKey) << frame;
        EXPECT_EQ(pose.position.y, y) << frame;
        // Sampling by time takes milliseconds and returns true between and beyond keys as well.
        EXPECT_TRUE(clip.SampleBoneAtTime("player", frame * 10, pose));
        EXPECT_EQ(pose.position.y, y) << frame;
    }
    // Filled with odd values to show that an unknown bone leaves the pose as it was.
    BonePose pose{{1, 2, 3, 4}, {}};
    EXPECT_FALSE(clip.SampleBone("tail", 0, pose));
    EXPECT_EQ(pose.rotation, IntQuaternion(1, 2, 3, 4));
    // 15 ms is frame 1.5, three quarters of the way from 0 to -10000.
    EXPECT_TRUE(clip.SampleBoneAtTime("player", 15, pose));
    EXPECT_EQ(pose.position.y, -7500);
}

TEST(HumanoidAnimation, MirrorsBothWays)
{
    const HumanoidAnimation clip = Read(
        "player,0,0.1,0,0,1,0.2,-0.1,0\nbody,0,0,0,0.5,0.8\nleft_knee,0,0.6,0,0,0.8\nright_knee,0,0.5,0.1,0.2,0.8\n"
        "left_alone,0,0,0.6,0,0.8\nextension,football,1,0.5,1,0\nikclip,left,1,2\n"
        "<prop><touchfoot>left</touchfoot><forcedfoot>left</forcedfoot><outgoing_retain_state>right_elbow"
        "</outgoing_retain_state><balldirection>1,0,0</balldirection></prop>");
    HumanoidAnimation mirrored = clip;
    mirrored.Mirror();
    EXPECT_EQ(mirrored.Name(), "clip_mirror");
    // The clip has no <leftfoot> tag, yet its mirrored copy counts as left-footed.
    EXPECT_EQ(mirrored.Foot(), FootSide::Left);
    // Only x changes sign. Since 0.2 was cut to 1999 on reading, the result is -1999.
    EXPECT_EQ(mirrored.Tracks()[0].keys[1].pose.position, IntVector3(-1999, -999, 0));
    const IntQuaternion right = clip.FindTrack("right_knee")->keys[0].pose.rotation;
    // The left knee takes over the right knee's rotation, reflected across the plane between left
    // and right: x and w stay, y and z change sign.
    EXPECT_EQ(mirrored.FindTrack("left_knee")->keys[0].pose.rotation,
              IntQuaternion(right.x, -right.y, -right.z, right.w));
    // A bone without a partner on the other side keeps its name and has its own rotation
    // reflected.
    EXPECT_LT(mirrored.FindTrack("left_alone")->keys[0].pose.rotation.y, 0);
    EXPECT_EQ(mirrored.properties.touchFoot, "right");
    // Unlike the touch foot, the forced foot isn't swapped.
    EXPECT_EQ(mirrored.properties.forcedFoot, "left");
    EXPECT_EQ(mirrored.properties.outgoingRetainState, "left_elbow");
    EXPECT_EQ(mirrored.properties.ballDirection.x, -clip.properties.ballDirection.x);
    EXPECT_EQ(mirrored.ikClips[0].side, IKSide::Right);

    mirrored.Mirror();
    EXPECT_EQ(mirrored.Foot(), clip.Foot());
    // Mirroring twice must restore each key exactly, without rounding, and leave the tracks in
    // their old order, as they are compared by index.
    for (size_t i = 0; i < clip.Tracks().size(); ++i)
        for (size_t k = 0; k < clip.Tracks()[i].keys.size(); ++k)
            EXPECT_EQ(mirrored.Tracks()[i].keys[k].pose, clip.Tracks()[i].keys[k].pose) << clip.Tracks()[i].name;
}
