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

/// Loads the UI packages and drops those that nobody needs any more. It knows which panels hold each of them; what a
/// scene needs it holds itself. An asset package goes with the last UI package that came from it.
class AtlasManager : public Manager {
public:
    /// The first ones are loaded when a scene begins, the others dropped.
    enum class SceneAtlas {
        None,
        EnterLoginLoad,
        EnterMainHallLoad,
        EnterMainGloryLoad,
        EnterBattleLoad,
        EnterMainDel,
        EnterBattleDel,
        EnterGloryDel,
        Stay, ///< these also stay when their last panel closes
    };
    /// UI packages, each with the asset package that it lies in.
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

    /// Fills the sets from lists of UI packages; `assetPackages` says in which asset package each one lies.
    void InitAtals(const script::Table& sceneAtlas, const Atlases& assetPackages);
    void Clear();

    void AddPackage(const std::string& package, const std::string& assetPackage, const std::string& panel);
    /// The same over several frames if `isSync` is set.
    engine::Routine OnAddPackageAsync(std::string package, std::string assetPackage, std::string panel, bool isSync);
    /// Adds several and then calls the script function "Game.PanelAddPackageAsyncCallBack" with the panel.
    void AddPackageAsync(std::vector<std::string> names, Atlases assetPackages, std::string panel);
    /// The panel needs it no longer, however often it has added it. When a panel closes, those of the set Stay stay.
    void RemoveAltalsPackage(const std::string& package, const std::string& assetPackage, const std::string& panel,
                             bool isPanelRemove = true);

    /// Loads a set over several frames. `onProgress` hears of it, from `start` to `end`.
    void LoadSceneAtlas(SceneAtlas set, float start, float end, int noticeProgressType = 1);
    void UnLoadAtlas(SceneAtlas set);
    bool AtalsLoaded() const { return atalsLoaded; }
    /// Type 1 is for the picture that is shown while the program starts, others are for that between two scenes.
    std::function<void(int noticeProgressType, float progress)> onProgress;

    // Around the end of a match more packages stay.
    void AddBattleFinishStayToStay();
    void RemoveBattleFinishStayToStay();

    const Packages& GetPackages() const { return packages; }
    /// The UI packages that came from each asset package, by its file name.
    const Packages& AssetBundles() const { return assetBundles; }

protected:
    void OnStart() override { inst = this; }
    void OnDestroy() override { inst = nullptr; }

private:
    /// Somebody waits for an asset package.
    struct Waiting {
        std::string package, panel, file;
        bool isOver = false; ///< it has come, or he needs it no longer
    };

    bool IsLoaded(const std::string& package);
    bool Load(const std::string& package, const std::string& assetPackage);
    void Count(const std::string& package, const std::string& panel);
    void UnloadIfUnused(const std::string& file);
    engine::Routine AddAll(std::vector<std::string> names, Atlases assetPackages, std::string panel);
    engine::Routine LoadSet(Atlases set, float start, float end, int noticeProgressType);
    engine::Routine UnloadSet(Atlases set);

    Packages packages, assetBundles;
    std::vector<std::weak_ptr<Waiting>> waits;
    std::map<SceneAtlas, Atlases> sets;
    Atlases battleFinishStay, playerHeads;
    bool atalsLoaded = false;
    int setsBegun = 0; ///< only the end of the newest one counts
};

} // namespace drevan
