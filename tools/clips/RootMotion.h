#pragma once

#include "clips/Movements.h"

namespace drevan::clips {

/// Returns +1 for the side on which x grows, and -1 for the other.
inline float Sign(Side side) { return side == Left ? 1.0f : -1.0f; }

/// The movement of a clip's root over the ground, the direction in which the body faces, and the place where the ball
/// is played. Frames may be fractions; frames outside the clip are like its first or last one.
class RootMotion {
public:
    RootMotion(const Movements& movements, const ClipPlan& plan);

    float End() const { return float(places.size() - 1); }
    Vec RootAt(float frame) const;
    float YawAt(float frame) const;
    Vec VelocityAt(float frame) const; // in m/s
    /// Returns how far the ground has moved, with everything on it. It moves because most players cover more ground
    /// than their clips do.
    Vec GroundOffsetAt(float frame) const;
    GaitStyle StyleAt(float frame) const { return movements.StyleAt(VelocityAt(frame).Length()); }
    /// Returns the direction of movement as seen from the body: ahead (x) and to the right (y); straight ahead if the
    /// body stands still.
    Vec DirectionAt(float frame) const;
    /// Returns the frame from which the root stays in place.
    float StopFrame() const;
    Vec Ball() const { return ball; }

    /// Converts a place relative to the ground below the root (forward, outward on that side, up) to the clip's frame.
    Vec FromRoot(Vec local, Side side, float frame) const;
    /// Does the reverse of FromRoot.
    Vec ToRoot(Vec place, Side side, float frame) const;
    /// Returns the keys of a limb. Places relative to the ball are converted to places relative to the root.
    std::vector<Key> LimbKeys(Part left, Side side) const;

private:
    void FollowRun();
    void ApplyShift();
    void MoveGround();
    void PlaceBall();

    const Movements& movements;
    const ClipPlan& plan;
    std::vector<Vec> places; // by frame
    std::vector<float> yaws;
    std::vector<Vec> groundOffsets;
    Vec ball;
};

} // namespace drevan::clips
