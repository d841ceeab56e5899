/*
 * Makes AssetPackage and ResourceManager usable from scripts. Entries whose C++ signature suits
 * scripts are bound directly, while lambdas adapt the others: they turn omitted flags into false,
 * drop arguments that have no effect and hand results to callbacks. The work itself stays in
 * ResourceManager, so a change of behaviour belongs there and a change of what scripts may pass
 * belongs here.
 */
#include "script/Class.h"
#include "services/ResourceManager.h"

namespace drevan {

namespace {

/// The type of asset that scripts may name. It has no effect, because the type follows from the asset's content.
using Type = std::optional<script::Value>;

} // namespace

void RegisterResourceManager(script::State& state)
{
    using engine::AssetPackage;
    script::Class<AssetPackage>(state, "AssetPackage")
        .Function("Find", &AssetPackage::Find)
        .Property("names", &AssetPackage::Names);

    using Manager = ResourceManager;
    // The alias above hides the base class of the same name, hence the qualified drevan::Manager.
    // LoadAssetBundleAsync and LoadAssetBundleASync differ only in the case of one letter, but are
    // separate functions with different arguments, so neither name can be tidied without breaking
    // scripts.
    script::Class<Manager>(state, "ResourceManager")
        .Base<drevan::Manager>()
        .Function("Initialize", &Manager::Initialize)
        .Property("Initialized", &Manager::Initialized)
        .Property("Bundles",
                  [](const Manager& manager) {
                      // Built anew on each read, so a script that changes the map doesn't change
                      // the manager's own. The pointers are borrowed: the manager goes on owning
                      // the packages.
                      std::map<std::string, AssetPackage*> bundles;
                      for (const auto& [name, package] : manager.Bundles())
                          bundles[name] = package.get();
                      return bundles;
                  })
        .Function("LoadAssetBundle", &Manager::LoadAssetBundle)
        .Function("LoadAssetBundleAsync", &Manager::LoadAssetBundleAsync)
        .Function("LoadAssetBundleASync",
                  [](Manager& manager, const std::string& name, std::function<void(float)> action,
                     std::optional<bool> loadDepend, std::optional<bool> isStoryBundle) {
                      // A flag that the script leaves out counts as false: the bundle is then
                      // loaded without loadDepend and not as a story bundle.
                      manager.LoadAssetBundleASync(name, std::move(action), loadDepend.value_or(false),
                                                   isStoryBundle.value_or(false));
                  })
        .Function("LoadCanvasPackageSync",
                  [](Manager& manager, std::vector<std::string> names, Manager::NamesCallback callback,
                     std::optional<bool> loadDepend, std::optional<bool> isStoryBundle) {
                      manager.LoadCanvasPackageSync(std::move(names), std::move(callback), loadDepend.value_or(false),
                                                    isStoryBundle.value_or(false));
                  })
        .Function("LoadCanvasAsset",
                  [](Manager& manager, const std::string& path, const Type&) { return manager.LoadCanvasAsset(path); })
        .Function("LoadOtherAsset",
                  [](Manager& manager, const std::string& path) { return manager.LoadOtherAsset(path); })
        .Function("LoadOtherAsset", [](Manager& manager, const std::string&, const std::string& path,
                                       const Type&) { return manager.LoadOtherAsset(path); })
        .Function("LoadPrefab",
                  [](Manager& manager, const std::string& package, const std::vector<std::string>& assets,
                     const script::Function& callback) { callback.Call(manager.LoadPrefab(package, assets)); })
        .Function("UnloadAssetBundle", &Manager::UnloadAssetBundle)
        .Function("UnloadStoryBundle",
                  [](Manager& manager, const std::string& name) { manager.UnloadStoryBundle(name); })
        .Function("UnloadStoryBundle",
                  [](Manager& manager, std::optional<bool> all) { manager.UnloadStoryBundles(all.value_or(false)); })
        .Function("Clear", &Manager::Clear);
}

} // namespace drevan
