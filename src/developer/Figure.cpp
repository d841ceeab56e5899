/*
 * Builds a person from tapered solids, each fixed to one joint of a pose. Two tables describe the
 * parts in joint coordinates, and AddFigure walks through them: trunk parts are added once, limbs
 * twice, the second time mirrored and at the matching right joint. AddPart moves each part into
 * the space of the pose and picks its colour.
 */
#include "developer/Figure.h"

#include "stage/MeshBuilder.h"

namespace drevan {

using stage::MeshBuilder;

using engine::Joint;
using engine::JointPose;
using engine::Vector3;

namespace {

/// A solid part of the body, in metres and in the local coordinates of its joint.
struct Part {
    // For a limb this is the left joint. AddFigure derives the right one from it.
    Joint joint;
    Vector3 from;
    Vector3 to;
    // Measured along x, or along y for a part that runs across the body.
    float halfWidth;
    // Measured along z, or along y for a part that points forwards or backwards, such as a boot.
    float halfDepth;
    float taper; ///< thickness at `to`, relative to that at `from`
    // A pointer to a member, so that the tables can be constant while each figure brings its own
    // colours.
    engine::Colour FigureColours::*colour;
};

constexpr Part kTrunk[] = {
    {Joint::Body, {-0.05f, 0.03f, 0}, {0.05f, 0.03f, 0}, 0.11f, 0.12f, 1, &FigureColours::shorts},
    {Joint::Middle, {0, -0.02f, 0}, {0, 0.10f, 0}, 0.145f, 0.105f, 1.08f, &FigureColours::shirt},
    {Joint::Spine, {0, 0.04f, 0}, {0, 0.17f, 0}, 0.165f, 0.115f, 0.95f, &FigureColours::shirt},
    {Joint::Neck, {0, -0.03f, 0}, {0, 0.06f, 0}, 0.055f, 0.055f, 1, &FigureColours::skin},
    {Joint::Neck, {0, 0.13f, -0.01f}, {0, 0.19f, -0.01f}, 0.075f, 0.09f, 1, &FigureColours::skin},
    {Joint::Neck, {0, 0.18f, 0.015f}, {0, 0.205f, 0.015f}, 0.082f, 0.092f, 1, &FigureColours::hair},
    {Joint::Neck, {0, 0.13f, -0.10f}, {0, 0.145f, -0.10f}, 0.014f, 0.02f, 1, &FigureColours::skin},
};

// Limbs of the left side. Those of the right side are mirrored in x.
constexpr Part kLimbs[] = {
    {Joint::LeftShoulder, {0, 0, 0}, {0, -0.15f, 0}, 0.062f, 0.066f, 0.9f, &FigureColours::shirt},
    {Joint::LeftShoulder, {0, -0.1f, 0}, {0, -0.27f, 0}, 0.047f, 0.05f, 0.85f, &FigureColours::skin},
    {Joint::LeftElbow, {0, 0, 0}, {0, -0.23f, 0}, 0.043f, 0.043f, 0.7f, &FigureColours::skin},
    {Joint::LeftElbow, {0, -0.27f, 0}, {0, -0.32f, 0}, 0.025f, 0.042f, 0.9f, &FigureColours::skin},
    {Joint::LeftThigh, {0, -0.02f, 0}, {0, -0.27f, 0}, 0.1f, 0.105f, 0.95f, &FigureColours::shorts},
    {Joint::LeftThigh, {0, -0.2f, 0}, {0, -0.43f, 0}, 0.075f, 0.08f, 0.78f, &FigureColours::skin},
    {Joint::LeftKnee, {0, 0, 0}, {0, -0.12f, 0}, 0.057f, 0.062f, 1, &FigureColours::skin},
    {Joint::LeftKnee, {0, -0.09f, 0}, {0, -0.40f, 0}, 0.057f, 0.064f, 0.7f, &FigureColours::socks},
    {Joint::LeftAnkle, {0, -0.035f, 0.045f}, {0, -0.045f, -0.16f}, 0.045f, 0.042f, 0.85f, &FigureColours::boots},
};

// `mirror` is 1 for a part as listed and -1 for its counterpart on the other side of the body. It
// flips x before the joint's rotation is applied, so it acts in the local space of the joint.
void AddPart(MeshBuilder& solids, const Part& part, const JointPose& joint, float mirror, const FigureColours& colours)
{
    const auto place = [&](Vector3 v) { return joint.position + joint.rotation * Vector3{v.x * mirror, v.y, v.z}; };
    const Vector3 along = part.to - part.from;
    // A boot runs 0.01 m down but 0.205 m along z, so it isn't upright, and its depth is measured
    // along y. A thigh runs along y alone, so its depth is along z.
    const bool upright = along.y * along.y > along.x * along.x + along.z * along.z;
    const bool across = along.x != 0;
    const Vector3 side = across ? Vector3{0, 1, 0} : Vector3{1, 0, 0};
    const Vector3 depth = upright || across ? Vector3{0, 0, 1} : Vector3{0, 1, 0};
    // The builder keeps the current colour, so it has to be set before the solid is added.
    solids.colour = colours.*part.colour;
    solids.AddSolid(place(part.from), place(part.to), joint.rotation * side * part.halfWidth,
                    joint.rotation * depth * part.halfDepth, part.taper);
}

} // namespace

void AddFigure(MeshBuilder& solids, const engine::FigurePose& pose, const FigureColours& colours)
{
    for (const Part& part : kTrunk)
        AddPart(solids, part, pose[size_t(part.joint)], 1, colours);
    // This relies on the right joints following in the same order as the left ones, all at the
    // same distance in the enumeration.
    constexpr size_t kToRight = size_t(Joint::RightShoulder) - size_t(Joint::LeftShoulder);
    for (const Part& part : kLimbs) {
        AddPart(solids, part, pose[size_t(part.joint)], 1, colours);
        AddPart(solids, part, pose[size_t(part.joint) + kToRight], -1, colours);
    }
}

} // namespace drevan
