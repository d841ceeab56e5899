/*
 * Builds panels from two prefabs: a shared canvas below the "GuiCamera", and a component of a UI
 * package inside it. CreateView, CreatePanel and CreatePanelAsync differ in how they get the
 * package, but all end in onCreatPanel; the script variants go through AddScriptPanel, which
 * attaches a LuaBehaviour. Panels are found again by their object's name, which keeps the script
 * variants from opening a panel twice and lets ClosePanel reach it.
 */
#include "ui/PanelManager.h"

#include "data/AppConst.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "services/AtlasManager.h"
#include "services/ResourceManager.h"
#include "services/Util.h"
#include "stage/ComponentNames.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"
#include "stage/XmlFile.h"
#include "ui/LuaBehaviour.h"
#include "ui/map/LeagueMap.h"
#include "ui/map/MapView.h"
#include "ui/widgets/CanvasSelector.h"
#include "ui/widgets/LocalizedPictures.h"
#include "ui/widgets/LocalizedText.h"
#include "ui/widgets/TextureDeGamma.h"
#include "ui/widgets/TouchWidgets.h"

#include <algorithm>

namespace drevan {

using engine::SceneObject;
using engine::Vector2;
using stage::UiPackages;

namespace {

constexpr const char* kMain = "Main"; ///< the component of a UI package that is shown as a panel
constexpr int kPanelLayer = 10;

void MakeFullScreen(const SceneObject& component)
{
    auto* widget = component.GetComponent<stage::Widget>();
    if (!widget) return;
    widget->anchor = {0, 0};
    widget->anchorTo = {1, 1};
    // Zero, because the anchors already span the whole parent and a size would come on top of
    // that.
    widget->size = {};
}

} // namespace

// The qualified name is needed, since inside Base the plain one means this function.
PanelManager* Base::PanelManager() const { return facade().GetManager<drevan::PanelManager>("PanelManager"); }

void PanelManager::CreateScreen(engine::Scene& scene)
{
    SceneObject& screen = scene.Create("GuiCamera");
    screen.tag = "GuiCamera";
    screen.AddComponent<stage::Canvas>().isDownward = true;
    auto& camera = scene.Create("Stage Camera", &screen).AddComponent<stage::Camera>();
    camera.order = 100; // after all others
    // This camera draws last, so clearing would wipe out what the others have drawn.
    camera.clears = false;
    camera.layers = 0;
}

void PanelManager::OnCreate()
{
    auto& names = GetEngine().Get<stage::ComponentNames>();
    names.Add<CanvasChildSelector>("CanvasChildSelector");
    names.Add<CanvasSelectorGroup>("CanvasSelectorGroup");
    names.Add<ImageWithLocalizaton>("ImageWithLocalizaton");
    names.Add<LeagueBattle>("LeagueBattle");
    names.Add<LeagueBattleCity>("LeagueBattleCity");
    names.Add<LeagueMap>("LeagueMap");
    names.Add<LocalizedText>("LocalizedText");
    names.Add<MapView>("MapView");
    names.Add<MapWayPoint>("MapWayPoint");
    names.Add<SecretaryImage>("SecretaryImage");
    names.Add<TextureDeGamma>("TextureDeGamma");
    names.Add<TouchButtonExtend>("TouchButtonExtend");
    names.Add<UIPolygon>("UIPolygon");
}

SceneObject* PanelManager::Parent()
{
    // A failed lookup is repeated at the next call, so the manager may exist before the screen
    // does.
    if (!parent) parent = Object().GetScene().FindByTag("GuiCamera");
    return parent.Get();
}

SceneObject* PanelManager::FindPanel(const std::string& panelName)
{
    const SceneObject* top = Parent();
    if (!top) return nullptr;
    // For the name "Shop", this accepts a child "ShopPanel". A closed view can remain among the
    // children until the frame ends; skipping it lets the same panel be opened again at once. A
    // child without a View counts as open.
    const auto isOpen = [&](const auto& child) {
        const auto* view = child->template GetComponent<View>();
        return child->name == panelName + "Panel" && !(view && view->IsClosed());
    };
    const auto panel = std::ranges::find_if(top->Children(), isOpen);
    return panel == top->Children().end() ? nullptr : panel->get();
}

SceneObject* PanelManager::CreateView(const std::string& packagename, const std::string& assetPackage,
                                      const std::string& panelName, bool FitProfiledScreen)
{
    const auto& packages = GetEngine().Get<UiPackages>();
    if (!packages.Has(packagename)) AtlasManager()->AddPackage(packagename, assetPackage, panelName);
    // The second check shows whether AddPackage has worked. With the empty name, the object is
    // called after the package, not after `panelName`: "Match" becomes "MatchPanel".
    return packages.Has(packagename) ? onCreatPanel(packagename, FitProfiledScreen, "", kMain) : nullptr;
}

SceneObject* PanelManager::onCreatPanel(const std::string& packagename, bool FitProfiledScreen,
                                        const std::string& panelName, const std::string& componentName)
{
    const auto& packages = GetEngine().Get<UiPackages>();
    // Loaded on first use and on behalf of the manager, not of the panel that happens to come
    // first.
    if (!packages.Has("Common")) AtlasManager()->AddPackage("Common", "canvas_common", "PanelManager");
    // Kept for all later panels; if loading fails, the next call tries again.
    if (!GUIPanel) GUIPanel = GetEngine().resources.Load<stage::Prefab>("UIPanel");
    const auto component = packages.Load<stage::Prefab>(fmt::format("ui://{}/{}", packagename, componentName));
    if (!GUIPanel || !component) {
        engine::Log::Error("The prefab {} is missing", GUIPanel ? packagename + "/" + componentName : "UIPanel");
        return nullptr;
    }
    SceneObject& panel = GUIPanel->Instantiate(Parent());
    panel.name = (panelName.empty() ? packagename : panelName) + "Panel";
    panel.GetComponent<stage::Canvas>()->camera = Util::StageCamera(panel.GetScene());

    SceneObject& shown = component->Instantiate(&panel);
    shown.name = componentName;
    MakeFullScreen(shown);
    if (FitProfiledScreen) ScreenAdaption(shown);
    // Done after the component is attached, so that the panel is complete when its layer is set.
    Util::ChangeTransLayer(panel, kPanelLayer);
    return &panel;
}

void PanelManager::ScreenAdaption(const SceneObject& component)
{
    // Repeated here because this function can also be called on its own, for a component that
    // hasn't been stretched.
    MakeFullScreen(component);
    // Only the child "UI" is narrowed, and only on a screen with a notch; whatever lies beside it
    // in the component still reaches the edges.
    const SceneObject* content = AppConst::IsNotchInScreen ? component.Find("UI") : nullptr;
    auto* widget = content ? content->GetComponent<stage::Widget>() : nullptr;
    if (!widget) return;
    // Pulls an anchor towards the middle. With a scale of 0.9, 0 becomes 0.05 and 1 becomes 0.95,
    // while 0.5 stays.
    const auto narrow = [](Vector2 anchor) {
        return Vector2{0.5f + (anchor.x - 0.5f) * AppConst::NotchScreenScaleX, anchor.y};
    };
    // A missing first anchor counts as the centre, a missing second one as equal to the first.
    const Vector2 from = widget->anchor.value_or(Vector2{0.5f, 0.5f}), to = widget->anchorTo.value_or(from);
    widget->anchor = narrow(from);
    widget->anchorTo = narrow(to);
    widget->size.x *= AppConst::NotchScreenScaleX;
}

LuaBehaviour* PanelManager::AddScriptPanel(const std::string& packagename, const std::string& panelName,
                                           const std::string& componentName, const script::Table& table,
                                           bool FitProfiledScreen, int updateType)
{
    SceneObject* panel = onCreatPanel(packagename, FitProfiledScreen, panelName, componentName);
    if (!panel) return nullptr;
    auto& behaviour = panel->AddComponent<LuaBehaviour>();
    // Has to be set before the behaviour starts: OnStart takes an object with a UIPanel and nil
    // arguments, as passed below, for a panel and gives "Start" an empty list.
    behaviour.UIPanel = panel->GetComponent<stage::Canvas>();
    behaviour.Init(table, updateType, {});
    return &behaviour;
}

void PanelManager::CreatePanel(const std::string& packagename, const std::string& panelName,
                               const std::string& componentName, const script::Table& table, bool FitProfiledScreen,
                               const script::Function& func, int updateType)
{
    if (FindPanel(panelName)) return;
    // Unlike CreateView, this doesn't load a missing package.
    if (!GetEngine().Get<UiPackages>().Has(packagename))
        return engine::Log::Error("PanelManager CreatePanel Error : {}", panelName);
    const LuaBehaviour* panel =
        AddScriptPanel(packagename, panelName, componentName, table, FitProfiledScreen, updateType);
    if (!panel) return;
    // Hidden before `func` runs, so that a script which enables the canvas there isn't overruled.
    panel->UIPanel->SetEnabled(false);
    if (func) func.Call(table, panel->UIPanel.Get());
}

void PanelManager::CreatePanelAsyncEntry(std::string packagename, std::string assetPackage, script::Table table,
                                         bool FitProfiledScreen, script::Function func, int updateType)
{
    StartRoutine(CreatePanelAsync(std::move(packagename), std::move(assetPackage), std::move(table), FitProfiledScreen,
                                  std::move(func), updateType));
}

// Takes its arguments by value, since references to the caller's could dangle once the routine has
// waited for the package.
engine::Routine PanelManager::CreatePanelAsync(std::string packagename, std::string assetPackage, script::Table table,
                                               bool FitProfiledScreen, script::Function func, int updateType)
{
    if (FindPanel(packagename)) co_return;
    auto& packages = GetEngine().Get<UiPackages>();
    // Remembered now, because after loading the package is there in either case, and the panel's
    // first visibility depends on the difference.
    const bool wasLoaded = packages.Has(packagename);
    if (!wasLoaded) {
        const std::string file = engine::AssetPackage::FileName(engine::ToLower(assetPackage));
        engine::AssetPackage* assets = nullptr;
        // The lambda may refer to the local variable, as the routine's frame outlives the wait. If
        // it stays null, loading has failed.
        co_await ResManager()->LoadAssetBundleAsync(file, [&](engine::AssetPackage* opened) { assets = opened; });
        if (!assets) {
            engine::Log::Error("{} of the panel {} can't be loaded", file, packagename);
            co_return;
        }
        if (FindPanel(packagename)) co_return; // created by another call in the meantime
        // Another routine may have added the package during the wait, for instance for a panel
        // that is closed by now.
        if (!packages.Has(packagename)) packages.Add(*assets, packagename + "_ui.bytes");
    }
    const LuaBehaviour* panel = AddScriptPanel(packagename, "", kMain, table, FitProfiledScreen, updateType);
    if (!panel) co_return;
    if (!wasLoaded) panel->UIPanel->SetEnabled(false);
    if (func) func.Call(panel->UIPanel.Get());
}

void PanelManager::ClosePanel(const std::string& /*packageName*/, const std::string& panelName)
{
    SceneObject* panel = FindPanel(panelName);
    if (!panel) return;
    auto* view = panel->GetComponent<View>();
    // A view closes itself in its own way; only a panel without one is destroyed directly.
    view ? view->Close() : panel->Destroy();
}

void PanelManager::RemovePackage(const std::string& name)
{
    // The UI package goes first, as it was made from the asset package that is unloaded next.
    GetEngine().Get<UiPackages>().Remove(name);
    ResManager()->UnloadAssetBundle(name);
}

} // namespace drevan
