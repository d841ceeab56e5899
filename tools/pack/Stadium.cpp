#include "Pack.h"
#include "stadium/Ball.h"
#include "stadium/Pictures.h"
#include "stadium/Stands.h"
#include "Svg.h"

#include "data/GameDefines.h"
#include "engine/Files.h"
#include "stage/MeshBuilder.h"

namespace drevan {

namespace {

/// The stands and what they are painted with are computed from shapes. Prefab and materials lie in
/// content/models/Stadium.
const ContentKind stadiumKind("stadium", [](Packing& packing) {
    stadium::Buildings buildings;
    stadium::AddStands(buildings);
    stadium::AddTunnel(buildings);
    stadium::AddSurroundings(buildings);

    const stadium::Facets ball = stadium::MakeBall(SFix::ToFloat(GameDefines::kBallRadius));

    const std::filesystem::path folder = packing.resources / "Stadium";
    bool isGood = true;
    for (const auto& [name, facets] : {std::pair<const char*, const stadium::Facets*>("Solid", &buildings.solid),
                                       {"BoardFaces", &buildings.boards},
                                       {"FarCrowdFaces", &buildings.farCrowd},
                                       {"CrowdCards", &buildings.nearCrowd},
                                       {"TreeFaces", &buildings.trees},
                                       {"GlowFaces", &buildings.glow},
                                       {"BallFaces", &ball}})
        isGood &= engine::WriteFile(folder / name, facets->Write());
    stage::MeshBuilder sky;
    sky.AddBox({-1000, -1000, -1000}, {1000, 1000, 1000});
    isGood &= engine::WriteFile(folder / "SkyFaces", sky.Build()->Write());
    for (const auto& [name, picture] : {std::pair("Grass", stadium::PaintGrass()),
                                        {"Crowd", stadium::PaintCrowd()},
                                        {"FarCrowd", stadium::PaintFarCrowd()},
                                        {"Trees", stadium::PaintTrees()},
                                        {"Net", stadium::PaintNet()}})
        isGood &= picture.SavePng(folder / (std::string(name) + ".png"));
    const auto boards = engine::ReadFile(packing.content / "models" / "Stadium" / "Boards.svg");
    return isGood && boards && DrawSvg(*boards, 512, folder / "Boards.png");
});

} // namespace

} // namespace drevan
