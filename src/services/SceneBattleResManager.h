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

/// The templates that a match needs beside its scene, such as its canvases, and the asset packages that they come from.
/// All of it goes when the match ends.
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

    /// The one copy of a template, made when it is first asked for. Null when there is none.
    engine::SceneObject* GetObj(const std::string& name);
    /// An asset of an open package as a mesh, a picture or whatever T is; empty when there is none.
    template <class T>
    engine::Asset<T> GetObj(std::string_view asset, std::string_view package) const
    {
        engine::AssetPackage* found = Find(package);
        return found ? found->Load<T>(asset) : engine::Asset<T>();
    }
    /// The same as text.
    std::optional<std::string> GetRecordText(std::string_view asset, std::string_view package) const;
    /// An effect: a built-in one at that path, or else that of the match package.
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
