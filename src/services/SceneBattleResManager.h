#pragma once

#include "engine/AssetPackage.h"
#include "engine/Routine.h"
#include "services/Base.h"
#include "stage/Prefab.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace drevan {

/// The templates that a match needs in addition to its scene, such as its canvases, and their asset packages. All of
/// them are unloaded when the match ends.
class SceneBattleResManager : public Manager {
public:
    // Asset packages: of all matches, and of tutorials
    static constexpr const char* SceneBattlePath = "SceneBattlePrefab";
    static constexpr const char* SceneFirstMatchPath = "SceneFirstMatchPrefab";
    // Templates
    static constexpr const char* TouchControlsCanvas = "TouchControlsCanvas";
    static constexpr const char* MatchCanvasName = "MatchCanvas";
    static constexpr const char* MatchMaskName = "MatchMask";
    static constexpr const char* TeamLogo = "Logo";
    static constexpr const char* Canvas_GuideName = "Canvas_Guide";

    static inline SceneBattleResManager* inst = nullptr;

    /// Loads the templates over several frames and reports the progress between the two values.
    engine::Routine LoadRes(float start, float end, std::function<void(float)> report);
    void Clear();

    /// Returns the only copy of a template, which is created when it is first asked for. Null if there is no such
    /// template.
    engine::SceneObject* GetObj(const std::string& name);
    /// Returns an asset of an open package as a T, such as a mesh or a picture; empty if there is none.
    template <class T>
    engine::Asset<T> GetObj(std::string_view asset, std::string_view package) const
    {
        engine::AssetPackage* found = Find(package);
        return found ? found->Load<T>(asset) : engine::Asset<T>();
    }
    /// Returns an asset of an open package as text.
    std::optional<std::string> GetRecordText(std::string_view asset, std::string_view package) const;
    /// Returns an effect: the built-in one at `path` or, if there is none, the one called `name` in the match package.
    engine::Asset<stage::Prefab> GetEffectObj(std::string_view path, std::string_view name) const;

protected:
    void OnCreate() override { inst = this; }
    void OnDestroy() override { inst = nullptr; }

private:
    engine::Routine LoadTemplate(std::string name, std::string package);
    engine::AssetPackage* Find(std::string_view package) const;

    std::map<std::string, engine::Asset<stage::Prefab>> templates; ///< not copied yet
    std::map<std::string, engine::Handle<engine::SceneObject>> instances;
    std::map<std::string, engine::Handle<engine::AssetPackage>, std::less<>> ScenePackages; ///< by file name
};

} // namespace drevan
