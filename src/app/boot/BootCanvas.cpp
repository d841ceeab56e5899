/*
 * Builds the start-up's screens from interface packages of their own. OnCreate opens the packages,
 * swaps them with the game's shared ones, creates the three screens as children of this object,
 * and swaps back. Each screen gets a canvas whose order decides what covers what.
 */
#include "app/boot/BootCanvas.h"

#include "app/boot/Loading.h"
#include "app/boot/LoadResource.h"
#include "app/boot/LoadTipsView.h"
#include "app/MainManager.h"
#include "engine/Engine.h"
#include "services/Util.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"
#include "ui/ScreenOrder.h"

namespace drevan {

void BootCanvas::Create(engine::Scene& scene) { scene.Create("BootCanvas").AddComponent<BootCanvas>(); }

void BootCanvas::CreateIfMissing()
{
    if (MainManager::Instance()->StartsInMenu() && !LoadTipsView::Instance()) Create(engine::Engine::Current().scene);
}

void BootCanvas::OnCreate()
{
    stage::UiPackages own(GetEngine());
    // "Boot", for example, is opened as the package "canvas_boot", from which "Boot_ui.bytes" is
    // added.
    for (const std::string name : {"Common", "Boot"}) {
        const std::string file = engine::AssetPackage::FileName("canvas_" + engine::ToLower(name));
        auto package = engine::AssetPackage::Open(Util::AppContentPath() + file);
        // Leaving here is possible because the shared packages haven't been exchanged yet.
        if (!package) return; // already logged; the start-up continues without its screens
        own.Add(*package, name + "_ui.bytes");
        // The component owns the packages from here on, as the local list ends with this method.
        packages.push_back(std::move(package));
    }
    auto& shared = GetEngine().Get<stage::UiPackages>();
    shared.Exchange(own); // only while these screens are created: the game has a "Common" of its own
    const auto add = [&](const char* name, int order) -> engine::SceneObject& {
        engine::SceneObject& screen = GetEngine().scene.Create(name, &Object());
        screen.AddComponent<stage::Canvas>().order = order;
        return screen;
    };
    engine::SceneObject& splash = add("Splash", ScreenOrder::kSplash);
    splash.GetComponent<stage::Canvas>()->camera = Util::StageCamera(GetEngine().scene); // so that panels cover it
    splash.AddComponent<Loading>();
    add("BootScreen", ScreenOrder::kBoot).AddComponent<LoadResource>();
    add("BootTips", ScreenOrder::kBootTips).AddComponent<LoadTipsView>();
    // The second exchange gives the game its own packages back.
    shared.Exchange(own);
}

} // namespace drevan
