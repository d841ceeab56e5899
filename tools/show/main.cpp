#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/Light.h"
#include "stage/MeshRenderer.h"
#include "stage/Prefab.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <filesystem>

using namespace drevan;
using engine::SceneObject;
using engine::Vector3;

namespace {

constexpr const char* kUsage = R"(show PREFAB PNG [SECONDS [WIDTH HEIGHT]]
    Draws a prefab as it looks after so many seconds. It is a file, an item of a UI package such as ui://Common/Window,
    or a built-in resource such as Stadium/Ball.)";

/// An upright box around all objects with their meshes.
struct Bounds {
    Vector3 low{1e9f, 1e9f, 1e9f}, high{-1e9f, -1e9f, -1e9f};

    void Add(const SceneObject& object)
    {
        const engine::Matrix& place = object.transform.WorldMatrix();
        Add(place.origin, 0);
        const auto* renderer = object.GetComponent<stage::MeshRenderer>();
        if (renderer && renderer->mesh && renderer->mesh->Bones().empty()) // else the bones are objects
            Add(place * renderer->mesh->Bounds().centre, renderer->mesh->Bounds().radius);
        for (const auto& child : object.Children())
            Add(*child);
    }
    void Add(Vector3 p, float radius)
    {
        low = {std::min(low.x, p.x - radius), std::min(low.y, p.y - radius), std::min(low.z, p.z - radius)};
        high = {std::max(high.x, p.x + radius), std::max(high.y, p.y + radius), std::max(high.z, p.z + radius)};
    }
};

engine::Asset<stage::Prefab> Load(engine::Engine& engine, const std::string& name)
{
    if (name.starts_with(stage::UiPackages::kAddress)) return engine.Get<stage::UiPackages>().Load<stage::Prefab>(name);
    if (std::optional<std::string> file = engine::ReadFile(name)) engine.resources.Add(name, std::move(*file));
    return engine.resources.Load<stage::Prefab>(name);
}

/// Widgets lie on a screen, all else stands before a camera.
void Place(engine::Engine& engine, const stage::Prefab& prefab)
{
    if (prefab.Original().GetComponent<stage::Widget>()) {
        SceneObject& screen = engine.scene.Create("Screen");
        screen.AddComponent<stage::Canvas>();
        prefab.Instantiate(&screen);
        return;
    }
    Bounds bounds;
    bounds.Add(prefab.Instantiate());
    const float reach = (bounds.high - bounds.low).Length() / 2 + 0.1f;
    const Vector3 way = Vector3{0, -1, 4}.Normalized();
    SceneObject& view = engine.scene.Create("Camera");
    view.AddComponent<stage::Camera>().fieldOfView = 30;
    view.transform.SetLocalPosition((bounds.low + bounds.high) * 0.5f - way * (5 * reach));
    view.transform.SetLocalRotation(engine::Quaternion::LookRotation(way));
    engine.scene.Create("Sun").AddComponent<stage::Light>().Object().transform.SetLocalRotation(
        engine::Quaternion::LookRotation({0.55f, -0.68f, 0.48f}));
}

} // namespace

int main(int count, char** arguments)
{
    double seconds = 0;
    int width = 1280, height = 720;
    const bool isUnderstood = (count == 3 || count == 4 || count == 6) &&
                              (count < 4 || engine::ParseNumber(arguments[3], seconds)) &&
                              (count < 6 || (engine::ParseNumber(arguments[4], width) &&
                                             engine::ParseNumber(arguments[5], height) && width > 0 && height > 0));
    if (!isUnderstood) {
        engine::Log::Error("{}", kUsage);
        return 2;
    }
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    std::vector<std::unique_ptr<engine::AssetPackage>> packages;
    for (const auto& file : std::filesystem::directory_iterator(DREVAN_BUILD_DIR "/game/scripts/quorvel")) {
        if (!file.path().filename().string().starts_with("canvas_")) continue;
        packages.push_back(engine::AssetPackage::Open(file.path().string()));
        for (const std::string& name : packages.back()->Names())
            if (name.ends_with("_ui.bytes")) engine.Get<stage::UiPackages>().Add(*packages.back(), name);
    }
    const engine::Asset<stage::Prefab> prefab = Load(engine, arguments[1]);
    if (!prefab) {
        engine::Log::Error("There is no prefab {}", arguments[1]);
        return 1;
    }
    Place(engine, *prefab);
    constexpr double kFrame = 1.0 / 60;
    for (double time = 0; time <= seconds + kFrame; time += kFrame)
        engine.Frame(kFrame);
    const auto picture = engine.Get<stage::Graphics>().TakePicture(width, height);
    return picture && picture->SavePng(arguments[2]) ? 0 : 1;
}
