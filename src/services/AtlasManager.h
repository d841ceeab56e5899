#pragma once

#include "engine/Routine.h"
#include "engine/Text.h"
#include "script/Value.h"
#include "services/Base.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace drevan {

/// Loads UI packages, keeps track of the panels that use each one, and unloads it when the last of them has closed.
/// The packages that a whole scene needs are held by the manager itself. An asset package is unloaded with the last of
/// its UI packages.
class AtlasManager : public Manager {
public:
    /// Sets of UI packages. When a scene begins, one of the "Load" sets is loaded, and "Del" sets are unloaded.
    enum class SceneAtlas {
        None,
        EnterLoginLoad,
        EnterMainHallLoad,
        EnterMainGloryLoad, ///< for menus that open with a story
        EnterBattleLoad,
        EnterMainDel,
        EnterBattleDel,
        EnterGloryDel,
        Stay, ///< kept even when their last panel closes
    };
    /// UI packages, each with the name of its asset package.
    using Atlases = std::map<std::string, std::string>;

    struct IgnoreCase {
        bool operator()(std::string_view a, std::string_view b) const
        {
            return engine::ToLower(a) < engine::ToLower(b);
        }
    };
    /// How often each panel has added a UI package.
    using Holders = std::map<std::string, int>;
    using Packages = std::map<std::string, Holders, IgnoreCase>;

    static inline AtlasManager* inst = nullptr;

    /// Fills the sets from lists of UI packages. `assetPackages` has the asset package of each.
    void InitAtals(const script::Table& sceneAtlas, const Atlases& assetPackages);
    void Clear();

    void AddPackage(const std::string& package, const std::string& assetPackage, const std::string& panel);
    /// Adds a package as AddPackage does, but over several frames if `isSync` is set.
    engine::Routine OnAddPackageAsync(std::string package, std::string assetPackage, std::string panel, bool isSync);
    /// Adds several packages over several frames, and then calls the script function
    /// "Game.PanelAddPackageAsyncCallBack" with the panel.
    void AddPackageAsync(std::vector<std::string> names, Atlases assetPackages, std::string panel);
    /// Releases a package that a panel no longer needs, however often the panel has added it. `isPanelRemove` says that
    /// the panel is closing; packages of the set Stay are then kept.
    void RemoveAltalsPackage(const std::string& package, const std::string& assetPackage, const std::string& panel,
                             bool isPanelRemove = true);

    /// Loads a set over several frames. `onProgress` is called with values from `start` to `end`.
    void LoadSceneAtlas(SceneAtlas set, float start, float end, int noticeProgressType = 1);
    void UnLoadAtlas(SceneAtlas set);
    /// True once the set of the last LoadSceneAtlas has been loaded.
    bool AtalsLoaded() const { return atalsLoaded; }
    /// Reports the progress of loading. Type 1 is for the start-up screen, all others are for the loading screen
    /// between scenes.
    std::function<void(int noticeProgressType, float progress)> onProgress;

    // Around the end of a match, the set Stay also contains the packages of the set BattleFinishStay
    void AddBattleFinishStayToStay();
    void RemoveBattleFinishStayToStay();

    const Packages& GetPackages() const { return packages; }
    /// Returns the loaded UI packages of each asset package.
    const Packages& AssetBundles() const { return assetBundles; }

protected:
    void OnStart() override { inst = this; }
    void OnDestroy() override { inst = nullptr; }

private:
    /// A panel that waits for its UI package while the asset package `file` is being opened.
    struct Waiting {
        std::string package, panel, file;
        bool isOver = false; ///< the file has been opened, or the panel no longer needs the package
    };

    bool IsLoaded(const std::string& package);
    bool Load(const std::string& package, const std::string& assetPackage);
    void AddHolder(const std::string& package, const std::string& panel);
    void UnloadIfUnused(const std::string& assetPackage);
    engine::Routine AddAll(std::vector<std::string> names, Atlases assetPackages, std::string panel);
    engine::Routine LoadSet(Atlases set, float start, float end, int noticeProgressType);
    engine::Routine UnloadSet(Atlases set);

    Packages packages, assetBundles;
    std::vector<std::weak_ptr<Waiting>> waits;
    std::map<SceneAtlas, Atlases> sets;
    Atlases battleFinishStay, playerHeads; ///< a match loads only the player heads that it needs
    bool atalsLoaded = false;
    int setsBegun = 0; ///< number of calls of LoadSceneAtlas; only the newest set reports that it is loaded
};

} // namespace drevan
