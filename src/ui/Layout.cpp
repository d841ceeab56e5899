#include "ui/Layout.h"

#include "engine/Engine.h"
#include "engine/Log.h"
#include "stage/Prefab.h"
#include "stage/screen/Pages.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <utility>

namespace drevan {

using engine::SceneObject;

namespace {

SceneObject& Add(SceneObject& screen, std::string_view address)
{
    engine::Scene& scene = screen.GetScene();
    const auto prefab = scene.GetEngine().Get<stage::UiPackages>().Load<stage::Prefab>(address);
    if (prefab) return prefab->Instantiate(&screen);
    engine::Log::Error("The prefab {} is missing", address);
    return scene.Create(std::string(address), &screen);
}

} // namespace

Layout::Layout(SceneObject& screen, std::string_view prefab) : prefab(prefab), object(Add(screen, prefab)) {}

SceneObject& Layout::GetObject(std::string_view path) { return Get<stage::Widget>(path).Object(); }

stage::Pages& Layout::GetPages(std::string_view path, std::string_view name)
{
    const SceneObject* part = path.empty() ? &object : object.Find(path);
    for (stage::Pages* pages : part ? part->GetComponents<stage::Pages>() : std::vector<stage::Pages*>())
        if (pages->name == name) return *pages;
    return MakeStandIn(fmt::format("{}:{}", path, name), typeid(stage::Pages)).AddComponent<stage::Pages>();
}

SceneObject& Layout::MakeStandIn(std::string_view path, const std::type_info& type)
{
    engine::Scene& scene = object.GetScene();
    if (!standIns) {
        standIns = &scene.Create("StandIns", &object);
        standIns->SetActive(false);
    }
    // Only the first gap starts the timer; those found before it fires join the same text.
    if (missing.empty()) report = scene.GetEngine().timers.After(0, [this] { Report(); });
    const std::string part(path.empty() ? object.name : path), name = engine::TypeName(type);
    // Keeps what follows the last colon, so "stage::Label" gives "Label". Without a colon, npos +
    // 1 wraps to 0 and the whole name stays.
    missing += fmt::format("{} {} ({})", missing.empty() ? "" : ",", part, name.substr(name.rfind(':') + 1));
    return scene.Create(part, standIns);
}

void Layout::Report()
{
    // Emptying the text keeps the destructor from logging the same parts again.
    if (!missing.empty()) engine::Log::Error("{} lacks{}", prefab, std::exchange(missing, {}));
}

} // namespace drevan
