/*
 * Builds a body from a text description and measures how far points are from its surface.
 * Body::Read creates the empty solids, and Reader fills them in three passes over the lines:
 * settings, then skin, then other shapes and cuts. The joints are placed after the first pass,
 * because each shape keeps a copy of its joint's frame. Afterwards Shape::Distance measures one
 * shape, Solid::Distance joins the shapes of a solid in the order they were added, and
 * Body::Distance takes the nearest solid. Distances are below 0 inside.
 */
#include "bodies/Body.h"

#include "animation/EffectAttachPoint.h"
#include "animation/HumanoidRig.h"
#include "engine/Log.h"
#include "engine/Text.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace drevan::bodies {

namespace {

using engine::JointPose;
using engine::Quaternion;

constexpr float kMillimetre = 0.001f;

Vec Multiply(Vec a, Vec b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }

/// The joints of arms and legs come in pairs; those of the trunk have no side.
bool IsLimb(Joint joint) { return joint >= Joint::LeftShoulder; }
// Left and right joints are the same number of places apart in the enum. The joint passed in has
// to be a left one or one of the trunk, because a right one would be moved past its pair.
Joint OnSide(Joint joint, float side)
{
    constexpr int kToRight = int(Joint::RightShoulder) - int(Joint::LeftShoulder);
    return side < 0 && IsLimb(joint) ? Joint(int(joint) + kToRight) : joint;
}

/// Reads body.txt.
class Reader {
public:
    Reader(Body& body, const HumanoidRig& rig, float girth) : body(body), rig(rig), girth(girth) {}

    bool Read(std::string_view text);

private:
    struct Line {
        int number;
        std::string word; ///< the first word
        std::string rest;
    };
    static std::vector<Line> Split(std::string_view text);

    void ReadPose(std::istream& line);
    void PlaceJoints();
    void ReadGrow(std::istream& line);
    void ReadHairline(std::istream& line);
    void ReadHair(std::istream& line);
    void ReadCut(std::istream& line);
    void ReadShape(std::string_view region, std::istream& line);
    void Add(Region region, Shape shape, float side);

    static Joint TakeJoint(std::istream& line);
    static Vec TakePoint(std::istream& line);

    Body& body;
    const HumanoidRig& rig;
    const float girth;
    // The turn of each joint relative to its parent, set by the "pose" lines and used up by
    // PlaceJoints.
    std::array<Quaternion, size_t(Joint::Count)> turned;
    // How much thicker than the skin a garment is, in metres by region; 0 without a "grow" line.
    float grow[std::size(kRegionNames)] = {};
};

std::vector<Reader::Line> Reader::Split(std::string_view text)
{
    std::vector<Line> lines;
    engine::TextFields fields(text, '\n');
    int number = 0;
    for (std::string_view field; fields.Next(field);) {
        std::istringstream line{std::string(field.substr(0, field.find('#')))};
        Line& read = lines.emplace_back(Line{++number, "", ""});
        line >> read.word;
        std::getline(line, read.rest);
    }
    // Lines without a word go only after the numbering, so that lines with nothing but a comment
    // still count in the number that an error shows.
    std::erase_if(lines, [](const Line& line) { return line.word.empty(); });
    return lines;
}

bool Reader::Read(std::string_view text)
{
    // Settings are read first and shapes of the skin next, because other lines need them, whatever the order in the
    // file.
    const auto isSetting = [](std::string_view word) {
        return word == "pose" || word == "grow" || word == "hairline" || word == "hair";
    };
    const std::vector<Line> lines = Split(text);
    for (int pass = 0; pass < 3; ++pass) {
        if (pass == 1) PlaceJoints();
        for (const auto& [number, word, rest] : lines) {
            std::istringstream line(rest);
            std::string_view first = word;
            std::string region;
            if (word == "field" || word == "keeper") { // a line for outfield players or goalkeepers only
                // Lines for the other kind of player are skipped before their content is parsed,
                // so a mistake in them only shows when that kind is read.
                if ((word == "keeper") != body.isKeeper) continue;
                line >> region;
                first = region;
            }
            // Cuts, garments and unknown words all end up in the last pass, where ReadShape fails
            // on a name that isn't a region.
            const int itsPass = isSetting(first) ? 0 : first == "skin" ? 1 : 2;
            if (itsPass != pass) continue;
            if (first == "pose")
                ReadPose(line);
            else if (first == "grow")
                ReadGrow(line);
            else if (first == "hairline")
                ReadHairline(line);
            else if (first == "hair")
                ReadHair(line);
            else if (first == "cut")
                ReadCut(line);
            else
                ReadShape(first, line);
            if (!line.fail()) continue;
            engine::Log::Error("The description of the body has an error in line {}", number);
            return false;
        }
    }
    return true;
}

// An unknown name sets the failbit but still gives a valid joint, so callers can go on and index
// with it. Read checks the stream once after each line and rejects it there.
Joint Reader::TakeJoint(std::istream& line)
{
    std::string name;
    line >> name;
    const auto joint = std::ranges::find(kBoneNames, name);
    if (joint == kBoneNames.end()) line.setstate(std::ios::failbit);
    return joint == kBoneNames.end() ? Joint::Body : Joint(joint - kBoneNames.begin());
}

Vec Reader::TakePoint(std::istream& line)
{
    Vec point;
    line >> point.x >> point.y >> point.z;
    return point * kMillimetre;
}

void Reader::ReadPose(std::istream& line)
{
    const Joint joint = TakeJoint(line);
    float aboutX = 0, aboutZ = 0;
    line >> aboutX >> aboutZ;
    // A limb is described once, for the left. The right one gets the same turn about x and the
    // opposite turn about z, which mirrors it. The turn about x is applied first.
    for (const float side : {1.0f, -1.0f})
        turned[size_t(OnSide(joint, side))] =
            Quaternion::FromAngleAxis(side * aboutZ, {0, 0, 1}) * Quaternion::FromAngleAxis(aboutX, {1, 0, 0});
}

void Reader::PlaceJoints()
{
    for (size_t i = 0; i < body.pose.size(); ++i) {
        const BodyPartRef& node = *rig.GetNodeInfo(kBoneNames[i]);
        // A parent has to come before its children in kBoneNames, because its finished pose is
        // read here. The rig's parent numbers also have to count in that same order.
        const JointPose above = node.parent < 0 ? JointPose() : body.pose[size_t(node.parent)];
        body.pose[i] = {above.position + above.rotation * node.localPosition.ToEngineVector(),
                        above.rotation * turned[i]};
    }
}

void Reader::ReadGrow(std::istream& line)
{
    std::string name;
    float millimetres = 0;
    line >> name >> millimetres;
    const auto region = std::ranges::find(kRegionNames, name);
    if (region == std::end(kRegionNames)) return line.setstate(std::ios::failbit);
    grow[region - kRegionNames] = millimetres * kMillimetre;
}

void Reader::ReadHairline(std::istream& line)
{
    for (Vec point; line >> point.z >> point.y;)
        body.hairline.push_back(point * kMillimetre);
    // Running out of numbers is the normal end of this loop, so its failure is cleared. A word
    // that isn't a number stops the stream before its end, and the failure stays for Read to
    // report.
    if (line.eof()) line.clear();
}

void Reader::ReadHair(std::istream& line)
{
    std::string name;
    line >> name;
    Body::Hair& hair = body.hairs[name];
    for (float* thickness : {&hair.sides, &hair.top, &hair.front}) {
        line >> *thickness;
        *thickness *= kMillimetre;
    }
    // HairAt only looks at body.hair, which gets the kind called "short" here. The other kinds are
    // kept in body.hairs under their names.
    if (name == "short") body.hair = hair;
}

// Adds a plane to each solid of the region, in the space of the body rather than of the joint.
// With a limb's joint, a solid for both sides gets two mirrored planes, such as one for each
// sleeve, while one of a pair gets only the plane of its own side.
void Reader::ReadCut(std::istream& line)
{
    std::string region;
    line >> region;
    const Joint joint = TakeJoint(line);
    const Vec point = TakePoint(line);
    const Vec inward = TakePoint(line).Normalized();
    for (const float side : {1.0f, -1.0f})
        for (Solid& solid : body.solids) {
            if (kRegionNames[size_t(solid.region)] != region || solid.side == -side) continue;
            // A joint of the trunk has no mirrored partner, so one round is enough for it.
            if (side < 0 && !IsLimb(joint)) continue;
            const JointPose& frame = body.At(OnSide(joint, side));
            const Vec mirror{side, 1, 1};
            solid.cuts.push_back(
                {frame.position + frame.rotation * Multiply(point, mirror), frame.rotation * Multiply(inward, mirror)});
        }
}

// Places one described shape on the left and, mirrored, on the right. If the last word names
// garments, each of them gets a thicker copy of the shape as well.
void Reader::ReadShape(std::string_view name, std::istream& line)
{
    const auto own = std::ranges::find(kRegionNames, name);
    const Joint joint = TakeJoint(line);
    Shape shape;
    shape.from = TakePoint(line);
    shape.to = TakePoint(line);
    std::string more;
    // The last word can't be left out, because reading past the end makes the line fail. Words
    // without a meaning here are ignored further down.
    line >> shape.fromRadius >> shape.toRadius >> shape.stretch.x >> shape.stretch.z >> shape.blend >> more;
    if (own == std::end(kRegionNames)) return line.setstate(std::ios::failbit);
    shape.isFlat = more == "flat";
    shape.isCarved = more == "carve";

    // The hand belongs to the elbow's joint and is told from the forearm by its place: a shape
    // that starts at y = -300 mm keeps its size, and one that starts at -200 mm is widened by the
    // girth.
    const bool isHand = joint == Joint::LeftElbow && shape.from.y < -0.28f;
    const float wider = joint == Joint::Neck || name == "boots" || isHand ? 1 : girth;
    shape.from = Multiply(shape.from, {wider, 1, wider});
    shape.to = Multiply(shape.to, {wider, 1, wider});
    shape.fromRadius *= wider * kMillimetre;
    shape.toRadius *= wider * kMillimetre;
    shape.blend *= kMillimetre;

    // A trunk shape with x = 0 at both ends is its own mirror image. Adding it twice would blend
    // it with itself, and a blend of 20 mm would then swell the surface by 5 mm.
    const bool isEven = !IsLimb(joint) && shape.from.x == -shape.to.x;
    for (const float side : {1.0f, -1.0f}) {
        if (side < 0 && isEven) break;
        Shape placed = shape;
        placed.frame = body.At(OnSide(joint, side));
        placed.from.x *= side;
        placed.to.x *= side;
        Add(Region(own - kRegionNames), placed, side);
        engine::TextFields covers(more); // the garments that lie over the skin here
        for (std::string_view cover; covers.Next(cover);) {
            const auto region = std::ranges::find(kRegionNames, cover);
            if (region == std::end(kRegionNames)) continue;
            Shape covering = placed;
            // With 50 mm of skin and a "grow" of 8 mm, the garment's radius is 58 mm. As skin is
            // read before the garments' own lines, these copies come first in the garment, and its
            // own shapes blend with them or carve them.
            covering.fromRadius += grow[region - kRegionNames];
            covering.toRadius += grow[region - kRegionNames];
            Add(Region(region - kRegionNames), covering, side);
        }
    }
}

// Adds the shape to the solids of its region, except those of the opposite side. A shape that
// finds no solid is dropped, as happens to gloves on an outfield player.
void Reader::Add(Region region, Shape shape, float side)
{
    shape.centre = shape.frame.position + shape.frame.rotation * ((shape.from + shape.to) * 0.5f);
    // Half the length plus the widest radius: 300 mm long with radii of 50 and 40 mm and a stretch
    // of 1.2 gives 150 + 60 = 210 mm. Solid::Distance uses this sphere to skip shapes, so it
    // mustn't be too small.
    shape.reach = (shape.from - shape.to).Length() / 2 +
                  std::max(shape.fromRadius, shape.toRadius) * std::max({1.0f, shape.stretch.x, shape.stretch.z});
    for (Solid& solid : body.solids) {
        if (solid.region != region || solid.side == -side) continue;
        solid.shapes.push_back(shape);
        if (solid.shapes.size() == 1) solid.shapes[0].blend = 0;
    }
}

} // namespace

float Shape::Distance(Vec point) const
{
    const Vec local = Inverse(frame.rotation) * (point - frame.position);
    const Vec along = to - from;
    // This is the squared length. If both points are the same, `part` stays 0 and the shape is a
    // ball with fromRadius.
    const float length = Dot(along, along);
    const float part = length > 0 ? Dot(local - from, along) / length : 0;
    const float nearest = std::clamp(part, 0.0f, 1.0f);
    const float radius = std::lerp(fromRadius, toRadius, nearest);
    const Vec away = local - (from + along * nearest);
    const Vec size = stretch * radius;
    const Vec inBall{away.x / size.x, away.y / size.y, away.z / size.z};
    const Vec slope{inBall.x / size.x, inBall.y / size.y, inBall.z / size.z};
    const float steepness = slope.Length();
    // Dividing by the slope turns the ball's measure back into metres, approximately if stretched.
    // Without stretch, a radius of 0.1 and a point 0.15 from the axis give 1.5 * 0.5 / 15 = 0.05.
    // On the axis itself the slope is 0, so the smallest half-width is used instead.
    const float distance = steepness > 1e-6f ? inBall.Length() * (inBall.Length() - 1) / steepness
                                             : -radius * std::min({1.0f, stretch.x, stretch.z});
    // `part` isn't clamped here, so it goes on past 1 beyond the end: 1.1 on a shape 0.3 m long is
    // 0.03 m outside. The larger distance wins, which cuts the round end off square.
    return isFlat ? std::max(distance, (part - 1) * std::sqrt(length)) : distance;
}

float Shape::BeyondEnd(Vec point) const
{
    const Vec local = Inverse(frame.rotation) * (point - frame.position);
    const Vec along = to - from;
    const float length = Dot(along, along);
    Vec across = local - to;
    across = across - along * (Dot(across, along) / length);
    // Undoes the stretch and allows 12 percent more than the end's radius. A point farther to the
    // side gets -1, so that this opening doesn't count for it.
    const bool isNear = Vec{across.x / stretch.x, across.y, across.z / stretch.z}.Length() < toRadius * 1.12f;
    return isNear ? (Dot(local - from, along) / length - 1) * std::sqrt(length) : -1;
}

float Solid::Distance(Vec point) const
{
    float all = 1000;
    for (const Shape& shape : shapes) {
        const float least = (point - shape.centre).Length() - shape.reach;
        // A shape whose sphere is farther away than the result plus the blend can't change the
        // result. For a carved shape the signs are turned round.
        if (least > (shape.isCarved ? shape.blend - all : all + shape.blend)) continue; // too far away to matter
        const float one = shape.isCarved ? -shape.Distance(point) : shape.Distance(point);
        // `near` is 1 where both surfaces are equally far and 0 once they differ by the blend or
        // more. Distances of 0.01 and 0.02 with a blend of 0.02 give 0.5, so 0.00125 is taken off
        // the smaller one, which fills the crease.
        const float near = shape.blend > 0 ? std::max(shape.blend - std::abs(all - one), 0.0f) / shape.blend : 0;
        const float round = near * near * shape.blend / 4;
        all = shape.isCarved ? std::max(all, one) + round : std::min(all, one) - round;
    }
    // Cuts come after all shapes and without a blend, so their edges stay sharp.
    for (const Plane& cut : cuts)
        all = std::max(all, cut.Outside(point));
    return all;
}

Vec Solid::Outward(Vec p, float reach) const
{
    // The distance grows fastest straight away from the surface, so the differences along the
    // three axes point outward. A larger reach evens out small details.
    const auto slope = [&](Vec step) { return Distance(p + step) - Distance(p - step); };
    return Vec{slope({reach, 0, 0}), slope({0, reach, 0}), slope({0, 0, reach})}.Normalized();
}

float Solid::BeyondOpenings(Vec point) const
{
    float beyond = -1;
    for (const Shape& shape : shapes)
        if (shape.isFlat) beyond = std::max(beyond, shape.BeyondEnd(point));
    for (const Plane& cut : cuts)
        beyond = std::max(beyond, cut.Outside(point));
    return beyond;
}

std::optional<Body> Body::Read(std::string_view text, const HumanoidRig& rig, float girth, bool isKeeper)
{
    Body body;
    body.isKeeper = isKeeper;
    for (const Region region : {Region::Skin, Region::Shirt, Region::Shorts})
        body.solids.push_back({region, 0, {}, {}});
    // Each of a pair is a solid of its own, so that left and right don't blend into each other
    // where they come close.
    for (const Region region : {Region::Socks, Region::Boots, Region::Gloves})
        for (const float side : {1.0f, -1.0f})
            if (region != Region::Gloves || isKeeper) body.solids.push_back({region, side, {}, {}});
    if (!Reader(body, rig, girth).Read(text)) return {};
    return body;
}

float Body::Distance(Vec point) const
{
    float nearest = 1000;
    for (const Solid& solid : solids)
        nearest = std::min(nearest, solid.Distance(point));
    return nearest;
}

float Body::AboveHairline(Vec point) const
{
    const Vec place = In(Joint::Neck, point);
    // Needs at least one point, and z has to rise along the hairline. The last point passed
    // decides: between z = -50, y = 100 and z = 50, y = 200 mm, the height at z = 0 is 150 mm.
    // Before the first point and after the last, their heights go on level.
    float height = hairline.front().y;
    for (size_t i = 0; i + 1 < hairline.size(); ++i) {
        const Vec from = hairline[i], to = hairline[i + 1];
        if (place.z > from.z) height = std::lerp(from.y, to.y, std::min(1.0f, (place.z - from.z) / (to.z - from.z)));
    }
    return place.y - height;
}

float Body::HairAt(Vec point) const
{
    const Vec crown{0, 0.17f, 0};
    const Vec direction = (In(Joint::Neck, point) - crown).Normalized();
    // Directions are seen from a point 170 mm above the neck's joint. Hair counts as sides up to
    // direction.y = 0.3 and as top or front from 0.8 on, with an eased change between. The front
    // counts fully from direction.z = 0.625.
    const float up = std::clamp((direction.y - 0.3f) / 0.5f, 0.0f, 1.0f),
                ahead = std::clamp(direction.z * 1.6f, 0.0f, 1.0f);
    // The hair rises from nothing at the hairline to its full thickness 12 mm above it, so 3 mm
    // above it has a quarter.
    const float edge = std::clamp(AboveHairline(point) / 0.012f, 0.0f, 1.0f);
    return edge * std::lerp(hair.sides, std::lerp(hair.top, hair.front, ahead), up * up * (3 - 2 * up));
}

} // namespace drevan::bodies
