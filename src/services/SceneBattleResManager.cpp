/*
 * Loads the templates of a match into memory ahead of time and turns each into a scene object when
 * it is first wanted. LoadRes() has LoadTemplate() open the packages and fill `templates`;
 * GetObj() by name then moves an entry from `templates` to `instances`. The lookups with a package
 * name only see packages that are already open, so they need LoadRes() to have got that far.
 * Clear() undoes all of it.
 */
#include "services/SceneBattleResManager.h"

#include "data/MatchSetting.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "services/ResourceManager.h"

namespace drevan {

SceneBattleResManager* Base::SceneBattleResManager() const
{
    // Within Base the plain name means this method, so the class has to be qualified.
    return facade().GetManager<drevan::SceneBattleResManager>("SceneBattleResManager");
}

namespace {

std::string PackageFile(std::string_view package) { return engine::AssetPackage::FileName(engine::ToLower(package)); }
std::string PrefabFile(std::string_view name) { return std::string(name).append(stage::Prefab::kExtension); }

} // namespace

engine::Routine SceneBattleResManager::LoadRes(float start, float end, std::function<void(float)> report)
{
    const MatchSetting& setting = MatchSetting::Instance();
    const bool isGuide = setting.RecorderEnable || setting.TutorialEnable || setting.links.tutorialDebug();
    // The four templates below are a step each; the one for tutorials counts as two.
    const float step = (end - start) / float((isGuide ? 6 : 4) + (setting.BgMusicMode ? 1 : 0));
    float progress = start;
    const auto advance = [&] { report(progress += step); };

    for (const char* name : {TouchControlsCanvas, MatchCanvasName, MatchMaskName, TeamLogo}) {
        co_await LoadTemplate(name, SceneBattlePath);
        advance();
    }
    if (setting.BgMusicMode) advance(); // the music counts as a step, although nothing is loaded for it here
    if (isGuide) {
        advance();
        co_await LoadTemplate(Canvas_GuideName, SceneFirstMatchPath);
        advance();
    }
    // Adding up steps can miss the end by a rounding error, so it is reported exactly. The frame
    // after it passes before the caller goes on.
    report(end);
    co_await engine::NextFrame();
}

engine::Routine SceneBattleResManager::LoadTemplate(std::string name, std::string package)
{
    if (templates.contains(name)) co_return;
    const std::string file = PackageFile(package);
    if (!ScenePackages.contains(file))
        co_await ResManager()->LoadAssetBundleAsync(
            file, [&](engine::AssetPackage* opened) { ScenePackages[file] = opened; });
    // The entry is made even if the template is missing. It then stays empty, so that
    // LoadTemplate() doesn't try again and GetObj() returns null for it.
    auto& prefab = templates[name] = GetObj<stage::Prefab>(PrefabFile(name), package);
    if (!prefab) engine::Log::Error("{} has no template {}", file, name);
}

engine::AssetPackage* SceneBattleResManager::Find(std::string_view package) const
{
    const auto found = ScenePackages.find(PackageFile(package));
    return found != ScenePackages.end() ? found->second.Get() : nullptr;
}

engine::SceneObject* SceneBattleResManager::GetObj(const std::string& name)
{
    if (const auto made = instances.find(name); made != instances.end()) return made->second.Get();
    const auto loaded = templates.find(name);
    if (loaded == templates.end() || !loaded->second) return nullptr;
    engine::SceneObject& made = loaded->second->Instantiate();
    made.name = name;
    instances[name] = &made;
    // From now on the copy in `instances` answers for this name, which is what keeps it the only
    // one.
    templates.erase(loaded);
    return &made;
}

std::optional<std::string> SceneBattleResManager::GetRecordText(std::string_view asset, std::string_view package) const
{
    const engine::AssetPackage* found = Find(package);
    return found ? found->Find(asset) : std::nullopt;
}

engine::Asset<stage::Prefab> SceneBattleResManager::GetEffectObj(std::string_view path, std::string_view name) const
{
    if (auto builtIn = GetEngine().resources.Load<stage::Prefab>(path)) return builtIn;
    return GetObj<stage::Prefab>(PrefabFile(name), SceneBattlePath);
}

void SceneBattleResManager::Clear()
{
    // Copies go before the packages that they came from. Each map is emptied before the loop over
    // its old content starts, so code that calls back into this class meanwhile finds no
    // half-removed entries.
    templates.clear();
    for (const auto& [name, object] : std::exchange(instances, {}))
        if (object) object->Destroy();
    for (const auto& [file, package] : std::exchange(ScenePackages, {}))
        ResManager()->UnloadAssetBundle(file);
}

} // namespace drevan
