/*
 * Turns a clip's plan into a place and a yaw for each whole frame, then answers questions about
 * any moment by mixing the two nearest frames. The constructor's steps depend on their order: the
 * run fills the tables, the shift moves the places, the ground is measured from the shifted
 * places, and the ball is placed from the final position and speed. The clip's frame has ahead
 * along negative y and left along positive x, which explains the signs in the conversions.
 */
#include "clips/RootMotion.h"

#include "clips/Curve.h"

namespace drevan::clips {

// Only references are kept, so the movements and the plan must outlive this object.
RootMotion::RootMotion(const Movements& movements, const ClipPlan& plan) : movements(movements), plan(plan)
{
    FollowRun();
    ApplyShift();
    MoveGround();
    PlaceBall();
}

void RootMotion::FollowRun()
{
    const float end = float(plan.LastFrame());
    std::vector<std::pair<float, float>> paces{{0, plan.fromSpeed}};
    paces.insert(paces.end(), plan.paces.begin(), plan.paces.end());
    paces.emplace_back(end, plan.toSpeed);
    const float turnEnd = float(plan.turnEnd > 0 ? plan.turnEnd : plan.LastFrame());
    const auto velocityAt = [&](float frame) {
        const float turned = Smooth(frame, 2, turnEnd - 2);
        // Mixing the two velocities cuts the corner: a turn of 90 degrees at a steady 4 m/s drops
        // to about 2.8 m/s when half done. With paces given, direction and speed change
        // separately, so the speed is kept.
        if (plan.paces.empty()) // a sharp turn slows down by itself
            return Mix(Vec{0, -plan.fromSpeed, 0}, TurnZ(plan.turn) * Vec{0, -plan.toSpeed, 0}, turned);
        size_t next = 1;
        while (next + 1 < paces.size() && frame > paces[next].first)
            ++next;
        const auto& [from, fromSpeed] = paces[next - 1];
        const auto& [to, toSpeed] = paces[next];
        const float speed = Mix(fromSpeed, toSpeed, Smooth(frame, from + 1, to - 1));
        return TurnZ(plan.turn * turned) * Vec{0, -speed, 0};
    };

    // A ball is played before the body turns away from it.
    const bool ballFirst = plan.ball && plan.turn != 0 && plan.turnEnd == 0;
    // A ball at frame 20 holds the turn of the body back until frame 12; one at frame 5 leaves it
    // at frame 1.
    const float turnFrom = ballFirst ? std::max(1.0f, plan.ball->frame - 8.0f) : 1.0f;
    Vec place;
    for (float frame = 0; frame <= end; ++frame) {
        // The place is stored before the step is added, so the tables start at the origin and hold
        // LastFrame() + 1 entries. A frame is a hundredth of a second, and its step uses the
        // velocity in its middle.
        places.push_back(place);
        yaws.push_back(Mix(plan.face, plan.turn + plan.faceEnd, Smooth(frame, turnFrom, turnEnd * 0.9f)));
        place = place + velocityAt(frame + 0.5f) * 0.01f;
    }
}

void RootMotion::ApplyShift()
{
    const std::vector<Key>& keys = plan.keys[size_t(Part::Shift)];
    if (keys.empty()) return;
    for (size_t frame = 0; frame < places.size(); ++frame) {
        const Vec shift = ValueAt(keys, float(frame), End()).value;
        // The shift follows the axes of the clip's start; it doesn't turn with the run.
        places[frame] = places[frame] + Vec{Sign(plan.playing) * shift.y, -shift.x, shift.z};
    }
}

void RootMotion::MoveGround()
{
    groundOffsets.resize(places.size());
    // Most players cover more ground than their clips do. Keepers and referees cover exactly as much.
    if (plan.type == "deflect" || plan.type == "special") return;
    for (size_t frame = 1; frame < places.size(); ++frame) {
        const Vec step = Flat(places[frame] - places[frame - 1]);
        // At 6 m/s a step is 0.06 m. If the style's ground is 1.5, the offset grows by -0.03 m,
        // against the run, so the body gains 0.09 m on the ground.
        groundOffsets[frame] = groundOffsets[frame - 1] + step * (1 - movements.StyleAt(step.Length() * 100).ground);
    }
}

void RootMotion::PlaceBall()
{
    if (!plan.ball) return;
    const BallPlan& planned = *plan.ball;
    const float side = Sign(plan.playing);
    if (planned.fixed) {
        ball = {side * planned.fixed->y, -planned.fixed->x, planned.fixed->z};
        return;
    }
    const float speed = VelocityAt(float(planned.frame)).Length();
    // At 5 m/s the ball lies 0.74 m from the root unless the plan says otherwise.
    const float reach = planned.reach.value_or(0.34f + 0.08f * speed);
    ball = Flat(places[planned.frame]) + TurnZ(side * planned.angle) * Vec{0, -reach, planned.height};
}

Vec RootMotion::RootAt(float frame) const
{
    const float at = std::clamp(frame, 0.0f, End());
    // Stopping at the last but one entry keeps i + 1 inside the table: at End() the fraction is
    // simply 1. This needs at least two frames.
    const size_t i = std::min(size_t(at), places.size() - 2);
    return Mix(places[i], places[i + 1], at - float(i));
}

Vec RootMotion::GroundOffsetAt(float frame) const
{
    const float at = std::clamp(frame, 0.0f, End());
    const size_t i = std::min(size_t(at), groundOffsets.size() - 2);
    return Mix(groundOffsets[i], groundOffsets[i + 1], at - float(i));
}

float RootMotion::YawAt(float frame) const
{
    const float at = std::clamp(frame, 0.0f, End());
    const size_t i = std::min(size_t(at), yaws.size() - 2);
    return Mix(yaws[i], yaws[i + 1], at - float(i));
}

Vec RootMotion::VelocityAt(float frame) const
{
    const float from = std::clamp(frame - 0.5f, 0.0f, End() - 1);
    return Flat(RootAt(from + 1) - RootAt(from)) * 100;
}

Vec RootMotion::DirectionAt(float frame) const
{
    const Vec velocity = VelocityAt(frame);
    const Vec local = TurnZ(-YawAt(frame)) * velocity.Normalized();
    // Below 3 m/s the direction is blended with straight ahead, so that a tiny drift of a standing
    // body doesn't count as a full sideways run.
    return Mix(Vec{1, 0, 0}, Vec{-local.y, -local.x, 0}, Smooth(velocity.Length(), 0, 3));
}

float RootMotion::StopFrame() const
{
    // Goes back from the end while the root is within 2 cm and 4 degrees of its final state. A
    // clip that moves to the end gives its last frame.
    size_t frame = places.size() - 1;
    while (frame > 0 && Flat(places[frame - 1] - places.back()).Length() < 0.02f &&
           std::abs(yaws[frame - 1] - yaws.back()) < 4)
        --frame;
    return float(frame);
}

Vec RootMotion::FromRoot(Vec local, Side side, float frame) const
{
    return Flat(RootAt(frame)) + TurnZ(YawAt(frame)) * Vec{Sign(side) * local.y, -local.x, local.z};
}

Vec RootMotion::ToRoot(Vec place, Side side, float frame) const
{
    const Vec local = TurnZ(-YawAt(frame)) * (place - Flat(RootAt(frame)));
    return {-local.y, Sign(side) * local.x, local.z};
}

std::vector<Key> RootMotion::LimbKeys(Part left, Side side) const
{
    // Adding the side works because each left part in Part is directly followed by its right one.
    // The keys are copied, and those from the ball are converted at their own frame, since the
    // root moves on while the ball's place is fixed.
    std::vector<Key> keys = plan.keys[size_t(left) + side];
    for (Key& key : keys)
        if (key.fromBall) key.value = key.value + ToRoot(ball, side, key.frame);
    return keys;
}

} // namespace drevan::clips
