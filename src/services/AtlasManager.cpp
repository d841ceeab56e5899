/*
 * Counts the panels that use each UI package and keeps its asset package open as long as one of
 * its UI packages is loaded. An add goes through IsLoaded, Load and AddHolder, and
 * RemoveAltalsPackage undoes it. Scene sets take the same path, with the manager itself as the
 * holder. Routines run over several frames, so the maps may change at each co_await, and `waits`
 * lets a removal cancel an add that hasn't finished. InitAtals has to fill the sets before
 * LoadSceneAtlas or UnLoadAtlas can do anything with them.
 */
#include "services/AtlasManager.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "math/GameLog.h"
#include "script/Convert.h"
#include "services/MatchDataManager.h"
#include "services/ResourceManager.h"
#include "services/Util.h"
#include "stage/screen/UiPackages.h"

#include <algorithm>

namespace drevan {

namespace {

constexpr const char* kOwn = "AtlasManager"; ///< the "panel" of packages that the manager itself holds

// Lower-cases the name first, so that "Hall" and "hall" lead to the same file.
std::string FileOf(std::string_view assetPackage)
{
    return engine::AssetPackage::FileName(engine::ToLower(assetPackage));
}

} // namespace

void AtlasManager::InitAtals(const script::Table& sceneAtlas, const Atlases& assetPackages)
{
    // The four player heads below are entered even if `assetPackages` lacks them, so a filled
    // playerHeads shows that InitAtals has run.
    if (!playerHeads.empty()) throw script::Error("call Clear before calling InitAtals again");
    const auto add = [&](Atlases& atlases, const std::string& name) {
        const auto found = assetPackages.find(name);
        atlases.try_emplace(name, found == assetPackages.end() ? "" : found->second);
    };
    for (const char* heads :
         {"PlayerHeadAtlasAl", "PlayerHeadEX1AtlasAl", "PlayerHeadEX2AtlasAl", "PlayerHeadEX3AtlasAl"})
        add(playerHeads, heads);
    // The keys are those of the script table, and two of them are spelled with underscores, unlike
    // the enum. The references stay valid while further sets are created, because a std::map
    // doesn't move its elements.
    const std::pair<const char*, Atlases&> all[] = {
        {"EnterLoginLoad", sets[SceneAtlas::EnterLoginLoad]},
        {"EnterMain_Hall_Load", sets[SceneAtlas::EnterMainHallLoad]},
        {"EnterMain_Glory_Load", sets[SceneAtlas::EnterMainGloryLoad]},
        {"EnterBattleLoad", sets[SceneAtlas::EnterBattleLoad]},
        {"EnterMainDel", sets[SceneAtlas::EnterMainDel]},
        {"EnterBattleDel", sets[SceneAtlas::EnterBattleDel]},
        {"EnterGloryDel", sets[SceneAtlas::EnterGloryDel]},
        {"Stay", sets[SceneAtlas::Stay]},
        {"BattleFinishStay", battleFinishStay},
    };
    for (const auto& [key, atlases] : all)
        for (const std::string& name : sceneAtlas.Get<script::Value>(key).As<std::vector<std::string>>())
            add(atlases, name);
}

void AtlasManager::Clear()
{
    // Routines stop first, so that no set goes on loading into the emptied maps. Adds that run in
    // a caller's own routine are ended through isOver instead.
    StopRoutines();
    for (const auto& wait : waits)
        if (const auto waiting = wait.lock()) waiting->isOver = true;
    // UI packages go before the asset packages that they were read from, as in
    // RemoveAltalsPackage.
    for (const auto& [package, holders] : packages)
        GetEngine().Get<stage::UiPackages>().Remove(package);
    for (const auto& [assetPackage, uiPackages] : assetBundles)
        ResManager()->UnloadAssetBundle(assetPackage);
    packages.clear();
    assetBundles.clear();
    sets.clear();
    battleFinishStay.clear();
    playerHeads.clear();
    atalsLoaded = false;
}

void AtlasManager::AddPackage(const std::string& package, const std::string& assetPackage, const std::string& panel)
{
    // A failed load adds no holder, so `packages` gets no entry for a package that isn't there.
    if (IsLoaded(package) || Load(package, assetPackage)) AddHolder(package, panel);
}

engine::Routine AtlasManager::OnAddPackageAsync(std::string package, std::string assetPackage, std::string panel,
                                                bool isSync)
{
    if (isSync && !IsLoaded(package)) {
        // The routine owns this record and `waits` only refers to it, so the record expires by
        // itself when the routine ends or is stopped.
        const auto waiting = std::make_shared<Waiting>(Waiting{package, panel, FileOf(assetPackage)});
        std::erase_if(waits, [](const auto& wait) { return wait.expired(); });
        waits.push_back(waiting);
        bool isOpen = false;
        co_await ResManager()->LoadAssetBundleAsync(waiting->file,
                                                    [&](const engine::AssetPackage* opened) { isOpen = opened; });
        // The panel was closed, or Clear was called, while the file was being opened. Nobody would
        // release the package now, so it isn't added, and the file is given back.
        if (waiting->isOver) {
            UnloadIfUnused(assetPackage);
            co_return;
        }
        waiting->isOver = true;
        if (!isOpen) {
            engine::Log::Error("The asset package {} of {} can't be loaded", assetPackage, package);
            co_return;
        }
    }
    AddPackage(package, assetPackage, panel); // another panel may have added the package in the meantime
}

bool AtlasManager::IsLoaded(const std::string& package)
{
    // If the package has vanished from UiPackages, its entry is dropped with all holders. The
    // caller then loads it again and counting starts anew.
    if (!packages.contains(package)) return false;
    if (GetEngine().Get<stage::UiPackages>().Has(package)) return true;
    GameLog::Error("UI package {} was removed although it is still in use", package);
    packages.erase(package);
    return false;
}

bool AtlasManager::Load(const std::string& package, const std::string& assetPackage)
{
    engine::AssetPackage* assets = ResManager()->LoadAssetBundle(FileOf(assetPackage));
    if (!assets) {
        engine::Log::Error("The asset package {} of {} can't be loaded", assetPackage, package);
        return false;
    }
    auto& uiPackages = GetEngine().Get<stage::UiPackages>();
    // The name of the asset is built from the package: "Common" is read from "Common_ui.bytes".
    // Whether this worked is asked with Has afterwards.
    uiPackages.Add(*assets, package + "_ui.bytes");
    if (uiPackages.Has(package)) {
        // The 1 only marks the package as present. RemoveAltalsPackage erases the entry whatever
        // its number.
        assetBundles[assetPackage][package] = 1;
        return true;
    }
    engine::Log::Error("AddPackage Error : {}", package);
    UnloadIfUnused(assetPackage);
    return false;
}

void AtlasManager::AddHolder(const std::string& package, const std::string& panel)
{
    int& count = packages[package][panel];
    // Scene sets may overlap, so a repeated add by the manager is normal: its count stays 1 and
    // nothing is logged. For a panel, the count serves only this message.
    if (count > 0 && panel == kOwn) return;
    if (++count > 1) GameLog::Error("界面{}重复加载图集{},加载次数为{}", panel, package, count);
}

void AtlasManager::RemoveAltalsPackage(const std::string& package, const std::string& assetPackage,
                                       const std::string& panel, bool isPanelRemove)
{
    // Cancels adds that still wait for their file. Otherwise a panel closed early would become a
    // holder after its removal.
    for (const auto& wait : waits)
        if (const auto waiting = wait.lock(); waiting && waiting->package == package && waiting->panel == panel)
            waiting->isOver = true;
    const auto held = packages.find(package);
    // Erasing the panel drops its whole count. With holders A: 2 and B: 1, removing A leaves B and
    // the package stays; removing B then goes on to unload it.
    if (held == packages.end() || held->second.erase(panel) == 0 || !held->second.empty()) return;
    // The manager takes over as holder, so that UnLoadAtlas can release the package later.
    if (isPanelRemove && sets[SceneAtlas::Stay].contains(package)) {
        held->second[kOwn] = 1;
        return;
    }
    packages.erase(held);
    GetEngine().Get<stage::UiPackages>().Remove(package);
    const auto bundle = assetBundles.find(assetPackage);
    // `assetPackage` must be the name used for adding, apart from upper and lower case, or the
    // search ends here and the file stays open.
    if (bundle == assetBundles.end() || bundle->second.erase(package) == 0 || !bundle->second.empty()) return;
    // This entry has to go first, because UnloadIfUnused keeps a file whose asset package is still
    // listed.
    assetBundles.erase(bundle);
    UnloadIfUnused(assetPackage);
}

// A file is also kept while another add waits for it, even though none of its UI packages is
// loaded yet.
void AtlasManager::UnloadIfUnused(const std::string& assetPackage)
{
    const std::string file = FileOf(assetPackage);
    const bool isAwaited = std::ranges::any_of(waits, [&](const auto& wait) {
        const auto waiting = wait.lock();
        return waiting && !waiting->isOver && waiting->file == file;
    });
    if (!isAwaited && !assetBundles.contains(assetPackage)) ResManager()->UnloadAssetBundle(file);
}

void AtlasManager::AddPackageAsync(std::vector<std::string> names, Atlases assetPackages, std::string panel)
{
    StartRoutine(AddAll(std::move(names), std::move(assetPackages), std::move(panel)));
}

// The parameters are taken by value because the routine outlives the call that starts it. A
// package that fails is logged and skipped, and the script function is still called.
engine::Routine AtlasManager::AddAll(std::vector<std::string> names, Atlases assetPackages, std::string panel)
{
    for (const std::string& name : names)
        co_await OnAddPackageAsync(name, assetPackages[name], panel, true);
    Util::CallMethod("Game", "PanelAddPackageAsyncCallBack", {panel});
}

void AtlasManager::LoadSceneAtlas(SceneAtlas set, float start, float end, int noticeProgressType)
{
    atalsLoaded = false;
    ++setsBegun;
    // Relies on the order of the enum. Other values load nothing and only report `end`.
    const bool isLoadSet = set >= SceneAtlas::EnterLoginLoad && set <= SceneAtlas::EnterBattleLoad;
    // Adds the player heads for this match to the set. Entries that the set already has are kept.
    if (set == SceneAtlas::EnterBattleLoad && MatchDataManager())
        sets[set].merge(MatchDataManager()->GetBattleHeadAtlas(playerHeads));
    StartRoutine(LoadSet(isLoadSet ? sets[set] : Atlases(), start, end, noticeProgressType));
}

engine::Routine AtlasManager::LoadSet(Atlases set, float start, float end, int noticeProgressType)
{
    const auto report = [this, noticeProgressType](float progress) {
        if (onProgress) onProgress(noticeProgressType, progress);
    };
    // With start 0, end 100 and four packages, a step is 98 / 4 = 24.5, so 24.5, 49, 73.5, 98 and
    // finally 100 are reported. The lower limit of 1 avoids a division by zero for an empty set.
    const float step = (end - 2 - start) / float(std::max<size_t>(set.size(), 1)); // the last 2 % follow at the end
    const int number = setsBegun;
    float progress = start;
    for (const auto& [package, assetPackage] : set) {
        co_await OnAddPackageAsync(package, assetPackage, kOwn, true);
        report(progress += step);
    }
    // If a second set was begun meanwhile, setsBegun is 2 while this routine holds 1, and the flag
    // is left to the newer one. Packages that failed to load don't prevent it from being set.
    if (number == setsBegun) atalsLoaded = true;
    report(end);
}

void AtlasManager::UnLoadAtlas(SceneAtlas set)
{
    // Relies on the order of the enum, too. The routine gets a copy, so later changes to the set
    // don't disturb its loop.
    if (set >= SceneAtlas::EnterMainDel && set <= SceneAtlas::Stay) StartRoutine(UnloadSet(sets[set]));
}

/// Unloads one package in each frame, so that no frame takes too long.
engine::Routine AtlasManager::UnloadSet(Atlases set)
{
    for (const auto& [package, assetPackage] : set) {
        // Releases only the manager's own hold, so packages that a panel uses remain. With `true`,
        // a package of Stay would go straight back to the manager and never be unloaded.
        RemoveAltalsPackage(package, assetPackage, kOwn, false);
        co_await engine::NextFrame();
    }
}

// Changes only the set. Packages are neither loaded nor unloaded here; the difference shows when a
// panel closes or Stay is unloaded.
void AtlasManager::AddBattleFinishStayToStay()
{
    sets[SceneAtlas::Stay].insert(battleFinishStay.begin(), battleFinishStay.end());
}

void AtlasManager::RemoveBattleFinishStayToStay()
{
    for (const auto& [package, assetPackage] : battleFinishStay)
        sets[SceneAtlas::Stay].erase(package);
}

} // namespace drevan
