/*
 * Checks the packaged clips for bodily plausibility: speed, first pose, planted feet, joint rates
 * and ball contact. SetUp reads the rig and then the raw clips anew for each test, and a failed
 * assertion there keeps the test body from running. The pose tests put the rig into a clip's frame
 * through a SkeletonPose and compare points in whole units, 10000 to the metre. The contact test
 * loads an AnimationDatabase instead.
 */
#include "animation/AnimationPackage.h"
#include "animation/SkeletonPose.h"
#include "engine/AssetPackage.h"
#include "Folders.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace drevan;

namespace {

/// The clips of the game as they are in their files, without mirrored copies and transitions.
class ClipMotionTest : public testing::Test {
protected:
    std::optional<HumanoidRig> rig;
    std::vector<HumanoidAnimation> clips;

    void SetUp() override
    {
        const auto package = engine::AssetPackage::Open(DREVAN_BUILD_DIR "/PackagedAssets/animations.morva3d");
        ASSERT_TRUE(package);
        rig = AnimationPackage::ReadRig(*package);
        ASSERT_TRUE(rig);
        for (const AnimationText& file : AnimationPackage::ReadClips(*package)) {
            // The extension has to exist before Parse runs, which reads the ball's keys into it.
            clips.emplace_back().AddExtension("football");
            ASSERT_TRUE(clips.back().Parse(file.name, file.text));
        }
        // Without a minimum, a nearly empty package would let the loops below pass without
        // checking anything.
        ASSERT_GT(clips.size(), 70u);
    }

    // Returns the first template clip that starts with a yaw of exactly 0 in the given gait. The
    // set must hold one for each gait asked for. The reference points into `clips`, so it lasts
    // only while that vector is unchanged.
    const HumanoidAnimation& Template(Gait gait) const
    {
        const auto found = std::ranges::find_if(clips, [&](const HumanoidAnimation& clip) {
            return clip.Name().find("templates") != std::string::npos && clip.StartYawL() == 0 &&
                   AnimationDatabase::GaitOfSpeedKey(clip.StartSpeedKey()) == gait;
        });
        return *found;
    }
};

double Metres(int64_t length) { return static_cast<double>(length) / 10000; }

} // namespace

TEST_F(ClipMotionTest, StaysInItsGait)
{
    constexpr int64_t kMargin = 4000; // a body rarely runs at exactly the speed of its clip
    for (const HumanoidAnimation& clip : clips)
        for (const IntVector3 velocity : {clip.StartVelocity(), clip.EndVelocity()}) {
            // At 5 m/s, for example, 46000 and 54000 must give the same key. At rest the lower
            // value is negative, so SpeedKey has to accept that too.
            const int64_t speed = velocity.Length();
            EXPECT_EQ(AnimationDatabase::SpeedKey(speed - kMargin), AnimationDatabase::SpeedKey(speed + kMargin))
                << clip.Name() << " at " << Metres(speed) << " m/s";
        }
}

/// A body can change clips at any time, so each clip must start with the legs as they are in a run at its speed.
TEST_F(ClipMotionTest, StartsInThePoseOfARun)
{
    SkeletonPose pose(*rig);
    for (const HumanoidAnimation& clip : clips) {
        if (!clip.properties.incomingSpecialState.empty()) continue;
        const HumanoidAnimation& run = Template(AnimationDatabase::GaitOfSpeedKey(clip.StartSpeedKey()));
        // Gives the root mean square of both ankles' distances: 0.3 m and 0.4 m make about 0.35 m,
        // just within the limit. The mirrored variant takes the run's other ankle and flips its x,
        // because a clip may start on either leg.
        const auto difference = [&](bool mirrored) {
            double sum = 0;
            for (const bool left : {false, true}) {
                IntVector3 ankle = pose.AnklePosition(left != mirrored, run, 0);
                if (mirrored) ankle.x = -ankle.x;
                const double distance = Metres(IntVector3::Distance(ankle, pose.AnklePosition(left, clip, 0)));
                sum += distance * distance;
            }
            return std::sqrt(sum / 2);
        };
        EXPECT_LT(std::min(difference(false), difference(true)), 0.4) << clip.Name();
    }
}

/// Most players cover a fifth to a third more ground than their clips: the faster they run, the more. Their clips have
/// to allow for that, so a foot on the ground moves back in them. Goalkeepers and referees cover exactly their clips'
/// ground.
TEST_F(ClipMotionTest, StandsOnTheGroundWithoutSliding)
{
    SkeletonPose pose(*rig);
    const SVector3 ballOfFoot(SFix(0), SFix::FromRatio(-13, 100), SFix::FromRatio(-8, 100));
    for (const HumanoidAnimation& clip : clips) {
        for (const IKClipRange& range : clip.ikClips) {
            const char* ankle = range.side == IKSide::Left ? "left_ankle" : "right_ankle";
            // Returns the point by value, so `slides` can pose the same skeleton twice and still
            // compare both results.
            const auto place = [&](int frame) {
                const SMatrix4x4& matrix = pose.BoneMatrix(ankle, {.animation = &clip, .frame = frame});
                return IntVector3::FromSVector3(ballOfFoot * matrix);
            };
            const AnimationTag type = clip.AnimationType();
            const bool isExact = type == AnimationTag::deflect || type == AnimationTag::special;
            // Adds the extra ground covered since the foot came down. If the root moved 5000
            // units, 20 percent adds 1000, so the foot must have moved back 1000 in the clip to
            // count as standing still.
            const auto slides = [&](int frame, int percent) {
                const IntVector3 extraGround =
                    (clip.RootPath()[frame] - clip.RootPath()[range.firstFrame]) * percent / 100;
                return Metres(IntVector3::Distance(place(frame) + extraGround, place(range.firstFrame)));
            };
            for (int frame = range.firstFrame; frame <= range.lastFrame; ++frame)
                ASSERT_LT(isExact ? slides(frame, 0) : std::min(slides(frame, 20), slides(frame, 33)), 0.035)
                    << clip.Name() << " frame " << frame;
        }
        // Outside the ranges too, every bone but node 0 has to stay more than 2 cm above the
        // ground.
        for (int frame = 0; frame < clip.FrameCount(); ++frame)
            for (int node = 1; node < static_cast<int>(rig->Nodes().size()); ++node)
                ASSERT_GT(pose.BonePosition(node, {.animation = &clip, .frame = frame}).z, 200)
                    << clip.Name() << " frame " << frame << " " << rig->Nodes()[node].name;
    }
}

TEST_F(ClipMotionTest, TurnsJointsNoFasterThanPeopleDo)
{
    constexpr int64_t kMax = 5000; // half a radian in 10 ms
    for (const HumanoidAnimation& clip : clips)
        for (const PoseTrack& track : clip.Tracks())
            for (size_t i = 1; i < track.keys.size(); ++i) {
                // The limit grows with the gap between keys: four frames apart allow 20000, or two
                // radians.
                const PoseKey &from = track.keys[i - 1], &to = track.keys[i];
                EXPECT_LT(from.pose.rotation.AngleTo(to.pose.rotation), kMax * (to.frame - from.frame))
                    << clip.Name() << " frame " << from.frame << " " << track.name;
            }
}

TEST_F(ClipMotionTest, MeetsTheBallWithTheRightPartOfTheBody)
{
    // The fixture's clips lack the mirrored copies and transitions, which have to pass as well.
    AnimationDatabase database;
    {
        const auto package = engine::AssetPackage::Open(DREVAN_BUILD_DIR "/PackagedAssets/animations.morva3d");
        database.Load(AnimationPackage::ReadClips(*package), *rig);
    }
    for (const HumanoidAnimation& clip : database.Animations()) {
        if (clip.properties.contactFrame <= 0) continue;
        const auto isNamed = [&](std::string_view part) { return clip.Name().find(part) != std::string::npos; };
        // The first matching name decides, and a clip that matches none is expected to use a foot.
        // The part is only a piece of the bone's name, so it fits both left and right.
        const std::string_view part = isNamed("header")                        ? "neck"
                                      : isNamed("chest")                       ? "spine"
                                      : isNamed("deflect") || isNamed("throw") ? "elbow"
                                                                               : "ankle";
        EXPECT_NE(clip.properties.contactBone.find(part), std::string::npos)
            << clip.Name() << " with " << clip.properties.contactBone;
    }
}
