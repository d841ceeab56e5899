/*
 * Provides the players for panels and for the card show. GetPlayerModel takes a portrait from a
 * queue or builds one, ShowPlayerModel dresses it and can start its movement, and
 * RecylePlayerModel puts it back for another panel. The card show is a single model of the same
 * type, which LoadPlayerShow creates, ShowOpenCardPlayerModel fills and ResetOpenCardPlayerModel
 * hides. Both kinds share SetUp and Dress. The look stored in the model lets UpdateShirt change
 * the kit alone.
 */
#include "presentation/PlayerModelManager.h"

#include "data/AppConst.h"
#include "data/ConfigMgr.h"
#include "data/TeamData.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "services/ResourceManager.h"
#include "stage/effects/Particles.h"
#include "stage/Graphics.h"
#include "stage/Prefab.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr Vector3 kDefaultPos{0, -1.6f, 3.86f}, kMatchReadyPos{0, -1.6f, 5}, kLeftPos{-6, 0, 0}, kRightPos{6, 0, 0};
constexpr int32_t kKeeper = 1; ///< the goalkeeper's role in PlayerData
constexpr const char* kCommonController = "HighBodyIdle_Common";
constexpr const char* kInfoController = "HighBodyIdle_PlayerInfo";

bool IsKeeper(const PlayerData& player) { return player.Currole == kKeeper; }

/// Gives the body the clips of a controller, unless it has them already.
void SetController(PlayerHumanoidInfo& body, std::string_view name)
{
    stage::Animation& animator = *body.animator;
    if (body.controller == name) return;
    const std::string path = "UIAnimation/Player/" + std::string(name);
    const auto prefab = body.GetEngine().resources.Load<stage::Prefab>(path);
    const auto* source = prefab ? prefab->Original().GetComponent<stage::Animation>() : nullptr;
    // The name is stored only after a successful load, so after a failure the body keeps its old
    // clips and the next call tries again.
    if (!source) return engine::Log::Error("加在动画 ctrl 失败{}", name);
    body.controller = name;
    animator.Stop();
    animator.clips = source->clips;
}

/// Returns the model's scale for the player's height and build.
Vector3 ScaleOf(const PlayerData& player)
{
    // A player of the usual height gets about 1.1. The build adds a hundredth per type to width
    // and depth only: type 2 gives about 1.12, 1.1 and 1.12, while type 0 leaves all three equal.
    const float scale = SFix::ToFloat(SFix::FromRatio(11, 10) * player.ShownHeight() / PlayerData::kUsualHeight);
    const float wide = scale + static_cast<float>(player.BodyType) / 100;
    return {wide, scale, wide};
}

const Config::TeamShirtDefine* FindShirt(const Config::Table& tables, int32_t id)
{
    if (const auto* row = tables.GetTeamShirtByID(id)) return row;
    engine::Log::Warning("TeamShirt has no row {}", id);
    // Row 1 stands in for a missing row; callers get null only if it is missing, too.
    return tables.GetTeamShirtByID(1);
}

/// Creates an effect on the player's body. Returns false if it already exists or can't be loaded.
bool MakeEffect(const PlayerModelInfo& model, PlayerModelInfo::Place& effect, const std::string& name)
{
    // False doesn't mean that there is no effect, so callers also look at the handle.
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

// The flag says that there is nothing left to wait for, not that the packages are there: debug
// mode sets it without loading them. LoadGoFromHotFixAB therefore checks the package itself.
void PlayerModelManager::LoadTeamLogoAndShirtAB()
{
    if (AppConst::DebugMode || (teamLogoAndShirtAB && teamLogoAndShirtMatchAB))
        teamLogoAndShirtABLoaded = true;
    else
        StartRoutine(LoadPackages());
}

// Loads one package after the other, skipping those it already has, and sets the flag after the
// last wait.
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
    // Takes the model that has waited longest. Those that lost a part in the meantime are dropped
    // from the queue on the way, and if no whole one is left, a new one is built.
    while (!model && !modelQueue.empty()) {
        if (modelQueue.front()->IsWhole()) model = modelQueue.front();
        modelQueue.pop_front();
    }
    if (!model) model = BuildModel();
    if (!model) return {};
    model->IsDirty = false;
    SceneObject& camera = model->renderCamera->Object();
    camera.SetActive(true);
    if (position == 1 || position == 2) camera.transform.SetLocalPosition(position == 1 ? kLeftPos : kRightPos);
    // Recycling destroyed the former image, so a reused model needs a new one.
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
    const auto rig = GetEngine().resources.Load<stage::Prefab>("RenderTexture/RenderImageCamera_n");
    if (!rig) {
        engine::Log::Error("The template for portraits is missing");
        return {};
    }
    SceneObject& room = GetEngine().scene.Create("PortraitRoom");
    // Rooms lie 50 apart along z, so that portraits keep out of each other's pictures: the third
    // model stands at z = 100. The places repeat after 100 rooms, so the 101st gets that of the
    // first.
    room.transform.SetLocalPosition(kStudio + Vector3{0, 0, kApart * static_cast<float>(modelCount++ % 100)});
    auto model = std::make_shared<PlayerModelInfo>();
    model->room = &room;
    SceneObject& camera = rig->Instantiate(&room);
    model->renderCamera = camera.GetComponent<stage::Camera>();
    model->renderCamera->fieldOfView = kFieldOfView;
    model->rollGO = &camera.Find("RollGO")->transform;
    SetUp(*model, "High_body_skin_N", {kSize, kSize});
    return model;
}

// Expects renderCamera and rollGO to be set, and a child called bodyName below rollGO. Light and
// head are optional. Afterwards the camera draws into a texture that the model's material shows.
void PlayerModelManager::SetUp(PlayerModelInfo& model, const std::string& bodyName, std::pair<int, int> size) const
{
    if (SceneObject* light = model.renderCamera->Object().Find("Light")) model.light = &light->transform;
    const SceneObject& holder = model.rollGO->Object();
    if (SceneObject* head = holder.Find("90070")) { // the name of the head in the prefabs
        model.headModel = &head->transform;
        model.headAnimator = head->GetComponent<stage::Animation>();
    }
    auto& body = holder.Find(bodyName)->AddComponent<PlayerHumanoidInfo>();
    body.Init();
    model.humanoidInfo = &body;

    model.renderTexture = engine::Asset<stage::Texture>::Make(size.first, size.second);
    model.renderTexture->hasMipmaps = true; // panels show the texture at smaller sizes
    model.renderCamera->target = model.renderTexture;
    const auto material = GetEngine().resources.Load<stage::Material>("RenderTexture/PlayerMat");
    // Each model needs a material of its own, because it holds the model's own texture. If they
    // shared the loaded one, all panels would show the same player.
    model.renderMaterial =
        material ? engine::Asset<stage::Material>::Make(*material) : engine::Asset<stage::Material>::Make("Flat");
    model.renderMaterial->texture = model.renderTexture;
}

void PlayerModelManager::RecylePlayerModel(const Model& model)
{
    // A model queued twice would be given to two panels at once.
    if (!model || std::ranges::count(modelQueue, model)) return;
    // Effects are only hidden, not destroyed, so that ShowPlayerCardEffect can switch them on
    // again.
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

// Reaches only the portraits that were given back. Those still in panels stay usable and can be
// recycled later.
void PlayerModelManager::ClearPool()
{
    for (const Model& model : modelQueue)
        model->Destroy();
    modelQueue.clear();
    DestoryOpenCardShowInfo();
}

void PlayerModelManager::Clear()
{
    ClearPool();
    teamLogoAndShirtABLoaded = false;
    if (teamLogoAndShirtAB) ResManager()->UnloadAssetBundle(TeamLogoAndShirtPath);
    // Without this, LoadPackages would take the unloaded package for present and skip it.
    teamLogoAndShirtAB = {};
}

// Clothes

void PlayerModelManager::ShowPlayerModel(PlayerModelInfo& model, const TeamData& team)
{
    constexpr int32_t kNoRole = 0;
    // Without such a player the model keeps what it wears.
    const PlayerData* player = team.GetMaxPowerPlayer(kNoRole);
    if (player) ShowPlayerModel(model, *player, team);
}

void PlayerModelManager::ShowPlayerModel(PlayerModelInfo& model, const PlayerData& player, const TeamData& team,
                                         bool playAnimation)
{
    const bool isKeeper = IsKeeper(player), isCaptain = player.DatabaseID == team.LeaderDatabaseID;
    Dress(model, player, PersonLook::Of(player, TeamKit::Of(team, isKeeper), isKeeper, isCaptain));
    // The card show passes false, because its timeline moves the player.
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

// Changes only the kit in the stored look, so number, surname and skin stay. The role just picks
// one of the row's two kits; body and gloves remain as Dress left them. A logo of -1 keeps the
// crest, and without a row the old kit is put on again.
void PlayerModelManager::UpdateShirt(PlayerModelInfo& model, int32_t role, int32_t shirtID, int32_t logoID)
{
    constexpr int32_t kSameLogo = -1;
    const auto tables = ConfigMgr::Instance().Table();
    if (const auto* shirt = FindShirt(*tables, shirtID))
        model.look.kit = TeamKit::Of(*shirt, logoID == kSameLogo ? model.look.kit.icon : logoID, role == kKeeper);
    DressShirt(model);
}

// Stores the look first, because the steps below read it from the model, as UpdateShirt does
// later. The meshes come from the same prefabs as on the pitch; it is the kit's picture that has a
// version for close views.
void PlayerModelManager::Dress(PlayerModelInfo& model, const PlayerData& player, PersonLook look) const
{
    if (!model.humanoidInfo) return;
    model.look = std::move(look);
    model.skinColor = model.look.skin;
    const std::string body = BodyOf(model.look);
    const auto setMesh = [&](stage::MeshRenderer* renderer, const std::string& mesh) {
        if (renderer) renderer->mesh = GetEngine().resources.Load<stage::Mesh>(mesh);
    };
    setMesh(model.humanoidInfo->bodyMesh.Get(), body + "/body_LOD0");
    setMesh(model.humanoidInfo->shirtMesh.Get(), body + "/shirt_LOD0");
    if (model.headModel)
        setMesh(model.headModel->Object().GetComponent<stage::MeshRenderer>(),
                HeadOf(GetEngine(), model.look) + "/head_LOD0");
    model.humanoidInfo->Show(model.look.isKeeper);
    DressShirt(model);

    // Body, head and light are separate objects, so each needs the scale. Otherwise the head
    // wouldn't fit the body.
    const Vector3 scale = ScaleOf(player);
    for (engine::Transform* part : {&model.humanoidInfo->Object().transform, model.headModel.Get(), model.light.Get()})
        if (part) part->SetLocalScale(scale);
}

// Renews skin and head as well as the shirt, all from model.look. A kit with a number isn't
// shared, so each call paints a new one.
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

// Movements and effects

void PlayerModelManager::PlayAnimator(PlayerModelInfo& model, const std::string& state) const
{
    model.animTriggerName.clear();
    stage::Animation* body = model.humanoidInfo ? model.humanoidInfo->animator.Get() : nullptr;
    // Head and body have animators of their own and get the same state together, to keep in step.
    // One that is missing or whose Play fails is passed over.
    for (stage::Animation* animator : {model.headAnimator.Get(), body})
        if (animator && animator->Play(state)) animator->Advance(0, 0);
}

void PlayerModelManager::PlayAnimatorSetTrigger(PlayerModelInfo& model, const std::string& trigger) const
{
    // PlayAnimator clears animTriggerName, so the name has to be stored after it.
    PlayAnimator(model, trigger);
    model.animTriggerName = trigger;
}

void PlayerModelManager::ShowLevelUpEffect(PlayerModelInfo& model) const
{
    // Gives up only if there is neither a new nor an earlier effect; either kind is started below.
    if (!MakeEffect(model, model.lvUpEffect, "Effect_UI_LvUp") && !model.lvUpEffect) return;
    for (auto* particles : model.lvUpEffect->Object().GetComponentsBelow<stage::Particles>())
        particles->Play();
}

void PlayerModelManager::ShowPlayerCardEffect(PlayerModelInfo& model, int32_t type) const
{
    // There are slots for the types 0 to 4; type 3 loads "Effect/Effect_UI_Card_P3".
    if (type < 0 || type >= static_cast<int32_t>(model.cardEffects.size())) return;
    PlayerModelInfo::Place& effect = model.cardEffects[type];
    // A new effect needs no restart. An older one is switched off and on, which also brings back
    // one that recycling has hidden.
    if (MakeEffect(model, effect, "Effect_UI_Card_P" + std::to_string(type)) || !effect) return;
    effect->Object().SetActive(false);
    effect->Object().SetActive(true);
}

// The card show

void PlayerModelManager::LoadPlayerShow(int32_t type)
{
    showType = type;
    engine::Resources& resources = GetEngine().resources;
    // An intact show is kept and only gets another timeline. Otherwise its remains are cleared
    // first, which also sets CanShowOpenCardAnim to false, and it stays so if the prefab can't be
    // loaded.
    if (!HasCardShow()) {
        DestoryOpenCardShowInfo();
        openCardShowInfo = std::make_shared<PlayerModelInfo>();
        const auto card = resources.Load<stage::Prefab>("Card/Card");
        if (!card) return;
        SceneObject& root = card->Instantiate();
        PlayerModelInfo& model = *openCardShowInfo;
        model.root = &root;
        model.playableDirector = root.GetComponent<stage::Director>();
        model.renderCamera = root.FindComponent<stage::Camera>("Camera");
        model.rollGO = &root.Find("GameObject/Player/Move")->transform;
        model.oppPlayer = root.Find("GameObject/Player2");
        model.oppShirtMesh = root.FindComponent<stage::MeshRenderer>("GameObject/Player2/Move2/High_body_skin/shirt");
        const auto& graphics = GetEngine().Get<stage::Graphics>();
        SetUp(model, "Celebration_body", {graphics.ScreenWidth(), graphics.ScreenHeight()});
        // Hidden until ShowOpenCardPlayerModel has dressed the players and bound the tracks.
        root.SetActive(false);
    }
    openCardShowInfo->playableDirector->timeline = resources.Load<stage::Timeline>("Card/Card0" + std::to_string(type));
    openCardShowInfo->playableDirector->starts = true;
    CanShowOpenCardAnim = true;
}

bool PlayerModelManager::HasCardShow() const
{
    return openCardShowInfo && openCardShowInfo->root && openCardShowInfo->playableDirector &&
           openCardShowInfo->IsWhole();
}

PlayerModelManager::Model PlayerModelManager::GetOpenCardShowInfo() const
{
    if (!HasCardShow()) return {};
    // ResetOpenCardPlayerModel destroys the image, so it is made again on demand.
    openCardShowInfo->GetImage();
    return openCardShowInfo;
}

void PlayerModelManager::ShowOpenCardPlayerModel(PlayerModelInfo& model, const PlayerData& player, const TeamData& team)
{
    constexpr int32_t kAlone = 2;
    if (!model.root || !model.playableDirector || !model.humanoidInfo) return;
    if (model.oppPlayer) model.oppPlayer->SetActive(showType != kAlone);
    if (showType != kAlone) DressOpponent(model, team);
    ShowPlayerModel(model, player, team, false);
    const auto& timeline = model.playableDirector->timeline;
    SceneObject* const acting[] = {&model.humanoidInfo->Object(),
                                   model.headModel ? &model.headModel->Object() : nullptr};
    // Track 0 moves the body and track 1 the head, so the order of the timeline's tracks matters.
    // Further tracks are left as they are, and without a timeline nothing is bound.
    for (size_t track = 0; timeline && track < std::min(timeline->tracks.size(), std::size(acting)); ++track)
        model.playableDirector->Bind(*timeline->tracks[track], acting[track]);
    model.root->SetActive(true);
}

/// Dresses the card show's second player in the team's second kit.
void PlayerModelManager::DressOpponent(PlayerModelInfo& model, const TeamData& team) const
{
    const auto tables = ConfigMgr::Instance().Table();
    const auto* shirt = FindShirt(*tables, team.ShirtIDPool.size() >= 2 ? team.ShirtIDPool[1] : team.ShirtID);
    if (!shirt || !model.oppShirtMesh) return;
    // Only the kit is given, so skin and head are the defaults of PersonLook, and the kit has no
    // number and can be shared.
    const PersonMaterials materials =
        MaterialsOf(GetEngine(), {.kit = TeamKit::Of(*shirt, team.Icon, false)}, "High_n");
    const SceneObject& body = *model.oppShirtMesh->Object().Parent();
    for (const auto& [part, material] :
         {std::pair("shirt", &materials.kit), {"body", &materials.skin}, {"head", &materials.head}})
        if (auto* renderer = body.FindComponent<stage::MeshRenderer>(part)) renderer->materials = {*material};
}

// The show stays in the scene, so that the next LoadPlayerShow only has to change the timeline.
void PlayerModelManager::ResetOpenCardPlayerModel() const
{
    if (!openCardShowInfo || !openCardShowInfo->root) return;
    openCardShowInfo->ForgetImage();
    openCardShowInfo->root->SetActive(false);
}

void PlayerModelManager::DestoryOpenCardShowInfo()
{
    if (openCardShowInfo) {
        // GetImage creates the image at the top of the scene, so destroying the root alone could
        // leave it behind. Camera and bodies lie below the root and go with it.
        openCardShowInfo->ForgetImage();
        if (openCardShowInfo->root) openCardShowInfo->root->Destroy();
    }
    openCardShowInfo.reset();
    CanShowOpenCardAnim = false;
}

} // namespace drevan
