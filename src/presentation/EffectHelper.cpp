/*
 * Lends out effects from object pools that are keyed by effect name alone. PreloadEffects creates
 * the pools a match is likely to need, from a fixed stock and from the tables; SpawnEffect adds a
 * missing one on demand. Both go through CreatePool, which leaves an existing pool as it is. A
 * spawned effect goes back through ReleaseEffect.
 */
#include "presentation/EffectHelper.h"

#include "data/ConfigMgr.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "engine/Log.h"
#include "match/Match.h"
#include "presentation/MotionTrialEx.h"
#include "presentation/ObjectPoolManager.h"
#include "presentation/SkinnedMeshEffect.h"
#include "services/SceneBattleResManager.h"
#include "services/Util.h"
#include "stage/ComponentNames.h"
#include "stage/Prefab.h"
#include "stage/screen/Canvas.h"

namespace drevan {

using engine::SceneObject;

namespace {

constexpr std::string_view kFolder = "Effect", kScreenFolder = "Effect/SkillUI";

/// An effect that any match may need, and how many copies of it.
struct Stock {
    std::string_view name;
    // Handed to the pool unchanged: 4 and 10 ask for four copies at first and ten at most.
    int initial, max;
    std::string_view folder = kFolder;
};
constexpr Stock kUsual[] = {
    {"Target_Ring", 2, 5},
    {"Fx_chain3", 4, 10},
    {"Fx_chain1", 2, 5},
    {"Fx_body_strike3", 2, 5},
    {"Fx_body_shield_through", 2, 5},
    {"Fx_body_skill21_2scr", 2, 5},
    {"Fx_body_fast3", 11, 25},
    {"Fx_body_buff2", 11, 25},
    {"Fx_Tactics_Blue", 1, 2},
    {"Fx_body_buff5_blue", 1, 2},
    {"Fx_body_buff5_red", 1, 2},
    {"Fx_body_buff5_yellow", 1, 2},
    {"Fx_body_buff5_green", 1, 2},
    {"Fx_body_buff1_Yellow", 2, 3},
    {"TacticLine", 4, 10, kScreenFolder},
    {EffectHelper::TacticLineActEffect, 4, 10, kScreenFolder},
};

// Table fields may hold either form; CreatePool passes over both without logging an error.
bool IsNone(std::string_view name) { return name.empty() || name == "0"; }

ObjectPoolManager& PoolsFor(SceneObject& parent)
{
    // A manager known to the facade is shared, so Clear acts on that one too. Otherwise a separate
    // one is created beneath `parent`.
    auto* known = parent.GetScene().GetEngine().facade->GetManager<ObjectPoolManager>("ObjectPoolManager");
    return known ? *known : parent.GetScene().Create("Pools", &parent).AddComponent<ObjectPoolManager>();
}

} // namespace

EffectHelper::EffectHelper(SceneObject& parent) : parent(parent), pools(&PoolsFor(parent))
{
    auto& names = parent.GetScene().GetEngine().Get<stage::ComponentNames>();
    names.Add<MotionTrialEx>("MotionTrialEx");
    names.Add<MotionTrailRenderer>("MotionTrailRenderer");
    names.Add<SkinnedMeshEffect>("SkinnedMeshEffect");
}

void EffectHelper::PreloadEffects(const Match& match)
{
    // These come first because the first pool for a name wins: an ability that also uses
    // Fx_body_fast3 leaves its 11 and 25 in place instead of 2 and 5.
    for (const Stock& stock : kUsual)
        CreatePool(stock.folder, stock.name, stock.initial, stock.max);
    const auto table = ConfigMgr::Instance().Table();
    for (const auto& routine : table->TeamTacticRoutine)
        CreatePool(kFolder, routine.EffectPrefab, 5, 10);

    // Serves techniques and skills alike. An id that the table doesn't know arrives as null and is
    // skipped.
    const auto preload = [&](const auto* ability) {
        if (!ability) return;
        for (const std::string& effect : ability->Effect)
            CreatePool(kFolder, effect, 2, 5);
        CreatePool(kScreenFolder, ability->ShowUI, 1, 5);
        for (const int32_t id : ability->BuffID)
            if (const auto* buff = table->GetPlayerBuffByID(id)) CreatePool(kFolder, buff->EffectPrefab, 2, 5);
    };
    // Sets, so that an ability shared by several players or by both sides is looked up once.
    std::set<int32_t> techniques, skills;
    for (const int32_t side : {0, 1}) {
        match.TeamAt(side).CollectTechniqueIds(techniques);
        match.TeamAt(side).CollectSkillIds(skills);
    }
    for (const int32_t id : techniques)
        preload(table->GetPlayerTechListByID(id));
    for (const int32_t id : skills)
        preload(table->GetPlayerSkillListByID(id));
}

void EffectHelper::CreatePool(std::string_view folder, std::string_view name, int initial, int max)
{
    // The folder isn't part of the key, so a name that exists in both folders gets a single pool,
    // from whichever was asked for first.
    if (IsNone(name) || pools->GetPool(std::string(name))) return;
    const std::string path = std::string(folder) + "/" + std::string(name);
    const auto* matchResources = SceneBattleResManager::inst;
    // The match's resources replace the general ones when they exist; if they lack the prefab, the
    // other source isn't tried. The path for Fx_chain1 is "Effect/Fx_chain1".
    const auto prefab = matchResources ? matchResources->GetEffectObj(path, name)
                                       : parent.GetScene().GetEngine().resources.Load<stage::Prefab>(path);
    if (!prefab) return engine::Log::Error("找不到特效资源{}", name);
    // Held as long as the pools, which receive the prefab's original.
    prefabs.push_back(prefab);
    pools->CreatePool(std::string(name), initial, max, prefab->Original());
}

SceneObject* EffectHelper::SpawnEffect(std::string_view name, SceneObject& place)
{
    // Does nothing for a preloaded name, even one from the screen folder. Other names get a small
    // pool on first use.
    CreatePool(kFolder, name, 1, 10);
    SceneObject* effect = pools->Get(std::string(name));
    if (!effect) return nullptr;
    effect->name = name;
    effect->SetParent(&place, false);
    // A reused copy may still have the placement of its last use. Set after the parent, these
    // values are relative to `place`.
    effect->transform.SetLocalPosition({});
    effect->transform.SetLocalRotation({});
    effect->transform.SetLocalScale({1, 1, 1});
    return effect;
}

void EffectHelper::ReleaseEffect(std::string_view name, SceneObject& effect)
{
    // The name has to be the one given to SpawnEffect, since it selects the pool.
    if (pools) pools->Release(std::string(name), effect);
}

SceneObject& EffectHelper::GetScreenEffectRoot()
{
    constexpr int kBeneathAll = -10;
    // Created on the first call and then reused; Clear leaves it in place.
    if (!screenRoot) {
        screenRoot = &parent.GetScene().Create("ScreenEffectRoot", &parent);
        auto& screen = screenRoot->AddComponent<stage::Canvas>();
        screen.order = kBeneathAll;
        screen.camera = Util::StageCamera(parent.GetScene());
    }
    return *screenRoot;
}

void EffectHelper::Clear()
{
    // The pools go before the prefabs they were made from.
    if (pools) pools->Clear();
    prefabs.clear();
}

} // namespace drevan
