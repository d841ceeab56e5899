/*
 * Turns the data of a player and a team into a dressed model. The Of functions gather a
 * PersonLook, BodyOf and HeadOf choose prefabs for it, and MaterialsOf supplies skin, head and
 * kit, using SharedLooks for what several people can have in common. CreatePersonModel combines
 * these steps for the pitch; for close views the same steps work with another kit folder.
 */
#include "presentation/PersonModel.h"

#include "data/ConfigRows.h"
#include "data/TeamData.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "presentation/EffectPosHold.h"
#include "presentation/HeadLookController.h"
#include "presentation/PlayerModelManager.h"
#include "presentation/SharedLooks.h"
#include "presentation/SHumanoidInfo.h"
#include "presentation/SkinnedMeshCombiner.h"
#include "services/Util.h"
#include "stage/Lettering.h"
#include "stage/MeshRenderer.h"
#include "stage/Prefab.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace drevan {

using engine::Picture;
using engine::SceneObject;
using stage::Texture;

namespace {

using Material = engine::Asset<stage::Material>;

constexpr int kDefaultHead = 100001;

/// Tints a head in the colour of the skin. What is half transparent in Head.svg, such as eyes, keeps its own colour.
engine::Asset<Texture> Tinted(const engine::Asset<Texture>& head, engine::Colour skin)
{
    if (!head) return head;
    Picture picture = head->Pixels();
    const float tint[] = {skin.red, skin.green, skin.blue};
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            uint8_t* pixel = picture.Pixel(x, y);
            // Alpha 255 gives 0, the full tint; 128 and below give 1, the pixel's own colour; 192
            // gives 63/127, about half of each. With a tint of 0.5, a value of 200 becomes 100 at
            // alpha 255 and stays 200 at alpha 128.
            const float own = std::min(1.0f, float(255 - pixel[3]) / 127);
            for (int part = 0; part < 3; ++part)
                pixel[part] = uint8_t(float(pixel[part]) * std::lerp(tint[part], 1.0f, own));
            // Alpha only served as the mask for the tint; the finished head is opaque.
            pixel[3] = 255;
        }
    return engine::Asset<Texture>::Make(std::move(picture));
}

Material MakeHead(engine::Engine& engine, const PersonLook& look)
{
    const auto load = [&](int32_t head) {
        return PlayerModelManager::LoadLook<Texture>(engine, "PlayerModel/Head/Low/" + std::to_string(head));
    };
    auto head = load(look.head);
    // A head without a texture is replaced by the default one, which still gets the person's own
    // skin colour.
    if (!head) head = load(kDefaultHead);
    return Material::Make("Lit", engine::Colour(), Tinted(head, look.skin));
}

// A baked kit already has crest and number, so BakeShirt is skipped and only PrintOwner adds to
// it. Without a number the picture is used as it is.
Material MakeKit(engine::Engine& engine, const PersonLook& look, const std::string& folder)
{
    auto kit = look.baked;
    if (!kit) kit = LoadKit(engine, folder, look.kit.shirt);
    if (kit && !look.number.empty()) {
        Picture picture = kit->Pixels();
        auto& lettering = engine.Get<stage::Lettering>();
        if (!look.baked) BakeShirt(picture, ShirtMarks::Of(engine, look.kit, look.number), lettering);
        PrintOwner(picture, look, lettering);
        kit = engine::Asset<Texture>::Make(std::move(picture));
    }
    return Material::Make("Lit", engine::Colour(), kit);
}

/// Gives a part's levels of detail the same material.
void Cover(const SceneObject& model, const std::string& part, const Material& material)
{
    for (const char* level : {"0", "1", "2"})
        if (auto* renderer = model.FindComponent<stage::MeshRenderer>(part + level)) renderer->materials = {material};
}

/// Adds the parents of effects that follow the player over the ground.
void AddEffectRoots(SceneObject& model, SHumanoidInfo& info)
{
    engine::Scene& scene = model.GetScene();
    SceneObject& ground = scene.Create("extRoot", &model);
    ground.AddComponent<EffectPosHold>(0.05f);
    // A model scaled by 1.25 gives its roots 0.8, and 1.25 * 0.8 is 1 again. No part of the scale
    // may be 0.
    const engine::Vector3 size = model.transform.LocalScale();
    const auto add = [&](const char* name) -> SceneObject& {
        SceneObject& root = scene.Create(name, &ground);
        root.transform.SetLocalScale({1 / size.x, 1 / size.y, 1 / size.z}); // so that effects keep their size
        return root;
    };
    info.AddEffectRoot(add("effectRoot"));
    info.AddTalentRoot(add("talentRoot"));
    // This root hangs on the bone, so it follows the body instead of the ground. A model without a
    // spine gets none.
    if (SceneObject* spine = model.FindBelow("spine")) info.AddWingsRoot(scene.Create("wingsRoot", spine));
}

} // namespace

TeamKit TeamKit::Of(const TeamData& team, bool isKeeper)
{
    return {.shirt = isKeeper ? team.KeeperShirt : team.Shirt,
            .number = isKeeper ? team.KeeperShirtNoColor : team.ShirtNoColor,
            .shortsNumber = isKeeper ? team.KeeperShortNoColor : team.ShortNoColor,
            .icon = team.Icon};
}

// The table's colours have to be converted by ReverToColor, unlike those in TeamData. The crest
// isn't taken from the row, so the caller supplies it.
TeamKit TeamKit::Of(const Config::TeamShirtDefine& shirt, int32_t icon, bool isKeeper)
{
    return {.shirt = isKeeper ? shirt.KeeperType : shirt.ShirtType,
            .number = Util::ReverToColor(isKeeper ? shirt.KeeperNoColor : shirt.ShirtNoColor),
            .shortsNumber = Util::ReverToColor(isKeeper ? shirt.KeeperShortNoColor : shirt.ShortNoColor),
            .icon = icon};
}

// The surname is what follows the last space, so "Da Silva" gives "Silva". Without a space rfind
// returns npos, and adding 1 wraps it to 0, which keeps the whole name. Scale and baked keep their
// defaults.
PersonLook PersonLook::Of(const PlayerData& player, TeamKit kit, bool isKeeper, bool isCaptain)
{
    return {.isKeeper = isKeeper,
            .bodyType = player.BodyType,
            .head = player.Headnum,
            .skin = player.Skincolor,
            .kit = std::move(kit),
            .number = player.Number,
            .surname = player.LastName.substr(player.LastName.rfind(' ') + 1),
            .isCaptain = isCaptain};
}

engine::Asset<Texture> LoadKit(engine::Engine& engine, const std::string& folder, const std::string& shirt)
{
    const std::string path = "PlayerModel/Shirt/" + folder + "/" + shirt;
    const auto kit = PlayerModelManager::LoadLook<Texture>(engine, path, folder == "High_n");
    // A picture that isn't square is treated like a missing one.
    if (kit && kit->Pixels().Width() == kit->Pixels().Height()) return kit;
    engine::Log::Error("加载球衣失败 {}", shirt);
    return {};
}

// An outfield player of type 1 gets "PlayerModel/strong_Low_New_HQ", a goalkeeper of type 2
// "PlayerModel/strong_Low_Glove_HQ_S".
std::string BodyOf(const PersonLook& look)
{
    const char* build = look.bodyType == 2 ? "_S" : look.bodyType == 0 ? "_T" : "";
    return fmt::format("PlayerModel/strong_Low_{}_HQ{}", look.isKeeper ? "Glove" : "New", build);
}

std::string HeadOf(const engine::Engine& engine, const PersonLook& look)
{
    const auto hair = engine.resources.Find("PlayerModel/Head/Hair/" + std::to_string(look.head));
    return hair ? "PlayerModel/Hair/" + *hair : BodyOf(look);
}

// The tint is part of the head's texture, so the head's key has to contain the skin. Colours are
// rounded to three decimals there: 0.8201 and 0.8204 share a material. A kit with a number bears
// one person's print, so it is made anew on each call instead of being shared.
PersonMaterials MaterialsOf(engine::Engine& engine, const PersonLook& look, const std::string& kitFolder)
{
    auto& shared = engine.Get<SharedLooks>();
    const std::string skin = fmt::format("skin {:.3f} {:.3f} {:.3f}", look.skin.red, look.skin.green, look.skin.blue);
    const auto makeKit = [&] { return MakeKit(engine, look, kitFolder); };
    return {.skin = shared.Get(skin, [&] { return Material::Make("Lit", look.skin); }),
            .head = shared.Get(fmt::format("head {}, {}", look.head, skin), [&] { return MakeHead(engine, look); }),
            .kit = look.number.empty() ? shared.Get("kit " + kitFolder + look.kit.shirt, makeKit) : makeKit()};
}

SHumanoidInfo& CreatePersonModel(SceneObject& parent, const std::string& name, const PersonLook& look)
{
    engine::Engine& engine = parent.GetScene().GetEngine();
    SceneObject& model = stage::AddPrefab(parent, BodyOf(look));
    model.name = name;
    // Has to come before AddEffectRoots, which reads this scale to cancel it out.
    model.transform.SetLocalScale(look.scale);
    const PersonMaterials materials = MaterialsOf(engine, look, "Low_n");
    Cover(model, "Position/body_LOD", materials.skin);
    Cover(model, "Position/head/head_LOD", materials.head);
    Cover(model, "Position/shirt_LOD", materials.kit);
    SkinnedMeshCombiner::CombineMeshesEx(model, true, look.isCaptain);
    for (const char* level : {"head_LOD0", "head_LOD1", "head_LOD2"})
        if (auto* head = model.FindComponent<stage::MeshRenderer>(std::string("Position/head/") + level))
            head->mesh = engine.resources.Load<stage::Mesh>(HeadOf(engine, look) + "/" + level);

    auto& headLook = model.AddComponent<HeadLookController>();
    // First and last bone are the same, so this segment consists of the neck alone.
    headLook.segments = {{.firstTransform = "body/middle/spine/neck", .lastTransform = "body/middle/spine/neck"}};
    SHumanoidInfo& info = model.AddComponent<SHumanoidInfo>();
    AddEffectRoots(model, info);
    return info;
}

} // namespace drevan
