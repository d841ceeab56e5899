#pragma once

#include "clips/Score.h"

namespace drevan::clips {

/// A foot on the ground.
struct Stance {
    float from;
    float to;
    Vec place; // of the ankle while the foot is flat
    float yaw;
};

/// Plays one clip of the score: the way of the root first, then where the feet stand on it, then the pose of each
/// frame, with the legs reaching for their feet.
class Motion {
public:
    Motion(const Score& score, const ClipPlan& plan, const Skeleton& skeleton);

    Pose At(int frame) const;
    int FrameCount() const { return plan.LastFrame() + 1; }
    const std::vector<Stance>& Stances(Side side) const { return stances[side]; }
    /// Where the ball is at the contact frame; only for clips with a ball.
    Vec BallPlace() const { return ballPlace; }

private:
    struct Trunk {
        Vec root;
        Quat hips;
        Quat middle;
        Quat chest; // against the middle
        Quat chestWorld;
        Vec chestPlace;
    };
    /// A point through which a foot swings, seen from the root.
    struct SwingPoint {
        float frame;
        Vec place;
        std::optional<Vec> velocity; // a frame
    };

    void PlanWay();
    void PlaceBall();
    void PlanStances();
    void PlanSwings(Side side);
    void Lift(Side side, int from, int to);
    Vec FootPlace(Side side, float frame) const;

    float StepPhase(float frame) const;
    Vec Keyed(Part part, float frame, float& weight) const;
    Trunk TrunkAt(float frame) const;
    Quat Neck(const Trunk& trunk, float frame) const;
    void PoseArm(Pose& pose, const Trunk& trunk, Side side, float frame) const;
    void PoseLeg(Pose& pose, const Trunk& trunk, Side side, float frame) const;

    Vec RootAt(float frame) const;
    float YawAt(float frame) const;
    Vec VelocityAt(float frame) const;
    GaitStyle StyleAt(float frame) const { return score.StyleAt(Length(VelocityAt(frame))); }
    /// From forward, outward (to that side) and up, as seen from the root, into the clip's frame, and back.
    Vec FromRoot(Vec seen, Side side, float frame) const;
    Vec ToRoot(Vec place, Side side, float frame) const;
    /// +1 for the side on which x grows.
    static float Sign(Side side) { return side == Left ? 1.0f : -1.0f; }

    const Score& score;
    const ClipPlan& plan;
    const Skeleton& skeleton;
    std::vector<Vec> way;
    std::vector<float> yaws;
    Vec ballPlace;
    std::vector<Stance> stances[2];
    std::vector<std::vector<SwingPoint>> swings[2]; // one before each stance and one behind the last
};

} // namespace drevan::clips
