/*
 * Makes AtlasManager and its sets available to scripts. Most functions are bound directly; lambdas
 * stand in where a script may leave out the last argument, because a pointer to a member function
 * carries no default arguments. The maps of packages are handed out as copies.
 */
#include "script/Class.h"
#include "services/AtlasManager.h"

namespace drevan {

namespace {

// Packages is a map type of its own, since it orders names without regard to case. The result is a
// plain map with the same entries, and changing it doesn't affect the manager.
std::map<std::string, AtlasManager::Holders> ToMap(const AtlasManager::Packages& packages)
{
    return {packages.begin(), packages.end()};
}

} // namespace

void RegisterAtlasManager(script::State& state)
{
    using SceneAtlas = AtlasManager::SceneAtlas;
    // These names differ from the keys of the table that InitAtals reads: the set
    // EnterMainHallLoad, for example, is filled from "EnterMain_Hall_Load".
    script::Enum(state, "SceneAtlas")
        .Value("None", SceneAtlas::None)
        .Value("EnterLoginLoad", SceneAtlas::EnterLoginLoad)
        .Value("EnterMainHallLoad", SceneAtlas::EnterMainHallLoad)
        .Value("EnterMainGloryLoad", SceneAtlas::EnterMainGloryLoad)
        .Value("EnterBattleLoad", SceneAtlas::EnterBattleLoad)
        .Value("EnterMainDel", SceneAtlas::EnterMainDel)
        .Value("EnterBattleDel", SceneAtlas::EnterBattleDel)
        .Value("EnterGloryDel", SceneAtlas::EnterGloryDel)
        .Value("Stay", SceneAtlas::Stay);

    // `inst` is read anew at each access, as it is null before OnStart and again after OnDestroy.
    script::Class<AtlasManager>(state, "AtlasManager")
        .Base<Manager>()
        .StaticProperty("inst", [] { return AtlasManager::inst; })
        .Property("AtalsLoaded", &AtlasManager::AtalsLoaded)
        .Property("AssetBundles", [](const AtlasManager& manager) { return ToMap(manager.AssetBundles()); })
        .Property("Packages", [](const AtlasManager& manager) { return ToMap(manager.GetPackages()); })
        .Function("InitAtals", &AtlasManager::InitAtals)
        .Function("LoadSceneAtlas",
                  [](AtlasManager& manager, SceneAtlas set, float start, float end, std::optional<int> type) {
                      // Without a type, progress goes to the start-up screen, as in C++.
                      manager.LoadSceneAtlas(set, start, end, type.value_or(1));
                  })
        .Function("UnLoadAtlas", &AtlasManager::UnLoadAtlas)
        .Function("OnAddPackageAsync",
                  [](AtlasManager& manager, std::string package, std::string assetPackage, std::string panel,
                     std::optional<bool> isSync) {
                      // C++ callers must pass `isSync`. A script that leaves it out gets the
                      // loading over several frames.
                      return manager.OnAddPackageAsync(std::move(package), std::move(assetPackage), std::move(panel),
                                                       isSync.value_or(true));
                  })
        .Function("AddPackage", &AtlasManager::AddPackage)
        .Function("AddPackageAsync", &AtlasManager::AddPackageAsync)
        .Function("RemoveAltalsPackage",
                  [](AtlasManager& manager, const std::string& package, const std::string& assetPackage,
                     const std::string& panel, std::optional<bool> isPanelRemove) {
                      // Leaving out the flag means that the panel is closing, so packages of the
                      // set Stay pass to the manager instead of being unloaded.
                      manager.RemoveAltalsPackage(package, assetPackage, panel, isPanelRemove.value_or(true));
                  })
        .Function("RemoveAltalsPackage",
                  [](AtlasManager& manager, const std::vector<std::string>& packages,
                     const AtlasManager::Atlases& assetPackages, const std::string& panel) {
                      // Releases a list of packages for a closing panel, one after another. A
                      // package that `assetPackages` doesn't list is still released from the
                      // panel.
                      for (const std::string& package : packages) {
                          const auto found = assetPackages.find(package);
                          manager.RemoveAltalsPackage(package, found == assetPackages.end() ? "" : found->second,
                                                      panel);
                      }
                  })
        .Function("AddBattleFinishStayToStay", &AtlasManager::AddBattleFinishStayToStay)
        .Function("RemoveBattleFinishStayToStay", &AtlasManager::RemoveBattleFinishStayToStay)
        .Function("Clear", &AtlasManager::Clear);
}

} // namespace drevan
