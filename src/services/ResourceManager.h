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

/// Opens the asset packages in the data folder and keeps them until they are unloaded. A package is identified by its
/// file name, whose extension may always be left out.
class ResourceManager : public Manager, public engine::PackageSource {
public:
    using PackageCallback = std::function<void(engine::AssetPackage*)>;
    using NamesCallback = std::function<void(const std::vector<std::string>&)>;
    /// Packages by file name; null for a package that can't be opened.
    using Packages = std::map<std::string, std::unique_ptr<engine::AssetPackage>, std::less<>>;

    /// Reads the manifest, which says what other packages each package needs. Does nothing if it has been read already.
    void Initialize();
    bool Initialized() const override { return manifest.has_value(); }
    const Packages& Bundles() const { return bundles; }

    /// Opens a package at once, after those that it needs. The name has to be in lower case.
    engine::AssetPackage* LoadAssetBundle(std::string_view name) override;
    /// Opens a package in the background, after those that it needs, and calls back with it.
    engine::Routine LoadAssetBundleAsync(std::string name, PackageCallback asignRlt);
    /// Opens a package in the background, and with `loadDepend` also those that it needs. At the end `action` is called
    /// with 1, whether it worked or not.
    void LoadAssetBundleASync(std::string_view name, std::function<void(float)> action, bool loadDepend = false,
                              bool isStoryBundle = false);
    /// Opens several packages in the background, and with `loadDepend` also those that they need. The callback gets the
    /// names of all of them, whether it worked or not.
    void LoadCanvasPackageSync(std::vector<std::string> names, NamesCallback callback, bool loadDepend = false,
                               bool isStoryBundle = false);

    /// Returns the asset at a path "package/asset", or nothing if either is missing.
    AnyAsset LoadOtherAsset(std::string_view path);
    /// Returns the asset at a path "package/asset" from the packages of the UI, whose names start with "canvas_" (left
    /// out in the path). Also finds prefabs and pictures of loaded UI packages, without their extension.
    AnyAsset LoadCanvasAsset(std::string_view path);
    AnyAsset LoadAsset(std::string_view package, std::string_view asset);
    /// Returns those of the assets that exist.
    std::vector<AnyAsset> LoadPrefab(std::string_view package, const std::vector<std::string>& assets);

    void UnloadAssetBundle(std::string_view name) override;
    void UnloadStoryBundle(std::string_view name);
    /// Unloads the packages of all stories. The package that they share is unloaded only with `unloadAll`.
    void UnloadStoryBundles(bool unloadAll);
    /// Unloads all packages and the manifest. Initialize has to be called before anything else is loaded.
    void Clear();

    /// The variants to use, the best first, for packages with several of them ("hall.hd", "hall.sd").
    std::vector<std::string> m_Variants;

private:
    using Names = std::set<std::string>;

    AnyAsset LoadByPath(std::string prefix, std::string_view path);

    engine::Routine LoadBatch(std::vector<std::string> names, NamesCallback callback, bool loadDepend,
                              bool isStoryBundle);
    void Open(const std::string& name);
    /// Opens a package in the background. `loading` holds its name until it is open.
    engine::Routine OpenAsync(std::string name, Names& loading);
    std::vector<std::string> Dependencies(std::string_view name) const;
    std::string BestVariant(const std::string& name) const;

    std::optional<engine::PackageManifest> manifest;
    Packages bundles;
    int timesCleared = 0;
    Names loadingBundles;       ///< being opened by LoadAssetBundleAsync
    Names loadingCanvasBundles; ///< being opened by the other functions that work in the background
    std::vector<std::string> storyBundles;
};

} // namespace drevan
