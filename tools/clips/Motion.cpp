/*
 * Builds the poses of one clip frame by frame, working outwards from the trunk. TrunkAt derives
 * hips, spine and chest from the root's movement, the stride and the plan's keys, and the neck,
 * arms and legs are then posed against that result. Footwork gets its hip positions through a
 * callback into the same code, so TrunkAt and Hip must not depend on the planned feet. Keyed
 * values are blended over the computed ones by weight, and a last pass over the finished poses
 * slows down limbs that turn too fast.
 */
#include "clips/Motion.h"

namespace drevan::clips {

// The callback reads plan, skeleton and rootMotion through `this`, so the class has to declare
// them before feet: members are initialised in the order of their declaration, not in the order
// written here.
Motion::Motion(const Movements& movements, const ClipPlan& plan, const Skeleton& skeleton)
    : plan(plan), skeleton(skeleton), rootMotion(movements, plan), handKeys{rootMotion.LimbKeys(Part::LeftHand, Left),
                                                                            rootMotion.LimbKeys(Part::LeftHand, Right)},
      feet(plan, rootMotion, skeleton.LegLength(), [this](Side side, float frame) { return Hip(TrunkAt(frame), side); })
{
}

std::vector<Pose> Motion::Poses() const
{
    std::vector<Pose> poses;
    for (int frame = 0; frame < FrameCount(); ++frame)
        poses.push_back(At(frame));
    for (size_t joint = size_t(Joint::LeftShoulder); joint < kJoints; ++joint)
        LimitSpeed(poses, Joint(joint));
    return poses;
}

/// Slows joints down that would turn faster than people can: their movement begins earlier and ends later. Nothing
/// changes where a limb holds the ball or the ground.
void Motion::LimitSpeed(std::vector<Pose>& poses, Joint joint) const
{
    constexpr float kFastest = 20; // degrees per frame
    // Relies on the order of Joint: left arm, left leg, right arm, right leg.
    const Side side = joint < Joint::RightShoulder ? Left : Right;
    const bool isLeg = joint >= (side == Left ? Joint::LeftThigh : Joint::RightThigh);
    const auto turned = [&](int frame) -> Quat& { return poses[frame].turned[size_t(joint)]; };
    const auto isFixed = [&](int frame) {
        return (plan.ball && frame == plan.ball->frame) || (isLeg && feet.StanceAt(side, float(frame)));
    };
    bool isDone = false;
    // Frames change in place, so each one sees its already smoothed predecessor. Turns of 0, 0, 30
    // and 30 degrees become 0, 15, 30 and 30 in the first pass, and the second finds nothing to
    // do. The first and last frames stay as they are. The limit on passes is needed because a turn
    // squeezed between fixed frames may stay too fast however often it is averaged.
    for (int pass = 0; pass < 100 && !isDone; ++pass) {
        isDone = true;
        for (int frame = 1; frame + 1 < FrameCount(); ++frame) {
            const Quat before = turned(frame - 1), after = turned(frame + 1);
            const float fastest = std::max(AngleBetween(before, turned(frame)), AngleBetween(turned(frame), after));
            if (fastest < kFastest || isFixed(frame)) continue;
            turned(frame) = Mix(before, after, 0.5f);
            isDone = false;
        }
    }
}

Pose Motion::At(int frame) const
{
    const Trunk trunk = TrunkAt(float(frame));
    Pose pose;
    pose.root = trunk.root;
    pose.turned[size_t(Joint::Body)] = trunk.hips;
    pose.turned[size_t(Joint::Middle)] = trunk.spine;
    pose.turned[size_t(Joint::Spine)] = trunk.spine;
    pose.turned[size_t(Joint::Neck)] = Neck(trunk, float(frame));
    for (const Side side : {Left, Right}) {
        PoseArm(pose, trunk, side, float(frame));
        PoseLeg(pose, trunk, side, float(frame));
    }
    return pose;
}

// Each step is half a sine wave, and its sign flips from one step to the next. With steps at 10
// and 20 and the right foot swinging first, frame 5 gives 1, frame 10 gives 0 and frame 15 gives
// -1. After the last step it is 0. The division needs steps that rise from above 0, which the
// parser checks.
float Motion::Stride(float frame) const
{
    float before = 0;
    float side = plan.firstSwing == Right ? 1.0f : -1.0f;
    for (const int step : plan.steps) {
        if (frame <= float(step))
            return side * std::sin((frame - before) / (float(step) - before) * std::numbers::pi_v<float>);
        before = float(step);
        side = -side;
    }
    return 0;
}

Motion::Trunk Motion::TrunkAt(float frame) const
{
    const GaitStyle style = rootMotion.StyleAt(frame);
    const float yaw = rootMotion.YawAt(frame);
    const float stride = Stride(frame);
    const float side = Sign(plan.playing);

    // The body leans into changes of its speed and direction, but starts and ends like a run at that speed.
    const Vec change =
        TurnZ(-yaw) * (rootMotion.VelocityAt(frame + 4) - rootMotion.VelocityAt(frame - 4)) * (1 / 0.08f);
    // Fades the lean in over the first 8 frames and out over the last 8, so that it is 0 at both
    // ends.
    const float free = Smooth(frame, 0, 8) * (1 - Smooth(frame, rootMotion.End() - 8, rootMotion.End()));
    // Ahead is -y, so gaining speed gives a negative change.y and tips the body forward: -10 gives
    // 9 degrees.
    const float tip = std::clamp(-change.y * 0.9f, -14.0f, 16.0f) * free;
    const float tilt = std::clamp(change.x * 0.9f, -14.0f, 14.0f) * free;
    const Vec direction = rootMotion.DirectionAt(frame);
    // Up to 5 degrees of lean apply in any direction, and just the rest depends on it. A lean of
    // 12 gives 12 degrees when direction.x is 1, but 5 - 7 = -2 when it is -1, before tip is
    // added.
    const Vec run{std::min(style.lean, 5.0f) + std::max(style.lean - 5, 0.0f) * direction.x + tip,
                  tilt - 0.6f * style.lean * direction.y, style.twist * stride * direction.x};

    const Keyed hips = KeyedAt(Part::Hips, frame);
    // The sign mirrors tilt and twist for the playing side. Tipping forward is the same for both
    // sides, so x keeps its sign.
    const Vec turned = Mix(run, {hips.value.x, side * hips.value.y, side * hips.value.z}, hips.weight);
    const Keyed chest = KeyedAt(Part::Chest, frame);
    // The chest turns against the hips: if the run twists them by 10 degrees, the spine twists by
    // -17, which leaves the chest about 7 degrees the other way. The result is halved because both
    // spine joints get the same turn.
    const Vec bent = Mix(Vec{style.lean * 0.5f, -run.y * 0.4f, -1.7f * run.z},
                         {chest.value.x, side * chest.value.y, side * chest.value.z}, chest.weight) *
                     0.5f;

    Trunk trunk;
    // A run is a row of small jumps, but players stay low when they play the ball.
    const float flight = plan.ball ? 0 : Smooth(std::abs(stride), 0.55f, 1);
    trunk.root = rootMotion.RootAt(frame) + Vec{0, 0, style.bounce * flight};
    trunk.hips = TurnZ(yaw + turned.z) * TurnY(turned.y) * TurnX(turned.x);
    trunk.spine = TurnZ(bent.z) * TurnX(bent.x) * TurnY(bent.y);
    trunk.chest = trunk.hips * trunk.spine * trunk.spine;
    trunk.chestPlace = trunk.root + skeleton.Offset(Joint::Body) + trunk.hips * skeleton.Offset(Joint::Middle) +
                       trunk.hips * trunk.spine * skeleton.Offset(Joint::Spine);
    return trunk;
}

Vec Motion::Hip(const Trunk& trunk, Side side) const
{
    return trunk.root + skeleton.Offset(Joint::Body) +
           trunk.hips * skeleton.Offset(side == Left ? Joint::LeftThigh : Joint::RightThigh);
}

/// Turns the head ahead, or towards a ball that is about to be played.
Quat Motion::Neck(const Trunk& trunk, float frame) const
{
    const float yaw = rootMotion.YawAt(frame);
    Quat gaze = TurnZ(yaw) * TurnX(5);
    if (plan.ball) {
        const float contact = float(plan.ball->frame);
        // Interest in the ball grows over the first 8 frames and fades from one frame before
        // contact to 9 after it. At its peak the gaze still goes a quarter of the way ahead.
        const float interest = 0.75f * Smooth(frame, 0, 8) * (1 - Smooth(frame, contact - 1, contact + 9));
        const Vec eyes = trunk.chestPlace + trunk.chest * (skeleton.Offset(Joint::Neck) + Vec{0, 0, 0.15f});
        const Vec seen = TurnZ(-yaw) * (rootMotion.Ball() - eyes);
        const float aside = std::clamp(std::atan2(seen.x, -seen.y) * engine::kDegrees, -60.0f, 60.0f);
        const float down = std::clamp(std::atan2(-seen.z, Flat(seen).Length()) * engine::kDegrees, -50.0f, 50.0f);
        gaze = Mix(gaze, TurnZ(yaw + aside) * TurnX(down), interest);
    }
    // The neck makes 70% of the turn from the chest to the gaze, so the head partly follows the
    // chest.
    const Quat neck = Mix(Quat{}, Inverse(trunk.chest) * gaze, 0.7f);
    const Keyed head = KeyedAt(Part::Head, frame);
    const float side = Sign(plan.playing);
    return Mix(neck, TurnZ(side * head.value.z) * TurnX(head.value.x) * TurnY(side * head.value.y), head.weight);
}

void Motion::PoseArm(Pose& pose, const Trunk& trunk, Side side, float frame) const
{
    const float s = Sign(side);
    const size_t joint = size_t(side == Left ? Joint::LeftShoulder : Joint::RightShoulder);
    const Vec shoulder = trunk.chestPlace + trunk.chest * skeleton.Offset(Joint(joint));

    // Arms swing against the legs, and bend more on their way forward.
    const GaitStyle style = rootMotion.StyleAt(frame);
    const float swing = s * Stride(frame) * style.armSwing;
    const Keyed keyed = KeyedAt(Part(size_t(Part::LeftArm) + side), frame);
    const Vec arm = Mix(Vec{style.armCarry + swing, 14, style.elbow + 0.45f * swing}, keyed.value, keyed.weight);
    const Quat upper = trunk.chest * TurnX(-arm.x) * TurnY(-s * arm.y) * TurnZ(-s * 18);
    // First an offset from the shoulder; lead blends its direction with a hint, and ArmTo uses it
    // to choose where the elbow goes.
    Vec elbow = upper * skeleton.Offset(Joint::LeftElbow);
    Vec hand = shoulder + elbow + upper * TurnX(-arm.z) * Vec{0, 0, -Skeleton::kForearm};

    const auto lead = [&](Vec place, float weight) {
        // Elbows hang behind a low hand, and come forward when the hand goes up.
        const float height = (Inverse(trunk.chest) * (place - shoulder)).z;
        const Vec out = Mix(Vec{s * 0.7f, 0.3f, -0.65f}, Vec{s * 0.9f, -0.4f, 0}, Smooth(height, -0.2f, 0.25f));
        hand = Mix(hand, place, weight);
        elbow = Mix(elbow.Normalized(), trunk.chest * out, weight);
    };
    const Keyed held = KeyedAt(Part(size_t(Part::LeftHold) + side), frame);
    if (held.weight > 0)
        lead(trunk.chestPlace + trunk.chest * Vec{s * held.value.y, -held.value.x, held.value.z}, held.weight);
    // Applied after the hold, so a hand key of full weight overrides it. Hold keys are relative to
    // the chest, hand keys to the root.
    const Keyed reached = ValueAt(handKeys[side], frame, rootMotion.End());
    if (reached.weight > 0) lead(rootMotion.FromRoot(reached.value, side, frame), reached.weight);

    const LimbTurn turn = skeleton.ArmTo(shoulder, hand, elbow);
    pose.turned[joint] = Inverse(trunk.chest) * turn.upper;
    pose.turned[joint + 1] = Inverse(turn.upper) * turn.lower;
}

void Motion::PoseLeg(Pose& pose, const Trunk& trunk, Side side, float frame) const
{
    const float s = Sign(side);
    const Stance* stance = feet.StanceAt(side, frame);
    Foot foot;
    if (stance)
        foot = feet.Standing(*stance, side, frame);
    else
        foot.ankle = feet.Swinging(side, frame);

    const LimbTurn leg = skeleton.LegTo(Hip(trunk, side), foot.ankle, trunk.hips * Vec{s * 0.12f, -1, 0});
    // A foot in the air is turned relative to the lower leg, so this has to wait until the leg is
    // solved.
    if (!stance) {
        const Keyed keyed = KeyedAt(Part(size_t(Part::LeftToe) + side), frame);
        const Vec toe = Mix(Vec{22, 4, 0}, keyed.value, keyed.weight);
        foot.turn = feet.SwingingTurn(leg.lower * TurnZ(s * toe.y) * TurnX(toe.x), side, frame);
    }
    const size_t joint = size_t(side == Left ? Joint::LeftThigh : Joint::RightThigh);
    // Each joint's turn is stored relative to its parent, and the code relies on thigh, knee and
    // foot following each other in Joint.
    pose.turned[joint] = Inverse(trunk.hips) * leg.upper;
    pose.turned[joint + 1] = Inverse(leg.upper) * leg.lower;
    pose.turned[joint + 2] = Inverse(leg.lower) * foot.turn;
}

} // namespace drevan::clips
