/*
 * Makes player models, their parts and PlayerModelManager available to scripts under fixed string
 * names. Types are described to a script::State through script::Class, mostly with pointers to
 * members; lambdas stand in where a member is a template or an overload. Scripts refer to the
 * strings, so renaming a C++ member changes nothing for them, while changing a string does.
 */
#include "data/PlayerData.h"
#include "data/TeamData.h"
#include "presentation/PlayerModelManager.h"
#include "script/Class.h"

namespace drevan {

namespace {

// Turns an empty picture into a default AnyAsset instead of one that wraps an empty sprite asset.
AnyAsset OrNil(const engine::Asset<stage::Sprite>& picture) { return picture ? AnyAsset(picture) : AnyAsset(); }

} // namespace

void RegisterPlayerModelManager(script::State& state)
{
    script::Class<stage::Camera>(state, "Camera")
        .Base<engine::Component>()
        .Field("fieldOfView", &stage::Camera::fieldOfView);
    // Registered with its base alone, so no fields or functions of MeshRenderer itself are added
    // here.
    script::Class<stage::MeshRenderer>(state, "MeshRenderer").Base<engine::Component>();

    using Body = PlayerHumanoidInfo;
    script::Class<Body> body(state, "PlayerHumanoidInfo");
    body.Base<engine::Component>().Function("Init", &Body::Init).Function("Show", &Body::Show);
    body.Field("animator", &Body::animator);
    // The list takes its element type from the first pair, which is why only that one is spelled
    // std::pair. Each further member pointer has to fit the type of &Body::body, or the loop does
    // not compile.
    for (const auto& [name, part] : {std::pair("body", &Body::body),
                                     {"number", &Body::number},
                                     {"shirt", &Body::shirt},
                                     {"leader", &Body::leader},
                                     {"label01", &Body::label01},
                                     {"label03", &Body::label03},
                                     {"wrister", &Body::wrister},
                                     {"hand", &Body::hand},
                                     {"glove", &Body::glove}})
        body.Field(name, part);

    for (const auto& [name, part] : {std::pair("bodyMesh", &Body::bodyMesh),
                                     {"handMesh", &Body::handMesh},
                                     {"numberMesh", &Body::numberMesh},
                                     {"shirtMesh", &Body::shirtMesh}})
        body.Field(name, part);

    using Info = PlayerModelInfo;
    script::Class<Info> info(state, "PlayerModelInfo");
    // Of the classes registered here, only this one gets a constructor, so scripts can create a
    // PlayerModelInfo themselves as well as receive one from GetPlayerModel.
    info.Base<IsDirtyClass>()
        .Constructor<>()
        .Field("animTriggerName", &Info::animTriggerName)
        .Field("skinColor", &Info::skinColor)
        .Field("cardEffects", &Info::cardEffects)
        .Function("Destroy", &Info::Destroy)
        .Field("root", &Info::root)
        .Field("renderCamera", &Info::renderCamera)
        .Field("rollGO", &Info::rollGO)
        .Field("oppPlayer", &Info::oppPlayer)
        .Field("oppShirtMesh", &Info::oppShirtMesh)
        .Field("light", &Info::light)
        .Field("humanoidInfo", &Info::humanoidInfo)
        .Field("headModel", &Info::headModel)
        .Field("headAnimator", &Info::headAnimator)
        .Field("image", &Info::image)
        .Field("renderTexture", &Info::renderTexture)
        .Field("renderMaterial", &Info::renderMaterial)
        .Field("lvUpEffect", &Info::lvUpEffect)
        .Field("playableDirector", &Info::playableDirector);

    using Manager = PlayerModelManager;
    using On = std::optional<bool>;
    // The alias above makes Manager mean PlayerModelManager in this function, so the base has to
    // be written drevan::Manager. C++ default arguments are not part of a function pointer, so the
    // ShowPlayerModel lambdas take optionals and repeat the header's defaults: a missing play
    // becomes true, a missing isCaptain false. Change both places together. updateLogo has no
    // effect, but keeps play in fifth place.
    script::Class<Manager>(state, "PlayerModelManager")
        .Base<drevan::Manager>()
        .Constant("TeamLogoAndShirtPath", Manager::TeamLogoAndShirtPath)
        .Constant("TeamLogoAndShirtMatchPath", Manager::TeamLogoAndShirtMatchPath)
        .Field("teamLogoAndShirtABLoaded", &Manager::teamLogoAndShirtABLoaded)
        .Function("LoadTeamLogoAndShirtAB", &Manager::LoadTeamLogoAndShirtAB)
        .Function("GetTeamShirtorLogo",
                  [](const Manager& manager, const std::string& path, const std::string& name) {
                      // A member template has no single address to register, so the lambda fixes
                      // the type to Sprite. For the name "7.tga" the package is asked for "7.tga",
                      // then "7.png", and then the built-in resources for path. Without the
                      // package the result is empty at once and path is not tried.
                      return OrNil(manager.GetTeamShirtorLogo<stage::Sprite>(path, name));
                  })
        .Function("GetTeamShirtorLogoMatch",
                  [](const Manager& manager, const std::string& path, const std::string& name) {
                      return OrNil(manager.GetTeamShirtorLogoMatch<stage::Sprite>(path, name));
                  })
        .Function("LoadGoFromHotFixAB", &Manager::LoadGoFromHotFixAB)
        .Function("GetPlayerModel", &Manager::GetPlayerModel)
        .Function("RecylePlayerModel", &Manager::RecylePlayerModel)
        .Function("ShowPlayerModel",
                  [](Manager& manager, Info& model, const TeamData& team) { manager.ShowPlayerModel(model, team); })
        .Function("ShowPlayerModel",
                  [](Manager& manager, Info& model, const PlayerData& player, const TeamData& team, On /*updateLogo*/,
                     On play) { manager.ShowPlayerModel(model, player, team, play.value_or(true)); })
        .Function("ShowPlayerModel",
                  [](Manager& manager, Info& model, const PlayerData& player, int32_t shirt, int32_t logo,
                     On isCaptain) { manager.ShowPlayerModel(model, player, shirt, logo, isCaptain.value_or(false)); })
        .Function("ShowPlayerModel",
                  [](Manager& manager, Info& model, const script::Table& player, const std::string& /*number*/,
                     int32_t shirt, int32_t logo, On isCaptain) {
                      // The PlayerData built from the script's table is a temporary that lives
                      // until this call returns, so ShowPlayerModel must not keep a reference to
                      // it. The unnamed string is ignored, but holds its place before shirt and
                      // logo.
                      manager.ShowPlayerModel(model, PlayerData(player), shirt, logo, isCaptain.value_or(false));
                  })
        .Function("UpdateShirt", &Manager::UpdateShirt)
        .Function("PlayAnimator", &Manager::PlayAnimator)
        .Function("PlayAnimatorSetTrigger", &Manager::PlayAnimatorSetTrigger)
        .Function("ShowLevelUpEffect", &Manager::ShowLevelUpEffect)
        .Function("ShowPlayerCardEffect", &Manager::ShowPlayerCardEffect)
        .Function("ChangeRollGoPos", &Manager::ChangeRollGoPos)
        .Field("openCardShowInfo", &Manager::openCardShowInfo)
        .Field("CanShowOpenCardAnim", &Manager::CanShowOpenCardAnim)
        .Function("LoadPlayerShow", &Manager::LoadPlayerShow)
        .Function("GetOpenCardShowInfo", &Manager::GetOpenCardShowInfo)
        .Function("ShowOpenCardPlayerModel", &Manager::ShowOpenCardPlayerModel)
        .Function("ResetOpenCardPlayerModel", &Manager::ResetOpenCardPlayerModel)
        .Function("DestoryOpenCardShowInfo", &Manager::DestoryOpenCardShowInfo)
        .Function("ClearPool", &Manager::ClearPool)
        .Function("Clear", &Manager::Clear);
}

} // namespace drevan
