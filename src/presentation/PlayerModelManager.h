#pragma once

#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/Routine.h"
#include "presentation/PlayerModelInfo.h"
#include "services/AnyAsset.h"
#include "services/Base.h"

#include <deque>
#include <memory>
#include <string>

namespace drevan {

/// Shows footballers in menus and stories, and loads the kits, crests and heads that were added after the program's
/// release: one package of them for menus, one for matches.
class PlayerModelManager : public Manager {
public:
    static constexpr const char* TeamLogoAndShirtPath = "TeamShirtAndLogoHotFix";
    static constexpr const char* TeamLogoAndShirtMatchPath = "TeamShirtAndLogoHotFixMatch";

    bool teamLogoAndShirtABLoaded = false; ///< also true if there is nothing to load
    void LoadTeamLogoAndShirtAB();

    /// Returns an asset by its name from the package or, if the package lacks it, by its path from the built-in
    /// resources. Returns an empty asset if the package isn't loaded.
    template <class T>
    engine::Asset<T> GetTeamShirtorLogo(const std::string& path, const std::string& name) const
    {
        return Find<T>(teamLogoAndShirtAB, path, name);
    }
    template <class T>
    engine::Asset<T> GetTeamShirtorLogoMatch(const std::string& path, const std::string& name) const
    {
        return Find<T>(teamLogoAndShirtMatchAB, path, name);
    }
    /// Returns an asset of any type from the package for menus, or an empty one.
    AnyAsset LoadGoFromHotFixAB(const std::string& name) const;
    /// The package for matches, or null if it isn't loaded.
    engine::AssetPackage* MatchPackage() const { return teamLogoAndShirtMatchAB.Get(); }

    /// Returns a part of a body's appearance for matches or menus. Also works without the packages.
    template <class T>
    static engine::Asset<T> LoadLook(engine::Engine& engine, const std::string& path, bool isForMenus = false)
    {
        const auto* manager = engine.facade->GetManager<PlayerModelManager>("PlayerModelManager");
        const std::string name = path.substr(path.rfind('/') + 1) + ".tga";
        const auto found = !manager     ? engine::Asset<T>()
                           : isForMenus ? manager->GetTeamShirtorLogo<T>(path, name)
                                        : manager->GetTeamShirtorLogoMatch<T>(path, name);
        return found ? found : engine.resources.Load<T>(path);
    }

    // Portraits. Whoever takes a model has to return it with RecylePlayerModel.
    using Model = std::shared_ptr<PlayerModelInfo>;
    /// Position 1 is on the left, 2 on the right. The controller selects how the player moves: 0 for most panels, 1 for
    /// the panel with his details.
    Model GetPlayerModel(int32_t position, int32_t controller);
    void RecylePlayerModel(const Model& model);
    /// Moves the player away from the camera for the panel "MacthReady", and to the usual place for all others.
    void ChangeRollGoPos(const Model& model, const std::string& panel) const;
    /// Destroys the card show and the models that nobody uses.
    void ClearPool();
    /// Clears the pool and unloads the package for menus.
    void Clear();

    // Clothes
    void ShowPlayerModel(PlayerModelInfo& model, const TeamData& team);
    void ShowPlayerModel(PlayerModelInfo& model, const PlayerData& player, const TeamData& team,
                         bool playAnimation = true);
    void ShowPlayerModel(PlayerModelInfo& model, const PlayerData& player, int32_t shirtID, int32_t logoID,
                         bool isCaptain = false);
    /// With -1 as the logo the crest stays.
    void UpdateShirt(PlayerModelInfo& model, int32_t role, int32_t shirtID, int32_t logoID);

    // Movements and effects
    /// Plays the clip of that name on body and head. PlayAnimatorSetTrigger also stores the name in the model.
    void PlayAnimator(PlayerModelInfo& model, const std::string& state) const;
    void PlayAnimatorSetTrigger(PlayerModelInfo& model, const std::string& trigger) const;
    void ShowLevelUpEffect(PlayerModelInfo& model) const;
    /// Shows one of the effects for new cards; the types are 0 to 4.
    void ShowPlayerCardEffect(PlayerModelInfo& model, int32_t type) const;

    // The card show, in which a player celebrates over the whole screen. There is only one, which the manager owns.
    Model openCardShowInfo;
    bool CanShowOpenCardAnim = false; ///< the card show is loaded
    /// Loads the card show, or changes its type. Type 2 has no second player.
    void LoadPlayerShow(int32_t type);
    /// Returns the card show with its image, or null if none is loaded.
    Model GetOpenCardShowInfo() const;
    /// Dresses the card show's players and starts it.
    void ShowOpenCardPlayerModel(PlayerModelInfo& model, const PlayerData& player, const TeamData& team);
    void ResetOpenCardPlayerModel() const; ///< hides the card show
    void DestoryOpenCardShowInfo();

private:
    using Package = engine::Handle<engine::AssetPackage>;

    template <class T>
    engine::Asset<T> Find(const Package& package, const std::string& path, std::string name) const
    {
        if (!package) return {};
        if (auto found = package->Load<T>(name)) return found;
        for (size_t at; (at = name.find(".tga")) != std::string::npos;)
            name.replace(at, 4, ".png");
        auto found = package->Load<T>(name);
        return found ? found : GetEngine().resources.Load<T>(path);
    }
    engine::Routine LoadPackages();

    Model BuildModel();
    /// Finds body and head below the turntable, and gives the camera its texture.
    void SetUp(PlayerModelInfo& model, const std::string& body, std::pair<int, int> size) const;
    bool HasCardShow() const;
    void DressOpponent(PlayerModelInfo& model, const TeamData& team) const;
    void Dress(PlayerModelInfo& model, const PlayerData& player, PersonLook look) const;
    void DressShirt(PlayerModelInfo& model) const;

    Package teamLogoAndShirtAB, teamLogoAndShirtMatchAB;
    std::deque<Model> modelQueue;
    int modelCount = 0; ///< number of models ever made
    int32_t showType = 0;
};

} // namespace drevan
