/*
 * Opens asset packages by file name, either at once or in routines that stretch over several
 * frames, and finds assets in them. The packages end up in `bundles`, where a name with a null
 * pointer records a failed attempt, so having an entry doesn't mean having a package. Initialize
 * has to come first, since the manifest supplies the dependencies and variants. Two sets hold the
 * names being opened in the background, and timesCleared tells a waiting routine that Clear has
 * run in between.
 */
#include "services/ResourceManager.h"

#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "math/GameLog.h"
#include "services/Util.h"
#include "stage/screen/UiPackages.h"

#include <algorithm>
#include <future>
#include <iterator>

namespace drevan {

using engine::AssetPackage;
using engine::PackageManifest;

namespace {

// Compared directly with the entries of storyBundles, so it has to be written the way
// AssetPackage::FileName returns names.
constexpr const char* kStoryCommonBundle = "canvas_dialogue.morva3d";

/// Marks a package as being opened, until it is open or its routine has been stopped.
struct Mark {
    Mark(std::set<std::string>& names, const std::string& name) : names(names), name(name) { names.insert(name); }
    // If Clear or LoadBatch has emptied the set already, this does nothing.
    ~Mark() { names.erase(name); }
    // A copy would remove the name when destroyed, while the package is still being opened.
    Mark(const Mark&) = delete;

    std::set<std::string>& names;
    // Only a reference, so the string has to outlive the mark. In OpenAsync it is the routine's
    // own parameter.
    const std::string& name;
};

} // namespace

void ResourceManager::Initialize()
{
    if (manifest) return;
    const std::string path = Util::DataPath() + std::string(PackageManifest::kPackageName);
    const std::optional<std::string> bytes = engine::ReadFile(path);
    // A failure leaves the manifest empty, so Initialize can simply be called again.
    if (!bytes) {
        engine::Log::Error("{} not exist.", path);
        return;
    }
    if (const auto package = AssetPackage::Open(*bytes, path)) manifest = PackageManifest::Read(*package);
}

AssetPackage* ResourceManager::LoadAssetBundle(std::string_view name)
{
    const std::string file = AssetPackage::FileName(name);
    // An entry with null counts as well: a package that failed isn't tried again until
    // UnloadAssetBundle or Clear removes the entry.
    if (!bundles.contains(file)) {
        for (const std::string& needed : Dependencies(file))
            Open(needed);
        Open(file);
    }
    return bundles[file].get();
}

void ResourceManager::Open(const std::string& name)
{
    if (!bundles.contains(name)) bundles[name] = AssetPackage::Open(Util::DataPath() + name);
}

std::vector<std::string> ResourceManager::Dependencies(std::string_view name) const
{
    if (!manifest) {
        engine::Log::Error("{} is loaded before Initialize, so the packages that it needs are unknown", name);
        return {};
    }
    std::vector<std::string> needed = manifest->AllDependencies(name);
    for (std::string& package : needed)
        package = BestVariant(package);
    return needed;
}

// Needs the manifest, which Dependencies has checked. For "hall.sd" with m_Variants {"hd", "sd"},
// the base is "hall." and the "hd" variant is tried first. A name without variants, or without a
// preferred one, is returned unchanged.
std::string ResourceManager::BestVariant(const std::string& name) const
{
    const std::vector<std::string>& variants = manifest->Variants();
    if (!std::ranges::count(variants, name)) return name;
    const std::string base = name.substr(0, name.find('.') + 1);
    for (const std::string& variant : m_Variants)
        if (std::string best = AssetPackage::FileName(base + variant); std::ranges::count(variants, best)) return best;
    return name;
}

engine::Routine ResourceManager::OpenAsync(std::string name, Names& loading)
{
    const Mark mark(loading, name);
    const int cleared = timesCleared;
    // The worker thread gets its own copy of the path and touches no members, so `bundles` is
    // changed only by the routine itself. If the routine is stopped early, the future's destructor
    // waits until the file has been opened.
    auto opening =
        std::async(std::launch::async, [path = Util::DataPath() + name] { return AssetPackage::Open(path); });
    do
        co_await engine::NextFrame(); // at least once, so that the callback never comes during the caller's call
    while (opening.wait_for(std::chrono::seconds(0)) != std::future_status::ready);
    std::unique_ptr<AssetPackage> package = opening.get();
    if (cleared != timesCleared)
        Open(name);                   // the file may have been replaced in the meantime
    else if (!bundles.contains(name)) // somebody may have opened it directly in the meantime
        bundles[name] = std::move(package);
}

engine::Routine ResourceManager::LoadAssetBundleAsync(std::string name, PackageCallback asignRlt)
{
    name = AssetPackage::FileName(name);
    if (!bundles.contains(name) && loadingBundles.contains(name)) {
        engine::Log::Error("LoadAssetBundleAsync 加载中 : {}", name);
        // The wait also ends if the other load stops without a result; the package is then loaded
        // below.
        co_await engine::Until([&] { return bundles.contains(name) || !loadingBundles.contains(name); });
    }
    if (!bundles.contains(name)) {
        // The dependencies are opened directly and hold up this frame; only the package itself is
        // opened in the background.
        for (const std::string& needed : Dependencies(name))
            Open(needed);
        co_await OpenAsync(name, loadingBundles);
    }
    asignRlt(bundles[name].get());
}

void ResourceManager::LoadAssetBundleASync(std::string_view name, std::function<void(float)> action, bool loadDepend,
                                           bool isStoryBundle)
{
    const std::string file = AssetPackage::FileName(engine::ToLower(name));
    NamesCallback whenDone;
    if (action) whenDone = [action = std::move(action)](const std::vector<std::string>&) { action(1); };
    // If there is an entry already, `action` is called before this function returns, otherwise in
    // a later frame.
    if (!bundles.contains(file))
        StartRoutine(LoadBatch({file}, std::move(whenDone), loadDepend, isStoryBundle));
    else if (whenDone)
        whenDone({});
}

void ResourceManager::LoadCanvasPackageSync(std::vector<std::string> names, NamesCallback callback, bool loadDepend,
                                            bool isStoryBundle)
{
    StartRoutine(LoadBatch(std::move(names), std::move(callback), loadDepend, isStoryBundle));
}

engine::Routine ResourceManager::LoadBatch(std::vector<std::string> names, NamesCallback callback, bool loadDepend,
                                           bool isStoryBundle)
{
    std::vector<std::string> loadList;
    for (const std::string& name : names) {
        const std::string file = AssetPackage::FileName(engine::ToLower(name));
        // Dependencies go in front of their package. If a and b both need c, the list is c, a, c,
        // b; the second c is skipped when loading, but the callback still gets all four names.
        if (loadDepend) std::ranges::copy(Dependencies(file), std::back_inserter(loadList));
        loadList.push_back(file);
    }
    for (const std::string& file : loadList) {
        // Names that another batch is opening are skipped here and waited for below.
        if (bundles.contains(file) || loadingCanvasBundles.contains(file)) continue;
        co_await OpenAsync(file, loadingCanvasBundles);
        if (bundles[file]) {
            if (isStoryBundle) storyBundles.push_back(file);
        } else {
            bundles.erase(file); // the next load tries again
            GameLog::Error("<color=#9D2100>{}</color> can't be loaded", file);
        }
    }

    // Some of these packages may still be loading for another caller.
    for (int tenths = 0; tenths < 50 && !loadingCanvasBundles.empty(); ++tenths)
        co_await engine::RealSeconds(0.1);
    // After 50 waits of 0.1 s, about 5 s, whatever is still loading is reported and forgotten, so
    // that later batches don't wait for it again.
    for (const std::string& name : std::exchange(loadingCanvasBundles, {}))
        engine::Log::Error("加载资源失败{}", name);
    if (callback) callback(loadList);
}

AnyAsset ResourceManager::LoadOtherAsset(std::string_view path) { return LoadByPath("", path); }

AnyAsset ResourceManager::LoadCanvasAsset(std::string_view path)
{
    AnyAsset asset = LoadByPath("canvas_", path);
    // An index of 0 means that the AnyAsset is empty.
    if (asset.index() > 0) return asset;
    const auto& packages = GetEngine().Get<stage::UiPackages>();
    if (auto prefab = packages.Load<stage::Prefab>(path)) return prefab;
    if (auto sprite = packages.Load<stage::Sprite>(path)) return sprite;
    return {};
}

AnyAsset ResourceManager::LoadByPath(std::string prefix, std::string_view path)
{
    // The last slash separates the two, so "hall/icons/ball" means the asset "ball" in the package
    // "hall/icons".
    const size_t slash = path.rfind('/');
    if (slash == std::string_view::npos) {
        engine::Log::Error("The path {} doesn't name a package", path);
        return {};
    }
    return LoadAsset(prefix.append(path.substr(0, slash)), path.substr(slash + 1));
}

AnyAsset ResourceManager::LoadAsset(std::string_view package, std::string_view asset)
{
    // Converts to lower case, as LoadAssetBundle requires, and opens the package if necessary. The
    // asset's name keeps its case.
    AssetPackage* found = LoadAssetBundle(engine::ToLower(package));
    return found ? LoadAnyAsset(*found, asset) : AnyAsset();
}

std::vector<AnyAsset> ResourceManager::LoadPrefab(std::string_view package, const std::vector<std::string>& assets)
{
    std::vector<AnyAsset> found;
    // Missing assets are left out, so positions in the result may differ from those in `assets`.
    for (const std::string& name : assets)
        if (AnyAsset asset = LoadAsset(package, name); asset.index() > 0) found.push_back(std::move(asset));
    return found;
}

void ResourceManager::UnloadAssetBundle(std::string_view name)
{
    // This destroys the package, so pointers that LoadAssetBundle returned for it become invalid.
    bundles.erase(AssetPackage::FileName(engine::ToLower(name)));
}

void ResourceManager::UnloadStoryBundle(std::string_view name)
{
    // Other stories may still need the shared package, so it isn't unloaded together with a single
    // one.
    if (name == kStoryCommonBundle) return;
    UnloadAssetBundle(name);
    std::erase(storyBundles, AssetPackage::FileName(engine::ToLower(name)));
}

void ResourceManager::UnloadStoryBundles(bool unloadAll)
{
    // The condition unloads each package as it removes the name. The shared package keeps its name
    // in the list, so that a later call with `unloadAll` still finds it.
    std::erase_if(storyBundles, [&](const std::string& name) {
        if (!unloadAll && name == kStoryCommonBundle) return false;
        bundles.erase(name);
        return true;
    });
}

void ResourceManager::Clear()
{
    // OpenAsync compares this count after its wait. A routine that was under way then drops what
    // it read and opens the file again.
    ++timesCleared;
    loadingBundles.clear();
    loadingCanvasBundles.clear();
    storyBundles.clear();
    bundles.clear();
    manifest.reset();
}

} // namespace drevan
