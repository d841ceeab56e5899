#include "presentation/PlayerModelManager.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/TeamData.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "math/GameLog.h"
#include "stage/Below.h"
#include "stage/effects/Particles.h"
#include "stage/Prefab.h"
#include "ui/ResourceManager.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr Vector3 kDefaultPos{0, -1.6f, 3.86f}, kMatchReadyPos{0, -1.6f, 5}, kLeftPos{-6, 0, 0}, kRightPos{6, 0, 0};
constexpr int32_t kKeeper = 1; ///< as a role
constexpr const char* kCommonController = "HighBodyIdle_Common";
constexpr const char* kInfoController = "HighBodyIdle_PlayerInfo";

bool IsKeeper(const PlayerData& player) { return player.Currole == kKeeper; }

/// Takes over the movements of a controller unless they are there already.
void SetController(PlayerHumanoidInfo& body, std::string_view name)
{
    stage::Animation& animator = *body.animator;
    if (body.controller == name) return;
    const std::string path = "UIAnimation/Player/" + std::string(name);
    const auto prefab = body.GetEngine().resources.Load<stage::Prefab>(path);
    const auto* source = prefab ? prefab->Original().GetComponent<stage::Animation>() : nullptr;
    if (!source) return engine::Log::Error("加在动画 ctrl 失败{}", name);
    body.controller = name;
    animator.Stop();
    animator.clips = source->clips;
}

/// His size beside others: taller ones are made a little less tall than they are.
Vector3 ScaleOf(const PlayerData& player)
{
    constexpr SFix kUsual = 178;
    const SFix height = (player.Height - kUsual) / SFix::kOneAndHalf + kUsual;
    const float scale = SFix::ToFloat(SFix::FromRatio(11, 10) * height / kUsual);
    const float wide = scale + static_cast<float>(player.BodyType) / 100;
    return {wide, scale, wide};
}

const Config::TeamShirtDefine* FindShirt(const Config::Table& tables, int32_t id)
{
    if (const auto* row = tables.GetTeamShirtByID(id)) return row;
    GameLog::Log("TeamShirt can't find {}", id);
    return tables.GetTeamShirtByID(1);
}

/// An effect on his body, made when it is needed first.
bool MakeEffect(const PlayerModelInfo& model, PlayerModelInfo::Place& effect, const std::string& name)
{
    if (effect || !model.humanoidInfo) return false;
    SceneObject& body = model.humanoidInfo->Object();
    const auto prefab = body.GetScene().GetEngine().resources.Load<stage::Prefab>("Effect/" + name);
    if (prefab) effect = &prefab->Instantiate(&body).transform;
    return bool(effect);
}

} // namespace

PlayerModelManager* Base::PlayerModelManager() const
{
    return facade().GetManager<drevan::PlayerModelManager>("PlayerModelManager");
}

void PlayerModelManager::LoadTeamLogoAndShirtAB()
{
    if (AppConst::DebugMode || (teamLogoAndShirtAB && teamLogoAndShirtMatchAB))
        teamLogoAndShirtABLoaded = true;
    else
        StartRoutine(LoadPackages());
}

engine::Routine PlayerModelManager::LoadPackages()
{
    for (const auto& [package, name] :
         {std::pair(&teamLogoAndShirtAB, TeamLogoAndShirtPath), {&teamLogoAndShirtMatchAB, TeamLogoAndShirtMatchPath}})
        if (!*package)
            co_await ResManager()->LoadAssetBundleAsync(
                engine::ToLower(name), [package = package](engine::AssetPackage* loaded) { *package = loaded; });
    teamLogoAndShirtABLoaded = true;
}

AnyAsset PlayerModelManager::LoadGoFromHotFixAB(const std::string& name) const
{
    return teamLogoAndShirtAB ? LoadAnyAsset(*teamLogoAndShirtAB, name) : AnyAsset();
}

// Portraits

PlayerModelManager::Model PlayerModelManager::GetPlayerModel(int32_t position, int32_t controller)
{
    Model model;
    while (!modelQueue.empty() && !(model && model->renderCamera)) { // some have ended with their scene
        model = modelQueue.front();
        modelQueue.pop_front();
    }
    if (!model || !model->renderCamera) model = BuildModel();
    if (!model) return {};
    model->IsDirty = false;
    SceneObject& camera = model->renderCamera->Object();
    camera.SetActive(true);
    if (position == 1 || position == 2) camera.transform.SetLocalPosition(position == 1 ? kLeftPos : kRightPos);
    model->GetImage();
    model->rollGO->SetLocalPosition(kDefaultPos);
    SetController(*model->humanoidInfo, controller == 0 ? kCommonController : kInfoController);
    return model;
}

PlayerModelManager::Model PlayerModelManager::BuildModel()
{
    constexpr int kSize = 680;
    constexpr float kFieldOfView = 20, kApart = 50;
    constexpr Vector3 kStudio{0, -500, 0}; // where no other camera looks
    engine::Resources& resources = GetEngine().resources;
    const auto rig = resources.Load<stage::Prefab>("RenderTexture/RenderImageCamera_n");
    const auto material = resources.Load<stage::Material>("RenderTexture/PlayerMat");
    if (!rig || !material) {
        engine::Log::Error("There is no template for portraits");
        return {};
    }
    SceneObject& room = GetEngine().scene.Create("PortraitRoom");
    room.transform.SetLocalPosition(kStudio + Vector3{0, 0, kApart * static_cast<float>(modelCount++ % 100)});

    auto model = std::make_shared<PlayerModelInfo>();
    SceneObject& camera = rig->Instantiate(&room);
    model->renderCamera = camera.GetComponent<stage::Camera>();
    model->rollGO = &camera.Find("RollGO")->transform;
    model->light = &camera.Find("Light")->transform;
    SceneObject& head = *camera.Find("RollGO/90070");
    model->headModel = &head.transform;
    model->headAnimator = head.GetComponent<stage::Animation>();
    auto& body = camera.Find("RollGO/High_body_skin_N")->AddComponent<PlayerHumanoidInfo>();
    body.Init();
    model->humanoidInfo = &body;

    model->renderTexture = engine::Asset<stage::Texture>::Make(kSize, kSize);
    model->renderCamera->fieldOfView = kFieldOfView;
    model->renderCamera->target = model->renderTexture;
    model->renderMaterial = engine::Asset<stage::Material>::Make(*material);
    model->renderMaterial->texture = model->renderTexture;
    return model;
}

void PlayerModelManager::RecylePlayerModel(const Model& model)
{
    if (!model || std::ranges::count(modelQueue, model)) return;
    for (const auto& effect : model->cardEffects)
        if (effect) effect->Object().SetActive(false);
    if (model->rollGO) model->rollGO->SetLocalRotation({});
    model->Reset();
    modelQueue.push_back(model);
}

void PlayerModelManager::ChangeRollGoPos(const Model& model, const std::string& panel) const
{
    if (model && model->rollGO) model->rollGO->SetLocalPosition(panel == "MacthReady" ? kMatchReadyPos : kDefaultPos);
}

void PlayerModelManager::ClearPool()
{
    for (const Model& model : modelQueue)
        model->Destroy();
    modelQueue.clear();
}

void PlayerModelManager::Clear()
{
    ClearPool();
    teamLogoAndShirtABLoaded = false;
    if (teamLogoAndShirtAB) ResManager()->UnloadAssetBundle(TeamLogoAndShirtPath);
    teamLogoAndShirtAB = {};
}

// What he wears

void PlayerModelManager::ShowPlayerModel(PlayerModelInfo& model, const TeamData& team)
{
    constexpr int32_t kNoRole = 0;
    const PlayerData* player = team.GetMaxPowerPlayer(kNoRole);
    if (player) ShowPlayerModel(model, *player, team);
}

void PlayerModelManager::ShowPlayerModel(PlayerModelInfo& model, const PlayerData& player, const TeamData& team,
                                         bool playAnimation)
{
    const bool isKeeper = IsKeeper(player), isCaptain = player.DatabaseID == team.LeaderDatabaseID;
    Dress(model, player, PersonLook::Of(player, TeamKit::Of(team, isKeeper), isKeeper, isCaptain));
    if (playAnimation) PlayAnimator(model, "start");
}

void PlayerModelManager::ShowPlayerModel(PlayerModelInfo& model, const PlayerData& player, int32_t shirtID,
                                         int32_t logoID, bool isCaptain)
{
    const auto tables = ConfigMgr::Instance().Table();
    const bool isKeeper = IsKeeper(player);
    const auto* shirt = FindShirt(*tables, shirtID);
    Dress(model, player,
          PersonLook::Of(player, shirt ? TeamKit::Of(*shirt, logoID, isKeeper) : TeamKit(), isKeeper, isCaptain));
    PlayAnimator(model, "start");
}

void PlayerModelManager::UpdateShirt(PlayerModelInfo& model, int32_t role, int32_t shirtID, int32_t logoID)
{
    constexpr int32_t kSameLogo = -1;
    const auto tables = ConfigMgr::Instance().Table();
    if (const auto* shirt = FindShirt(*tables, shirtID))
        model.look.kit = TeamKit::Of(*shirt, logoID == kSameLogo ? model.look.kit.icon : logoID, role == kKeeper);
    DressShirt(model);
}

void PlayerModelManager::Dress(PlayerModelInfo& model, const PlayerData& player, PersonLook look) const
{
    if (!model.humanoidInfo) return;
    model.look = std::move(look);
    model.skinColor = model.look.skin;
    const std::string shape = BodyOf(model.look);
    const auto setMesh = [&](stage::MeshRenderer* renderer, const char* part) {
        if (renderer) renderer->mesh = GetEngine().resources.Load<stage::Mesh>(shape + "/" + part);
    };
    setMesh(model.humanoidInfo->bodyMesh.Get(), "body_LOD0");
    setMesh(model.humanoidInfo->shirtMesh.Get(), "shirt_LOD0");
    if (model.headModel) setMesh(model.headModel->Object().GetComponent<stage::MeshRenderer>(), "head_LOD0");
    model.humanoidInfo->Show(model.look.isKeeper);
    DressShirt(model);

    const Vector3 scale = ScaleOf(player);
    for (engine::Transform* part : {&model.humanoidInfo->Object().transform, model.headModel.Get(), model.light.Get()})
        if (part) part->SetLocalScale(scale);
}

void PlayerModelManager::DressShirt(PlayerModelInfo& model) const
{
    if (!model.humanoidInfo) return;
    const PersonMaterials materials = MaterialsOf(GetEngine(), model.look, "High_n");
    const auto cover = [](stage::MeshRenderer* renderer, const engine::Asset<stage::Material>& material) {
        if (renderer) renderer->materials = {material};
    };
    cover(model.humanoidInfo->bodyMesh.Get(), materials.skin);
    cover(model.humanoidInfo->shirtMesh.Get(), materials.kit);
    if (model.headModel) cover(model.headModel->Object().GetComponent<stage::MeshRenderer>(), materials.head);
}

// What he does

void PlayerModelManager::PlayAnimator(PlayerModelInfo& model, const std::string& state) const
{
    model.animTriggerName.clear();
    stage::Animation* body = model.humanoidInfo ? model.humanoidInfo->animator.Get() : nullptr;
    for (stage::Animation* animator : {model.headAnimator.Get(), body})
        if (animator && animator->Play(state)) animator->Advance(0, 0);
}

void PlayerModelManager::PlayAnimatorSetTrigger(PlayerModelInfo& model, const std::string& trigger) const
{
    PlayAnimator(model, trigger);
    model.animTriggerName = trigger;
}

void PlayerModelManager::ShowLevelUpEffect(PlayerModelInfo& model) const
{
    if (!MakeEffect(model, model.lvUpEffect, "Effect_UI_LvUp") && !model.lvUpEffect) return;
    for (auto* particles : stage::ComponentsBelow<stage::Particles>(model.lvUpEffect->Object()))
        particles->Play();
}

void PlayerModelManager::ShowPlayerCardEffect(PlayerModelInfo& model, int32_t type) const
{
    if (type < 0 || type >= static_cast<int32_t>(model.cardEffects.size())) return;
    PlayerModelInfo::Place& effect = model.cardEffects[type];
    if (MakeEffect(model, effect, "Effect_UI_Card_P" + std::to_string(type)) || !effect) return;
    effect->Object().SetActive(false);
    effect->Object().SetActive(true);
}

} // namespace drevan
