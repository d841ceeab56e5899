#pragma once

#include "engine/AssetPackage.h"
#include "engine/PackageManifest.h"
#include "engine/PackageSource.h"
#include "engine/Routine.h"
#include "services/AnyAsset.h"
#include "services/Base.h"

#include <map>
#include <optional>
#include <set>

namespace drevan {

/// Opens the asset packages of the data folder and keeps them until somebody unloads them. Packages are known by their
/// file names; the extension may be left out everywhere.
class ResourceManager : public Manager, public engine::PackageSource {
public:
    using PackageCallback = std::function<void(engine::AssetPackage*)>;
    using NamesCallback = std::function<void(const std::vector<std::string>&)>;
    /// By file name; null is one that can't be opened.
    using Packages = std::map<std::string, std::unique_ptr<engine::AssetPackage>, std::less<>>;

    /// Reads which packages need which others. Does nothing when that is known already.
    void Initialize();
    bool Initialized() const override { return manifest.has_value(); }
    const Packages& Bundles() const { return bundles; }

    /// At once, after those that it needs. The name is in lower case.
    engine::AssetPackage* LoadAssetBundle(std::string_view name) override;
    /// The same, but the package opens in the background.
    engine::Routine LoadAssetBundleAsync(std::string name, PackageCallback asignRlt);
    /// Opens a package in the background, those that it needs only when `loadDepend` is set. `action` gets 1 at the
    /// end, whether it went well or not.
    void LoadAssetBundleASync(std::string_view name, std::function<void(float)> action, bool loadDepend = false,
                              bool isStoryBundle = false);
    /// The same for several. The callback gets the names of all packages that were asked for.
    void LoadCanvasPackageSync(std::vector<std::string> names, NamesCallback callback, bool loadDepend = false,
                               bool isStoryBundle = false);

    /// The asset at a path "package/asset"; nothing when either is missing.
    AnyAsset LoadOtherAsset(std::string_view path);
    /// The same in the packages of the UI, whose names start with "canvas_". Prefabs and pictures of UI packages that
    /// are in use need no extension.
    AnyAsset LoadCanvasAsset(std::string_view path);
    AnyAsset LoadAsset(std::string_view package, std::string_view asset);
    /// Those of the assets that there are.
    std::vector<AnyAsset> LoadPrefab(std::string_view package, const std::vector<std::string>& assets);

    void UnloadAssetBundle(std::string_view name) override;
    void UnloadStoryBundle(std::string_view name);
    /// Without `unloadAll` the package stays that all stories share.
    void UnloadStoryBundles(bool unloadAll);
    /// Unloads everything and forgets which packages need which. Initialize comes next.
    void Clear();

    /// Of packages that exist in several variants ("hall.hd", "hall.sd") these are taken, the best first.
    std::vector<std::string> m_Variants;

private:
    using Names = std::set<std::string>;

    AnyAsset LoadByPath(std::string prefix, std::string_view path);

    engine::Routine LoadBatch(std::vector<std::string> names, NamesCallback callback, bool loadDepend,
                              bool isStoryBundle);
    void Open(const std::string& name);
    /// The same in the background; `loading` holds the name meanwhile.
    engine::Routine OpenAsync(std::string name, Names& loading);
    std::vector<std::string> Dependencies(std::string_view name) const;
    std::string BestVariant(const std::string& name) const;

    std::optional<engine::PackageManifest> manifest;
    Packages bundles;
    int timesCleared = 0;
    Names loadingBundles;       ///< by LoadAssetBundleAsync
    Names loadingCanvasBundles; ///< by the others that work in the background
    std::vector<std::string> storyBundles;
};

} // namespace drevan
