#pragma once

#include "clips/Curve.h"
#include "clips/Footwork.h"

namespace drevan::clips {

/// Computes the movement of one clip: the trunk follows the root, the legs reach for the feet, the arms swing, and the
/// keys of its plan take over where there are any.
class Motion {
public:
    Motion(const Movements& movements, const ClipPlan& plan, const Skeleton& skeleton);
    Motion(const Motion&) = delete;
    Motion& operator=(const Motion&) = delete;

    /// Returns a pose for each frame.
    std::vector<Pose> Poses() const;
    int FrameCount() const { return plan.LastFrame() + 1; }
    const std::vector<Stance>& Stances(Side side) const { return feet.Stances(side); }
    /// Returns where the ball is at the contact frame. Only for clips with a ball.
    Vec BallPlace() const { return rootMotion.Ball(); }

private:
    struct Trunk {
        Vec root;
        Quat hips;
        Quat spine; // of each of the two joints between hips and chest
        Quat chest; // in the clip's frame
        Vec chestPlace;
    };
    Pose At(int frame) const;
    void LimitSpeed(std::vector<Pose>& poses, Joint joint) const;
    /// Returns how far the right leg is ahead of the left one, from -1 to 1.
    float Stride(float frame) const;
    Keyed KeyedAt(Part part, float frame) const { return ValueAt(plan.keys[size_t(part)], frame, rootMotion.End()); }
    Trunk TrunkAt(float frame) const;
    Vec Hip(const Trunk& trunk, Side side) const;
    Quat Neck(const Trunk& trunk, float frame) const;
    void PoseArm(Pose& pose, const Trunk& trunk, Side side, float frame) const;
    void PoseLeg(Pose& pose, const Trunk& trunk, Side side, float frame) const;

    const ClipPlan& plan;
    const Skeleton& skeleton;
    const RootMotion rootMotion;
    const std::vector<Key> handKeys[2];
    const Footwork feet;
};

} // namespace drevan::clips
