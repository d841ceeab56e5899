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

/// What a piece of the surface belongs to. The names are used in body.txt.
enum class Region { Skin, Shirt, Shorts, Socks, Boots, Gloves };
inline constexpr std::string_view kRegionNames[] = {"skin", "shirt", "shorts", "socks", "boots", "gloves"};

/// A rounded solid between two points with a radius at each, stretched to the side and in depth. Its places are in the
/// space of a joint.
struct Shape {
    engine::JointPose frame;
    Vec from, to;
    float fromRadius, toRadius;
    Vec stretch{1, 1, 1};
    float blend = 0;       ///< how softly it joins the shapes before it
    bool isFlat = false;   ///< ends square at `to`
    bool isCarved = false; ///< cut out of the shapes before it

    /// Returns the distance to the surface, below 0 inside. It is only accurate near the surface.
    float Distance(Vec point) const;
    /// Returns how far a point lies beyond the square end, if it is near that end.
    float BeyondEnd(Vec point) const;
    /// A sphere that contains the shape.
    Vec centre;
    float reach;
};

struct Plane {
    Vec point, inward;
    float Outside(Vec p) const { return -Dot(p - point, inward); }
};

/// All connected shapes of one region: a garment, a sock, or the skin.
struct Solid {
    Region region;
    float side; ///< 1 for the left, -1 for the right, 0 for both
    std::vector<Shape> shapes;
    std::vector<Plane> cuts; ///< where the solid ends

    float Distance(Vec point) const;
    /// Returns the surface normal at a point, from distances measured `reach` away on all sides.
    Vec Outward(Vec point, float reach) const;
    /// Returns how far a point lies beyond the garment's openings; below 0 if it is inside.
    float BeyondOpenings(Vec point) const;
};

/// A person made of shapes, in the pose in which the mesh is made: y up, z forward, x to the left, in metres.
struct Body {
    /// Reads a body. Logs an error and returns nothing if the text has a mistake. Girth widens everything except head,
    /// hands and boots.
    static std::optional<Body> Read(std::string_view text, const HumanoidRig& rig, float girth, bool isKeeper);

    const engine::JointPose& At(Joint joint) const { return pose[size_t(joint)]; }
    /// Returns the point in the joint's space.
    Vec In(Joint joint, Vec point) const { return Inverse(At(joint).rotation) * (point - At(joint).position); }
    /// Returns the distance to the nearest solid.
    float Distance(Vec point) const;
    /// Returns how far a point of the head lies above the hairline.
    float AboveHairline(Vec point) const;
    /// Returns how far the hair stands off the head at a point.
    float HairAt(Vec point) const;

    engine::FigurePose pose;
    std::vector<Solid> solids;
    std::vector<Vec> hairline; ///< in the neck's space, from back to front
    /// The thickness of hair.
    struct Hair {
        float sides = 0, top = 0, front = 0;
    };
    Hair hair;                         ///< of this body
    std::map<std::string, Hair> hairs; ///< all kinds of hair, by name
    bool isKeeper = false;
};

} // namespace drevan::bodies
