/*
 * Computes the meshes, pictures and spectators of the stadium and writes them into the resources
 * folder. One Buildings object is filled first; its facets become mesh files, and SaveAreas later
 * takes the seats from the same object. SaveCrowd joins the table of shirts with that of the kits
 * by name to get the colours for its pictures. Failures in writing meshes are collected in a flag,
 * but the boards, the areas and the crowd are made only if everything before them succeeded.
 */
#include "Pack.h"
#include "stadium/Ball.h"
#include "stadium/Pictures.h"
#include "stadium/Stands.h"
#include "Svg.h"

#include "data/ConfigTable.h"
#include "data/GameDefines.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "stage/MeshBuilder.h"

#include <algorithm>

namespace drevan {

namespace {

namespace fs = std::filesystem;

// Skips the first character and reads the rest as hexadecimal, so "#ff8000" gives 0xff8000. An
// empty string has nothing to skip and gives 0, as does text that doesn't continue with a
// hexadecimal digit.
engine::Colour ReadColour(const std::string& hex)
{
    return engine::Colour::FromHex(uint32_t(std::strtoul(hex.c_str() + std::min<size_t>(1, hex.size()), nullptr, 16)));
}

/// Saves the spectators of the lower stands: an object for each section, with rows of groups.
bool SaveAreas(const stadium::Buildings& buildings, const fs::path& folder)
{
    bool isGood = true;
    for (int section = 0; section < stadium::kSections; ++section) {
        std::string area = fmt::format("<Object name=\"Area_{}\">\n", section + 1);
        // A negative number means that no row has been opened yet, so the rows of seats have to
        // count from 0 or higher.
        int row = -1;
        for (const stadium::Seats& seats : buildings.seats) {
            if (seats.section != section) continue;
            // A change of row closes the object before it, except at the first. Seats in rows 0,
            // 0, 1 give one object with two groups and one with a single group. The seats of a row
            // have to follow each other within their section, or the row would be split into
            // several objects.
            if (seats.row != row) area += fmt::format("{}<Object name=\"Row\">\n", row < 0 ? "" : "</Object>\n");
            row = seats.row;
            area += fmt::format("<Object prefab=\"NPCArea/Spectators\" at=\"{:g} {:g} {:g}\" turned=\"0 {:g} 0\"/>\n",
                                seats.position.x, seats.position.y, seats.position.z, seats.yaw);
        }
        // The two end tags close the last row and the area, so each section needs at least one
        // seat. Sections count from 0, but the names from 1.
        isGood &= engine::WriteFile(folder / fmt::format("Area_{}.xml", section + 1), area + "</Object>\n</Object>\n");
    }
    return isGood;
}

/// Saves pictures and materials of spectators, in the colours of each shirt and in plain clothes.
bool SaveCrowd(const Packing& packing)
{
    const fs::path folder = packing.resources / "Stadium", crowd = packing.resources / "NPCArea";
    const auto kits = ReadKitTable(packing.content / "models" / "kits" / "kits.csv");
    if (kits.empty()) return false;
    const auto find = [&](const std::string& name) {
        const auto kit = std::ranges::find_if(kits, [&](const auto& row) { return row.at("Name") == name; });
        if (kit == kits.end()) engine::Log::Error("kits.csv has no {}, which TeamShirt.csv names", name);
        return kit;
    };
    int kinds = 0;
    bool isGood = true;
    const auto save = [&](const std::string& name, engine::Colour first, engine::Colour second, float share) {
        // The material is written only if its picture was saved. A failure clears the flag, but
        // the later pictures are still painted.
        isGood &= stadium::PaintCrowd(kinds++, first, second, share).SavePng(crowd / (name + "_picture.png")) &&
                  engine::WriteFile(crowd / (name + ".xml"),
                                    fmt::format("<Material shader=\"Crowd\" texture=\"NPCArea/{}_picture\"/>\n", name));
    };
    for (const auto& shirt : packing.tables.TeamShirt) { // two sorts of fans for each, whom the game mixes
        const auto kit = find(shirt.ShirtType);
        // The keeper's kit is looked up just to make sure that it exists; its colours aren't used
        // here.
        if (kit == kits.end() || find(shirt.KeeperType) == kits.end()) return false;
        const engine::Colour first = ReadColour(kit->at("Base")), second = ReadColour(kit->at("Second"));
        // The number is padded to three digits: shirt 7 gets "npc_1_007", "npc_2_007" and
        // "FarCrowd_007.png".
        save(fmt::format("npc_1_{:03}", shirt.ID), first, second, 0.8f);
        save(fmt::format("npc_2_{:03}", shirt.ID), first, second, 0.6f);
        isGood &= stadium::PaintFarCrowd(first, second).SavePng(folder / fmt::format("FarCrowd_{:03}.png", shirt.ID));
    }
    for (const char* name : {"npc_0_001", "npc_0_002", "npc_0_003"})
        save(name, {}, {}, 0);
    return isGood;
}

/// Computes the stadium's meshes and pictures. Its prefabs and materials are in content/models/Stadium.
const ContentKind stadiumKind("stadium", [](Packing& packing) {
    stadium::Buildings buildings;
    stadium::AddStands(buildings);
    stadium::AddTunnel(buildings);
    stadium::AddSurroundings(buildings);

    // The radius comes from the game's definitions, so the mesh follows a change there.
    const stadium::Facets ball = stadium::MakeBall(SFix::ToFloat(GameDefines::kBallRadius)),
                          spectators = stadium::MakeSpectators();
    const fs::path folder = packing.resources / "Stadium";
    bool isGood = true;
    // The first pair spells out the type that the braces after it convert to. Pointers save
    // copying the facets.
    for (const auto& [name, facets] : {std::pair<const char*, const stadium::Facets*>("Solid", &buildings.solid),
                                       {"LetterFaces", &buildings.letters},
                                       {"BannerFaces", &buildings.banner},
                                       {"BoardFaces_1", &buildings.boards[0]},
                                       {"BoardFaces_2", &buildings.boards[1]},
                                       {"BoardFaces_3", &buildings.boards[2]},
                                       {"BoardFaces_4", &buildings.boards[3]},
                                       {"FarCrowdFaces", &buildings.farCrowd},
                                       {"PicPeopleFaces", &buildings.picPeople},
                                       {"CrowdCards", &spectators},
                                       {"TreeFaces", &buildings.trees},
                                       {"GlowFaces", &buildings.glow},
                                       {"BallFaces", &ball}})
        isGood &= engine::WriteFile(folder / name, facets->Write());
    stage::MeshBuilder sky;
    sky.AddBox({-1000, -1000, -1000}, {1000, 1000, 1000});
    isGood &= engine::WriteFile(folder / "SkyFaces", sky.Build()->Write());
    for (const auto& [name, picture] :
         {std::pair("Grass", stadium::PaintGrass()), {"Trees", stadium::PaintTrees()}, {"Net", stadium::PaintNet()}})
        isGood &= picture.SavePng(folder / (std::string(name) + ".png"));
    const auto boards = engine::ReadFile(packing.content / "models" / "Stadium" / "Boards.svg");
    // The order matters: `boards` has to be checked before it is dereferenced.
    return isGood && boards && DrawSvg(*boards, 512, folder / "Boards.png") &&
           SaveAreas(buildings, packing.resources / "NPCArea") && SaveCrowd(packing);
});

} // namespace

} // namespace drevan
