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

/// The kit of a team's goalkeeper or of its outfield players.
struct TeamKit {
    static TeamKit Of(const TeamData& team, bool isKeeper);
    static TeamKit Of(const Config::TeamShirtDefine& shirt, int32_t icon, bool isKeeper);

    std::string shirt{};                     ///< name of the kit's picture, such as "kit_red"
    engine::Colour number{}, shortsNumber{}; ///< colours of the numbers on shirt and shorts
    int32_t icon = 0;                        ///< row of UserPic with the crest
};

/// The appearance of a person on the pitch.
struct PersonLook {
    static PersonLook Of(const PlayerData& player, TeamKit kit, bool isKeeper, bool isCaptain);

    bool isKeeper = false;
    int32_t bodyType = 1; ///< 0 is slim, 2 strong
    int32_t head = 1;     ///< number in the names of the head's texture and hair
    engine::Colour skin{0.82f, 0.63f, 0.46f};
    TeamKit kit{};
    std::string number{}, surname{}; ///< empty for officials
    bool isCaptain = false;
    engine::Vector3 scale{1, 1, 1};
    engine::Asset<stage::Texture> baked{}; ///< the kit with crest and number, if it was painted before
};

/// Returns the picture of a kit, or logs an error and returns an empty asset if there is none. The folder "Low_n" has
/// the kits for the pitch, "High_n" those for close views.
engine::Asset<stage::Texture> LoadKit(engine::Engine& engine, const std::string& folder, const std::string& shirt);

/// Returns the prefab with the body that fits the person.
std::string BodyOf(const PersonLook& look);
/// Returns the prefab with the person's head: one with its own hair, or else that of the body.
std::string HeadOf(const engine::Engine& engine, const PersonLook& look);

struct PersonMaterials {
    engine::Asset<stage::Material> skin, head, kit;
};
PersonMaterials MaterialsOf(engine::Engine& engine, const PersonLook& look, const std::string& kitFolder);

/// Puts a dressed model into the scene, with its shadow and everything that moves its bones.
SHumanoidInfo& CreatePersonModel(engine::SceneObject& parent, const std::string& name, const PersonLook& look);

} // namespace drevan
