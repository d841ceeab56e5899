/*
 * Builds the stadium under one object: grass, lines, goals, nets, stands and light. Builder
 * creates that object in its constructor, and the steps of Build add children to it. The pitch
 * lies at height 0 around the origin, with its length along x and its width along z, so a `side`
 * of -1 or 1 mirrors whatever belongs to one end. Sizes come from GameDefines and PitchLines,
 * which keeps the picture in step with them. Stands and light come from prefabs, and the stadium
 * does without one that can't be loaded.
 */
#include "presentation/Stadium.h"

#include "data/GameDefines.h"
#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "presentation/LightMgr.h"
#include "presentation/NPCAnimationManager.h"
#include "presentation/PitchLines.h"
#include "presentation/StadiumBoards.h"
#include "stage/ComponentNames.h"
#include "stage/GroundLine.h"
#include "stage/MeshBuilder.h"
#include "stage/MeshRenderer.h"
#include "stage/Prefab.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace drevan {

using engine::Colour;
using engine::SceneObject;
using engine::Vector3;
using stage::GroundLine;

namespace {

constexpr Colour kPaint{0.93f, 0.95f, 0.92f, 0.88f};

class Builder {
public:
    // The look is kept by reference, so it must outlive the builder. CreateStadium uses the
    // builder within a single expression.
    Builder(engine::Scene& scene, const StadiumLook& look)
        : look(look), resources(scene.GetEngine().resources), court(scene.Create("Court_New")),
          halfLength(SFix::ToFloat(GameDefines::pitchHalfW)), halfWidth(SFix::ToFloat(GameDefines::pitchHalfH))
    {
    }

    SceneObject& Build()
    {
        AddGrass();
        AddLines();
        for (const float side : {-1.0f, 1.0f}) {
            AddGoal(side);
            AddNet(side);
        }
        AddStands();
        AddLight();
        return court;
    }

private:
    SceneObject& Add(std::string name) { return court.GetScene().Create(std::move(name), &court); }
    SceneObject* AddPrefab(const std::string& name)
    {
        const auto prefab = resources.Load<stage::Prefab>("Stadium/" + name);
        if (!prefab) return nullptr;
        // The object is named after its prefab, without the folder.
        SceneObject& object = prefab->Instantiate(&court);
        object.name = name;
        return &object;
    }
    engine::Asset<stage::Material> Material(const std::string& name) const
    {
        return resources.Load<stage::Material>(name);
    }

    Colour GrassAt(float x, float z, bool isMown) const;
    void AddGrass();
    void AddLine(std::vector<Vector3> points)
    {
        Add("Line").AddComponent<GroundLine>(std::move(points), PitchLines::kWidth, kPaint);
    }
    void AddLines();
    void AddGoal(float side);
    void AddNet(float side);
    void AddStands();
    void AddLight();

    const StadiumLook& look;
    engine::Resources& resources;
    SceneObject& court;
    const float halfLength, halfWidth;
};

/// Returns the colour of the grass, which is worn in the goal mouths, around the spots and along the touch lines.
Colour Builder::GrassAt(float x, float z, bool isMown) const
{
    constexpr Colour kWorn{0.45f, 0.44f, 0.22f};
    const Colour fresh = isMown ? Colour{0.375f, 0.51f, 0.245f} : Colour{0.305f, 0.435f, 0.2f};
    // The absolute values let one term cover both mirrored places. Wear is full up to 0.2 of the
    // ellipse's radius and then falls smoothly to nothing at its edge: at 0.6, t is 0.5 and so is
    // the result.
    const auto wornAround = [&](float px, float pz, float rx, float rz) {
        const float t =
            std::clamp((std::hypot((std::abs(x) - px) / rx, (std::abs(z) - pz) / rz) - 0.2f) / 0.8f, 0.0f, 1.0f);
        return 1 - t * t * (3 - 2 * t);
    };
    // The terms are added where worn places overlap, and the limit of 0.6 keeps some fresh grass
    // showing even there.
    const float worn =
        std::min(0.5f * wornAround(halfLength - 2, 0, 6, 5) +
                     0.28f * wornAround(halfLength - PitchLines::SpotToGoal(), 0, 4, 4) +
                     0.16f * wornAround(0, 0, 9, 9) + 0.22f * wornAround(0, halfWidth, halfLength * 1.1f, 2.2f),
                 0.6f);
    return {std::lerp(fresh.red, kWorn.red, worn), std::lerp(fresh.green, kWorn.green, worn),
            std::lerp(fresh.blue, kWorn.blue, worn)};
}

void Builder::AddGrass()
{
    // Half the length and width of the grass between the stands, and half the size of the yard around them. The mown
    // stripes fit the pitch.
    constexpr float kGrassX = 58.5f, kGrassZ = 38.5f, kYard = 455;
    constexpr int kStripes = 20, kAlong = 28, kAcross = 2; // stripes, and faces along and across each
    constexpr Colour kTrack{0.33f, 0.35f, 0.36f, 0}, kGround{0.30f, 0.31f, 0.31f, 0};
    stage::MeshBuilder mesh;
    // Each corner has its own colour, so wear blends across a face. Neighbouring faces pass their
    // own colours for the corners they have in common, which lets stripes meet in a sharp edge.
    const auto addFace = [&](float x0, float z0, float x1, float z1, const auto& colourAt) {
        mesh.AddFace({Vector3{x0, 0, z0}, {x1, 0, z0}, {x1, 0, z1}, {x0, 0, z1}},
                     {colourAt(x0, z0), colourAt(x1, z0), colourAt(x1, z1), colourAt(x0, z1)});
    };
    const auto edges = [](float half, float end, int count) { // of the faces; the outermost ones lie beyond the pitch
        std::vector<float> places{-end};
        // This gives count + 1 places from -half to half. With the two outer ends, 40 faces along
        // the pitch become 42. `end` must exceed `half`, or the outermost faces would fold back.
        for (int i = 0; i <= count; ++i)
            places.push_back(half * (2 * float(i) / float(count) - 1));
        places.push_back(end);
        return places;
    };
    const std::vector<float> xs = edges(halfLength, kGrassX, kStripes * kAcross),
                             zs = edges(halfWidth, kGrassZ, kAlong);
    for (size_t i = 0; i + 1 < xs.size(); ++i)
        for (size_t j = 0; j + 1 < zs.size(); ++j) {
            // Face 0 is the margin beyond the pitch, faces 1 and 2 are the first stripe, 3 and 4
            // the second. The formula gives them 0, 1, 1, 2, 2, so the margin and the first stripe
            // differ in shade.
            const bool isMown = (i + kAcross - 1) / kAcross % 2 == 0;
            addFace(xs[i], zs[j], xs[i + 1], zs[j + 1], [&](float x, float z) { return GrassAt(x, z, isMown); });
        }
    // Four faces surround the inner rectangle. The first two run along the whole length and the
    // other two fill the gaps between them, so no faces overlap and flicker at the same height.
    const auto addRing = [&](float x0, float z0, float x1, float z1, Colour colour) {
        const auto all = [&](float, float) { return colour; };
        addFace(-x1, z0, x1, z1, all);
        addFace(-x1, -z1, x1, -z0, all);
        addFace(x0, -z0, x1, z0, all);
        addFace(-x1, -z0, -x0, z0, all);
    };
    addRing(kGrassX, kGrassZ, kGrassX + 9.5f, kGrassZ + 9.5f, kTrack);
    addRing(kGrassX + 9.5f, kGrassZ + 9.5f, kYard, kYard, kGround);
    const std::string folder = "PlayerModel/Materials/Grass/";
    // A look whose grass can't be loaded gets the first kind instead.
    auto grass = Material(folder + look.grass);
    if (!grass) grass = Material(folder + "grass1");
    // The name is Chinese for the lawn of a football pitch.
    Add("zqc_dacaoping").AddComponent<stage::MeshRenderer>(mesh.Build(), std::vector{grass});
}

void Builder::AddLines()
{
    const float x = halfLength - PitchLines::kWidth / 2,
                z = halfWidth - PitchLines::kWidth / 2; // the lines belong to the pitch
    // The first corner is repeated at the end to close the outline.
    AddLine({{-x, 0, -z}, {x, 0, -z}, {x, 0, z}, {-x, 0, z}, {-x, 0, -z}});
    AddLine({{0, 0, -z}, {0, 0, z}});
    AddLine(GroundLine::Arc({}, PitchLines::kCircle - PitchLines::kWidth / 2));
    const auto addSpot = [&](float at) {
        // A spot is a line as long as it is wide.
        AddLine({{at - PitchLines::kWidth / 2, 0, 0}, {at + PitchLines::kWidth / 2, 0, 0}});
    };
    addSpot(0);
    for (const float side : {-1.0f, 1.0f}) {
        for (const auto& [depth, halfArea] : PitchLines::Areas()) {
            // `x` already lies half a line inside the goal line, so adding a whole width puts the
            // front line's centre half a width inside the area. Its outer edge then lies exactly
            // `depth` from the goal line.
            const float front = side * (x - depth + PitchLines::kWidth), end = halfArea - PitchLines::kWidth / 2;
            AddLine({{side * x, 0, -end}, {front, 0, -end}, {front, 0, end}, {side * x, 0, end}});
        }
        // Angles are in degrees and grow from +x towards +z. The arc opens towards the middle of
        // the pitch, which is 180 for the goal at +x and 0 for the other.
        const float spot = side * (halfLength - PitchLines::SpotToGoal()), inward = side > 0 ? 180 : 0;
        const float reach = PitchLines::ArcReach() * engine::kDegrees;
        addSpot(spot);
        AddLine(GroundLine::Arc({spot, 0, 0}, PitchLines::kCircle - PitchLines::kWidth / 2, inward - reach,
                                inward + reach));
        for (const float end : {-1.0f, 1.0f}) {
            // Each quarter circle must point into the pitch. At the corner with positive x and z
            // it runs from 180 to 270, at the one with negative x and z from 0 to 90.
            const float start = side > 0 ? (end > 0 ? 180 : 90) : (end > 0 ? 270 : 0);
            AddLine(GroundLine::Arc({side * x, 0, end * z}, PitchLines::kCorner - PitchLines::kWidth / 2, start,
                                    start + 90));
        }
    }
}

/// Adds a goal's posts, bar and frame, and the corner flags at that end.
void Builder::AddGoal(float side)
{
    constexpr float kPost = 0.06f, kRod = 0.025f, kFlag = 1.6f;
    // The centres of bar and posts lie kPost outside the goal's measured height and width, so
    // their thickness doesn't take as much from the opening.
    const float x = side * halfLength, height = SFix::ToFloat(GameDefines::goalHeight) + kPost;
    const float z = SFix::ToFloat(GameDefines::goalHalfWidth) + kPost,
                back = x + side * SFix::ToFloat(GameDefines::goalDepth);
    stage::MeshBuilder mesh;
    mesh.colour = {0.97f, 0.97f, 0.97f};
    mesh.AddRod({x, height, -z}, {x, height, z}, kPost);
    for (const float end : {-z, z}) {
        mesh.AddRod({x, 0, end}, {x, height, end}, kPost);
        const Vector3 top{back, height, end};
        mesh.AddRod({x, height, end}, top, kRod);
        mesh.AddRod(top, {back, 0, end}, kRod);
    }
    // The flags stand outside, because at corners the ball lies where the lines meet.
    constexpr float kFromBall = 0.2f;
    const float flag = x + side * kFromBall;
    for (const float end : {-halfWidth - kFromBall, halfWidth + kFromBall}) {
        // The builder's colour holds for what is added after it, so it is set before the pole and
        // again before the cloth.
        mesh.colour = {0.95f, 0.90f, 0.35f};
        mesh.AddRod({flag, 0, end}, {flag, kFlag, end}, kRod);
        mesh.colour = {0.92f, 0.17f, 0.14f};
        // The cloth's offsets don't depend on the side, so the flags at both ends of the pitch
        // blow the same way.
        const std::array<Vector3, 4> cloth{Vector3{flag, kFlag - 0.4f, end},
                                           {flag + 0.43f, kFlag - 0.33f, end + 0.1f},
                                           {flag + 0.45f, kFlag - 0.08f, end + 0.12f},
                                           {flag, kFlag, end}};
        mesh.AddFace(cloth);
        // The same corners in the opposite order make the back of the cloth, so that it shows from
        // both sides.
        mesh.AddFace({cloth[1], cloth[0], cloth[3], cloth[2]});
    }
    Add("Goal").AddComponent<stage::MeshRenderer>(
        mesh.Build(),
        std::vector{engine::Asset<stage::Material>::Make("Lit"), Material("PlayerModel/Materials/Shadow/FakeShadow")});
}

/// Adds a net with vertices close enough together for it to bulge.
void Builder::AddNet(float side)
{
    constexpr float kMesh = 0.12f, kStep = 0.36f;
    const float x = side * halfLength, height = SFix::ToFloat(GameDefines::goalHeight);
    const float z = SFix::ToFloat(GameDefines::goalHalfWidth), depth = SFix::ToFloat(GameDefines::goalDepth);
    std::vector<stage::Vertex> vertices;
    std::vector<uint32_t> triangles;
    const auto addCloth = [&](Vector3 a, Vector3 b, Vector3 c, Vector3 d) { // a to b and d to c are opposite edges
        const float width = (b - a).Length(), length = std::max((d - a).Length(), (c - b).Length());
        // Rounding down makes the cells at least kStep wide unless the edge itself is shorter: an
        // edge of 1.0 gets 2 columns of 0.5. At least one column and row remain, which also keeps
        // the divisions below from dividing by zero.
        const int columns = std::max(1, int(width / kStep)), rows = std::max(1, int(length / kStep));
        const auto first = uint32_t(vertices.size());
        for (int row = 0; row <= rows; ++row)
            for (int column = 0; column <= columns; ++column) {
                const float right = float(column) / float(columns), down = float(row) / float(rows);
                const Vector3 upper = a + (b - a) * right, lower = d + (c - d) * right;
                // Texture coordinates count meshes of the net, so the pattern keeps its size on
                // every cloth. An edge of 3.6 repeats it 30 times.
                vertices.push_back({upper + (lower - upper) * down, {}, right * width / kMesh, down * length / kMesh});
                // The first row and column have no cell behind them yet. From then on each vertex
                // closes the cell towards the previous row and column.
                if (row == 0 || column == 0) continue;
                // With 2 columns, a row has 3 vertices. In the first cloth, row 1 and column 1
                // give `at` 4 and `above` 1, hence the triangles 0, 1, 4 and 0, 4, 3.
                const uint32_t at = first + uint32_t(row * (columns + 1) + column), above = at - uint32_t(columns) - 1;
                triangles.insert(triangles.end(), {above - 1, above, at, above - 1, at, at - 1});
            }
    };
    // The net hangs where the simulation stops the ball.
    const float back = x + side * depth;
    // The cloths are the roof, the back and the two sides. Each has its own vertices, so they meet
    // at the edges in place but share no vertex there.
    addCloth({x, height, -z}, {x, height, z}, {back, height, z}, {back, height, -z});
    addCloth({back, height, -z}, {back, height, z}, {back, 0, z}, {back, 0, -z});
    for (const float end : {-z, z})
        addCloth({x, height, end}, {back, height, end}, {back, 0, end}, {x, 0, end});
    // The net at -x is called R, although most cameras see it on the left.
    Add(side < 0 ? "GoalNetR" : "GoalNetL")
        .AddComponent<stage::MeshRenderer>(engine::Asset<stage::Mesh>::Make(std::move(vertices), std::move(triangles)),
                                           std::vector{Material("Stadium/NetMaterial")});
}

void Builder::AddStands()
{
    auto& names = court.GetScene().GetEngine().Get<stage::ComponentNames>();
    // The names are registered before the prefab is loaded, because its components, such as the
    // crowd looked up below, come from the prefab and not from this code.
    names.Add<BannerControl>("BannerControl");
    names.Add<BillBoardMgr>("BillBoardMgr");
    names.Add<NPCAnimationManager>("NPCAnimationManager");
    SceneObject* stands = AddPrefab("Stands");
    if (!stands) return;
    if (auto* crowd = stands->FindComponent<NPCAnimationManager>("Crowd")) crowd->shirts = look.shirts;
    // The first shirt picks the picture of the distant crowd, padded to three digits: 7 loads
    // FarCrowd_007. Without a picture the parts keep the texture they have.
    const auto picture = resources.Load<stage::Texture>(fmt::format("Stadium/FarCrowd_{:03}", look.shirts[0]));
    for (const char* part : {"FarCrowd", "PicPeople"})
        if (auto* people = stands->FindComponent<stage::MeshRenderer>(part); people && picture)
            people->Own().texture = picture;
}

void Builder::AddLight()
{
    // The weather picks the prefab by name, and LightMgr is then given the light that sits on the
    // same object.
    if (SceneObject* light = AddPrefab("Light_" + look.weather))
        light->AddComponent<LightMgr>().playBackLight = light->GetComponent<stage::Light>();
}

} // namespace

// The builder is gone after this line, but the object it returns belongs to the scene and stays
// valid.
SceneObject& CreateStadium(engine::Scene& scene, const StadiumLook& look) { return Builder(scene, look).Build(); }

} // namespace drevan
