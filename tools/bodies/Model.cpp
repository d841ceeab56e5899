#include "bodies/Model.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>

namespace drevan::bodies {

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

/// Returns 0 up to `from` and 1 beyond `to`, with a smooth step between them.
float Step(float from, float to, float at)
{
    const float t = std::clamp((at - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

/// A place in a picture, from 0 at the top left to 1.
struct TexCoord {
    float x, y;
};

/// A part of a picture. Its edges are shares of the picture's width and height.
struct Tile {
    float left, right, top, bottom;
    /// Converts a place in the tile to one in the whole picture.
    TexCoord At(TexCoord inTile) const
    {
        return {std::lerp(left, right, std::clamp(inTile.x, 0.004f, 0.996f)),
                std::lerp(top, bottom, std::clamp(inTile.y, 0.0f, 1.0f))};
    }
};

// The picture of a kit. Numbers and badges are painted at fixed places, so the middle of the shirt's back has to be at
// about (0.55, 0.42) and the left of its chest at (0.255, 0.35).
struct Sides {
    Tile front, back; ///< both as seen from outside
};
constexpr Sides kShirt{{0.02f, 0.36f, 0.23f, 0.68f}, {0.383f, 0.723f, 0.23f, 0.68f}};
constexpr Sides kCollar{{0.02f, 0.36f, 0.2f, 0.225f}, {0.383f, 0.723f, 0.2f, 0.225f}};
constexpr Sides kShorts{{0.02f, 0.36f, 0.72f, 0.965f}, {0.383f, 0.723f, 0.72f, 0.965f}};
constexpr Sides kRightSleeve{{0, 0.17f, 0.01f, 0.18f}, {0.37f, 0.54f, 0.01f, 0.18f}};
constexpr Sides kLeftSleeve{{0.18f, 0.35f, 0.01f, 0.18f}, {0.55f, 0.72f, 0.01f, 0.18f}};
constexpr Sides kRightSock{{0.75f, 0.86f, 0.02f, 0.28f}, {0.87f, 0.98f, 0.02f, 0.28f}};
constexpr Sides kLeftSock{{0.75f, 0.86f, 0.3f, 0.56f}, {0.87f, 0.98f, 0.3f, 0.56f}};
constexpr Tile kBoots{0.75f, 0.99f, 0.6f, 0.7f};
constexpr Tile kGloves{0.75f, 0.99f, 0.72f, 0.8f};

// The picture of a head.
constexpr Tile kHair{0, 1, 0.01f, 0.14f}; ///< from the front to the back, the same for both sides
constexpr Tile kFace{0, 1, 0.16f, 1};     ///< from the right ear to the left

/// Finds the texture coordinates of vertices.
class Mapping {
public:
    explicit Mapping(const Body& body) : body(body)
    {
        const Solid& shirt = *std::ranges::find(body.solids, Region::Shirt, &Solid::region);
        for (float& width : shirtWidths) {
            const float height = kHem + float(&width - shirtWidths.data()) * 0.01f;
            for (width = 0.1f; width < 0.3f && shirt.Distance({width, height, -0.005f}) < 0;)
                width += 0.001f;
        }
    }

    TexCoord Find(Vec p, const Triangle& triangle) const
    {
        const Solid& solid = body.solids[triangle.solid];
        const bool isBack = triangle.marks & Back;
        const auto side = [&](const Sides& sides) { return isBack ? sides.back : sides.front; };
        const auto mirrored = [&](TexCoord at) { return TexCoord{isBack ? 1 - at.x : at.x, at.y}; };
        switch (solid.region) {
        case Region::Shirt:
            if (triangle.marks & (LeftSleeve | RightSleeve)) {
                const bool isLeft = triangle.marks & LeftSleeve;
                return side(isLeft ? kLeftSleeve : kRightSleeve).At(mirrored(OnSleeve(p, isLeft)));
            }
            if (triangle.marks & Collar)
                return side(kCollar).At(mirrored({0.5f + Around(body.In(Joint::Neck, p)), (1.54f - p.y) / 0.08f}));
            return side(kShirt).At(mirrored(OnShirt(p)));
        case Region::Shorts: {
            const float halfWidth = 0.18f + 0.31f * (1 - p.y);
            const float x = 0.5f + std::asin(std::clamp(p.x / halfWidth, -1.0f, 1.0f)) / kPi;
            return side(kShorts).At(mirrored({x, (1.02f - p.y) / 0.38f}));
        }
        case Region::Socks: {
            const Vec place = body.In(solid.side > 0 ? Joint::LeftKnee : Joint::RightKnee, p);
            return side(solid.side > 0 ? kLeftSock : kRightSock)
                .At(mirrored({0.5f + Around(place), (-0.06f - place.y) / 0.4f}));
        }
        case Region::Boots: {
            const Vec place = body.In(solid.side > 0 ? Joint::LeftAnkle : Joint::RightAnkle, p);
            return kBoots.At({(place.z + 0.08f) / 0.3f, 0.5f - place.y * 5});
        }
        case Region::Gloves: return kGloves.At({0.5f, 0.5f});
        case Region::Skin: break;
        }
        const Vec place = body.In(Joint::Neck, p);
        const float aside = std::atan2(place.x, place.z) / kPi;
        if (triangle.marks & Hair) return kHair.At({std::abs(aside), (0.303f - place.y) / 0.231f});
        return kFace.At({isBack ? 0 : 0.5f + aside, (0.25f - place.y) / 0.2625f});
    }

private:
    static constexpr float kHem = 0.86f;

    /// Returns the angle around the body, from -0.5 on the right to 0.5 on the left. Front and back have the same
    /// angles.
    static float Around(Vec place) { return std::atan2(place.x, std::abs(place.z)) / kPi; }

    /// The horizontal coordinate depends partly on how far to the side a point is and partly on the angle around the
    /// body, so that stripes stay upright and don't smear at the sides.
    TexCoord OnShirt(Vec p) const
    {
        constexpr float kChest = 1.17f; // the sleeves begin above it
        const float halfWidth = std::lerp(ShirtWidth(kChest), ShirtWidth(std::min(p.y, kChest)), 0.35f) +
                                0.12f * std::clamp(p.y - kChest, 0.0f, 0.2f);
        const float aside = std::clamp(p.x / halfWidth, -1.0f, 1.0f);
        const float around = std::atan2(std::abs(p.x) / halfWidth, std::abs(p.z + 0.005f) / 0.115f);
        const float angle = std::lerp(around, std::asin(std::abs(aside)), Step(1.34f, 1.42f, p.y)) * 2 / kPi;
        return {0.5f + 0.5f * (aside * 0.45f + std::copysign(0.55f * angle, aside)), (1.52f - p.y) / 0.7f};
    }
    float ShirtWidth(float height) const
    {
        const float at = std::clamp((height - kHem) * 100, 4.0f, float(shirtWidths.size()) - 1.01f);
        return std::lerp(shirtWidths[size_t(at)], shirtWidths[size_t(at) + 1], at - std::floor(at));
    }

    TexCoord OnSleeve(Vec p, bool isLeft) const
    {
        constexpr float kUpperArm = 0.29f;
        Vec place = body.In(isLeft ? Joint::LeftShoulder : Joint::RightShoulder, p);
        const Vec lower = body.In(isLeft ? Joint::LeftElbow : Joint::RightElbow, p);
        float along = -place.y;
        if (lower.y < 0 && along > 0.25f) {
            along = kUpperArm - lower.y;
            place = lower;
        }
        return {0.5f + Around(place), (0.05f + along) / (body.isKeeper ? 0.58f : 0.26f)};
    }

    const Body& body;
    std::array<float, 45> shirtWidths; ///< half the shirt's width in metres, for each centimetre above the hem
};

/// Returns how much a vertex follows each joint. One joint takes over from the next smoothly.
std::array<float, size_t(Joint::Count)> WeightsAt(const Body& body, Vec p, bool isLoose)
{
    std::array<float, size_t(Joint::Count)> weights{};
    const auto weight = [&](Joint joint) -> float& { return weights[size_t(joint)]; };
    const auto place = [&](Joint joint) { return body.At(joint).position; };
    const auto above = [&](Joint joint, float from, float to) { return Step(from, to, p.y - place(joint).y); };
    const float middle = above(Joint::Middle, -0.07f, 0.07f), spine = above(Joint::Spine, -0.08f, 0.08f);
    const float neck = above(Joint::Neck, -0.03f, 0.04f);
    weight(Joint::Body) = 1 - middle;
    weight(Joint::Middle) = middle * (1 - spine);
    weight(Joint::Spine) = spine * (1 - neck);
    weight(Joint::Neck) = neck;

    const auto take = [&](float share) { // takes a share of the trunk's weights
        for (int joint = int(Joint::Body); joint <= int(Joint::Neck); ++joint)
            weights[size_t(joint)] *= 1 - share;
        return share;
    };
    const auto distance = [&](Vec from, Vec to) { // to a bone
        const Vec bone = to - from;
        return (p - from - bone * std::clamp(Dot(p - from, bone) / Dot(bone, bone), 0.0f, 1.0f)).Length();
    };
    for (const float side : {1.0f, -1.0f}) {
        const Joint upperArm = side > 0 ? Joint::LeftShoulder : Joint::RightShoulder,
                    forearm = Joint(int(upperArm) + 1);
        const Vec shoulder = place(upperArm), elbow = place(forearm);
        const Vec down = (elbow - shoulder).Normalized(), further = body.At(forearm).rotation * Vec{0, -1, 0};
        const float near =
            1 - Step(0.085f, 0.15f, std::min(distance(shoulder, elbow), distance(elbow, elbow + further * 0.45f)));
        const float arm = take(near * Step(-0.07f, 0.07f, Dot(p - shoulder, (down + Vec{side, 0, 0}).Normalized())));
        const float lower = Step(-0.035f, 0.035f, Dot(p - elbow, (down + further).Normalized()));
        weight(upperArm) = arm * (1 - lower);
        weight(forearm) = arm * lower;

        const Joint thigh = side > 0 ? Joint::LeftThigh : Joint::RightThigh, shin = Joint(int(thigh) + 1);
        const Joint foot = Joint(int(thigh) + 2);
        const Vec hip = place(thigh), knee = place(shin), ankle = place(foot);
        const Vec toKnee = (knee - hip).Normalized(), toAnkle = (ankle - knee).Normalized();
        const bool isArm = std::abs(p.x) > 0.28f && p.y > 0.7f;
        const float onSide = p.y > place(Joint::Middle).y || isArm ? 0 : Step(-0.025f, 0.025f, p.x * side);
        const float past = Dot(p - hip, (toKnee + Vec{0, -1, 0}).Normalized());
        const float leg = take(onSide * (isLoose ? Step(-0.045f, 0.115f, past) : Step(-0.07f, 0.07f, past)));
        const float below = Step(-0.045f, 0.045f, Dot(p - knee, (toKnee + toAnkle).Normalized()));
        const float inFoot = 1 - Step(-0.02f, 0.045f, body.In(foot, p).y);
        weight(thigh) = leg * (1 - below);
        weight(shin) = leg * below * (1 - inFoot);
        weight(foot) = leg * below * inFoot;
    }
    return weights;
}

/// Sets the four joints that the vertex follows most.
void SetWeights(Model::Vertex& vertex, const std::array<float, size_t(Joint::Count)>& weights)
{
    std::array<uint8_t, size_t(Joint::Count)> joints;
    std::iota(joints.begin(), joints.end(), 0);
    std::ranges::stable_sort(joints, std::greater(), [&](uint8_t joint) { return weights[joint]; });
    float sum = 0;
    for (size_t i = 0; i < vertex.joints.size(); ++i) {
        vertex.joints[i] = joints[i];
        vertex.weights[i] = weights[joints[i]];
        sum += vertex.weights[i];
    }
    for (float& weight : vertex.weights)
        weight /= sum;
}

float ShadeAt(const Body& body, const Model::Vertex& vertex, const Triangle& triangle, int level)
{
    const Region region = body.solids[triangle.solid].region;
    if (region != Region::Skin && region != Region::Boots && triangle.marks & Lining) return 0.12f;
    float covered = 0;
    for (const float height : {0.012f, 0.03f, 0.06f, 0.1f})
        covered += std::clamp(1 - body.Distance(vertex.position + vertex.normal * height) / height, 0.0f, 1.2f) / 4;
    const bool isHead = region == Region::Skin && vertex.position.y > 1.5f;
    return std::clamp(1 - (level == 2 ? 0.3f : isHead ? 0.5f : 0.75f) * covered, 0.3f, 1.0f);
}

Part PartOf(const Body& body, const Surface& surface, const Triangle& triangle)
{
    if (body.solids[triangle.solid].region != Region::Skin) return Part::Kit;
    return surface.points[triangle.points[0]].y > 1.4f ? Part::Head : Part::Skin; // the collar separates them
}

} // namespace

Model MakeModel(const Body& body, const Surface& surface, Part part, int level)
{
    const Mapping mapping(body);
    Model model;
    std::map<std::tuple<uint32_t, uint16_t, uint8_t>, uint32_t> indices; // vertices are doubled where marks differ
    for (const Triangle& triangle : surface.triangles) {
        if (PartOf(body, surface, triangle) != part) continue;
        auto& vertices = model.triangles.emplace_back();
        for (int i = 0; i < 3; ++i) {
            const auto key = std::tuple(triangle.points[i], triangle.solid, triangle.marks);
            const auto [known, isNew] = indices.emplace(key, uint32_t(model.vertices.size()));
            vertices[i] = known->second;
            if (!isNew) continue;
            const Solid& solid = body.solids[triangle.solid];
            Model::Vertex& vertex = model.vertices.emplace_back();
            vertex.position = surface.points[triangle.points[i]];
            vertex.normal =
                solid.Outward(vertex.position, (solid.region == Region::Skin ? 0.009f : 0.008f) * float(1 << level));
            const TexCoord at = mapping.Find(vertex.position, triangle);
            vertex.u = at.x;
            vertex.v = at.y;
            vertex.shade = ShadeAt(body, vertex, triangle, level);
            const bool isLoose = solid.region == Region::Shirt || solid.region == Region::Shorts;
            SetWeights(vertex, WeightsAt(body, vertex.position, isLoose));
        }
    }
    return model;
}

} // namespace drevan::bodies
