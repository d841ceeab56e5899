#pragma once

#include "engine/Figure.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace drevan {
class HumanoidRig;
}

namespace drevan::bodies {

using engine::Joint;
using Vec = engine::Vector3;

/// What a piece of the surface belongs to; the names stand in body.txt.
enum class Region { Skin, Shirt, Shorts, Socks, Boots, Gloves };
inline constexpr std::string_view kRegionNames[] = {"skin", "shirt", "shorts", "socks", "boots", "gloves"};

/// A rounded solid between two points with a radius at each, stretched to the side and in depth. It is measured in the
/// frame of a joint.
struct Shape {
    engine::JointPose frame;
    Vec from, to;
    float fromRadius, toRadius;
    Vec stretch{1, 1, 1};
    float blend = 0;       ///< how softly it joins those before it
    bool isFlat = false;   ///< ends square at `to`
    bool isCarved = false; ///< taken away from those before it

    /// Below 0 inside; true to scale near the surface.
    float Distance(Vec point) const;
    /// How far a point lies beyond the square end, if it is near that.
    float BeyondEnd(Vec point) const;
    /// A ball that holds it.
    Vec centre;
    float reach;
};

struct Plane {
    Vec point, inward;
    float Outside(Vec p) const { return -Dot(p - point, inward); }
};

/// All shapes of one region that hang together: a garment, a sock, or the skin.
struct Solid {
    Region region;
    float side; ///< 1 for the left, -1 for the right, 0 for what is on both
    std::vector<Shape> shapes;
    std::vector<Plane> cuts; ///< where it ends

    float Distance(Vec point) const;
    /// Where its distance grows, measured over that way to both sides.
    Vec Outward(Vec point, float way) const;
    /// How far a point lies beyond the garment's openings; below 0 within.
    float BeyondOpenings(Vec point) const;
};

/// A person made of shapes, in the pose in which the mesh is made: y up, z forward, x to the left, in metres.
struct Body {
    /// Nothing, with an error line, when the text isn't whole. Girth widens everything but head, hands and boots.
    static std::optional<Body> Read(std::string_view text, const HumanoidRig& rig, float girth, bool isKeeper);

    const engine::JointPose& At(Joint joint) const { return pose[size_t(joint)]; }
    /// The point as the joint's frame has it.
    Vec In(Joint joint, Vec point) const { return Inverse(At(joint).rotation) * (point - At(joint).position); }
    /// To all that there is.
    float Distance(Vec point) const;
    /// How far a point of the head lies above the line where the hair begins.
    float AboveHairline(Vec point) const;
    /// How far the hair stands off the head here.
    float HairAt(Vec point) const;

    engine::FigurePose pose;
    std::vector<Solid> solids;
    std::vector<Vec> hairline; ///< in the frame of the neck, from back to front
    /// How thick hair is.
    struct Hair {
        float sides = 0, top = 0, front = 0;
    };
    Hair hair;                         ///< that it has
    std::map<std::string, Hair> hairs; ///< all that there are, by their names
    bool isKeeper = false;
};

} // namespace drevan::bodies
