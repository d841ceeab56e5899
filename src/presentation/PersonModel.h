#pragma once

#include "engine/Vector3.h"
#include "presentation/ShirtPrint.h"
#include "stage/Material.h"

#include <string>

namespace drevan {

namespace Config {
struct TeamShirtDefine;
}
namespace engine {
class Engine;
class SceneObject;
} // namespace engine
class PlayerData;
class SHumanoidInfo;
class TeamData;

/// What a side gives its keeper or its field players to wear.
struct TeamKit {
    static TeamKit Of(const TeamData& team, bool isKeeper);
    static TeamKit Of(const Config::TeamShirtDefine& shirt, int32_t icon, bool isKeeper);

    std::string shirt{};
    engine::Colour number{}, shortsNumber{};
    int32_t icon = 0; ///< of its crest, a row of UserPic
};

/// How somebody on the pitch looks.
struct PersonLook {
    static PersonLook Of(const PlayerData& player, TeamKit kit, bool isKeeper, bool isCaptain);

    bool isKeeper = false;
    int32_t bodyType = 1; ///< 0 is slim, 2 strong
    int32_t head = 1;
    engine::Colour skin{0.82f, 0.63f, 0.46f};
    TeamKit kit{};
    std::string number{}, surname{}; ///< officials have neither
    bool isCaptain = false;
    engine::Vector3 scale{1, 1, 1};
    engine::Asset<stage::Texture> baked{}; ///< the kit with crest and number, where that is there already
};

/// The picture of a kit; empty, with an error line, when there is none. Kits in the folder "Low_n" are for the pitch,
/// those in "High_n" for who stands near.
engine::Asset<stage::Texture> LoadKit(engine::Engine& engine, const std::string& folder, const std::string& shirt);

/// The prefab with the body that suits him.
std::string BodyOf(const PersonLook& look);
/// The prefab that has his head: with hair of its own, or else that of his body.
std::string HeadOf(const engine::Engine& engine, const PersonLook& look);

struct PersonMaterials {
    engine::Asset<stage::Material> skin, head, kit;
};
PersonMaterials MaterialsOf(engine::Engine& engine, const PersonLook& look, const std::string& kitFolder);

/// Puts a dressed model into the scene, with all that moves its bones, and its shadow.
SHumanoidInfo& CreatePersonModel(engine::SceneObject& parent, const std::string& name, const PersonLook& look);

} // namespace drevan
