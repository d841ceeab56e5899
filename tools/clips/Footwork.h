#pragma once

#include "clips/RootMotion.h"

#include <functional>

namespace drevan::clips {

/// A foot on the ground.
struct Stance {
    float from;
    float to;
    Vec position; // of the ankle, while the foot is flat on the ground
    float yaw;
};

struct Foot {
    Vec ankle;
    Quat turn;
    bool reaches = true; // the leg reaches the ground
};

/// Plans where the feet stand during a clip, and how they get from one place to the next.
class Footwork {
public:
    using HipAt = std::function<Vec(Side side, float frame)>;

    Footwork(const ClipPlan& plan, const RootMotion& rootMotion, float legLength, HipAt hipAt);

    const std::vector<Stance>& Stances(Side side) const { return stances[side]; }
    /// Returns where the foot stands, or null while it is in the air.
    const Stance* StanceAt(Side side, float frame) const;
    /// Returns how a standing foot is placed and turned as it rolls over the ground.
    Foot Standing(const Stance& stance, Side side, float frame) const;
    /// Returns the position of the ankle while the foot is in the air.
    Vec Swinging(Side side, float frame) const;
    /// Returns the turn of a foot in the air, which is `free` except near the ground.
    Quat SwingingTurn(Quat free, Side side, float frame) const;

private:
    /// A point through which a foot swings. Its position is relative to the root.
    struct SwingPoint {
        float frame;
        Vec position;
        std::optional<Vec> velocity{}; // per frame
    };
    using Swing = std::vector<SwingPoint>;

    void PlanStances();
    void AddStance(Side side, float centre, float from, float to);
    void Lift(Side side, float from, float to);
    void StandWithinReach(Side side);
    Swing PlanSwing(Side side, size_t next) const;
    void AddRun(Swing& swing, Side side, size_t next, float from, float to) const;
    SwingPoint Passing(Side side, float frame) const;
    SwingPoint Touching(const Stance& stance, Side side, float frame, float inside) const;

    Stance StanceFor(Side side, float centre, float from, float to) const;
    /// Converts a foot's position in a run (ahead, outward, up) to one relative to the root.
    Vec FromRun(Vec foot, Side side, float frame) const;
    /// Returns the index of the first stance that isn't over.
    size_t NextStance(Side side, float frame) const;

    const ClipPlan& plan;
    const RootMotion& rootMotion;
    float legLength;
    HipAt hipAt;
    std::vector<Stance> stances[2];
    std::vector<Swing> swings[2]; // one before each stance, and one after the last
};

} // namespace drevan::clips
