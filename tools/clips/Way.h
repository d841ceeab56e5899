#pragma once

#include "clips/Score.h"

namespace drevan::clips {

/// +1 for the side on which x grows.
inline float Sign(Side side) { return side == Left ? 1.0f : -1.0f; }

/// Where the root of a clip goes, where the body faces meanwhile, and where the ball is to be met. Frames may lie
/// between two whole ones; what lies before or behind the clip is like its end there.
class Way {
public:
    Way(const Score& score, const ClipPlan& plan);

    float End() const { return float(places.size() - 1); }
    Vec RootAt(float frame) const;
    float YawAt(float frame) const;
    Vec VelocityAt(float frame) const; // in m/s
    /// How far the ground has gone by, with all that stands on it: most people go farther than what they play.
    Vec GroundAt(float frame) const;
    GaitStyle StyleAt(float frame) const { return score.StyleAt(VelocityAt(frame).Length()); }
    /// Where the root goes as seen from the body: ahead (x) and to the right (y). Ahead for one who stands.
    Vec DirectionAt(float frame) const;
    /// The frame from which the root stays where it is.
    float Halt() const;
    Vec Ball() const { return ball; }

    /// From forward, outward (to that side) and up, as seen from the ground below the root, into the clip's frame.
    Vec FromRoot(Vec seen, Side side, float frame) const;
    Vec ToRoot(Vec place, Side side, float frame) const;
    /// The keys of a limb, with those that are seen from the ball turned into places seen from the root.
    std::vector<Key> LimbKeys(Part left, Side side) const;

private:
    void Run();
    void Shift();
    void PassGround();
    void PlaceBall();

    const Score& score;
    const ClipPlan& plan;
    std::vector<Vec> places; // by frame
    std::vector<float> yaws;
    std::vector<Vec> grounds;
    Vec ball;
};

} // namespace drevan::clips
