/*
 * Exposes PanelManager to scripts as "Quorvel.PanelManager", so that scripts reach two managers
 * through one object. Calls that concern script-made panels go to PanelManager itself, directly or
 * through a lambda where the signature differs. Requests for waiting, blocking, windows and native
 * panels are passed on to the UIManager, which is looked up anew on each call. Enumerations cross
 * the border as plain ints and are cast here.
 */
#include "data/MatchEnums.h"
#include "engine/SceneObject.h"
#include "script/Class.h"
#include "ui/PanelManager.h"
#include "ui/panels/NoticePanelView.h"
#include "ui/UIManager.h"

namespace drevan {

// The quoted names are what scripts call, so changing one breaks scripts although the C++ still
// compiles. GetScaleCoefficient and ScreenAdaption are called on the class and take the object
// only so that scripts can use them like the other functions. ShowWait accepts an optional number
// after the reason and doesn't use it.
void RegisterPanelManager(script::State& state)
{
    using Panels = PanelManager;
    script::Class<Panels>(state, "Quorvel.PanelManager")
        .Base<Manager>()
        .Function("CreatePanelAsyncEntry", &Panels::CreatePanelAsyncEntry)
        .Function("CreatePanel", &Panels::CreatePanel)
        .Function("CreateView", &Panels::CreateView)
        .Function("onCreatPanel",
                  [](Panels& panels, const std::string& package, bool fits, const std::optional<std::string>& name,
                     const std::string& component) {
                      // A name that is left out arrives as an empty string, so onCreatPanel needs
                      // no notion of a missing name.
                      return panels.onCreatPanel(package, fits, name.value_or(""), component);
                  })
        .Function("GetScaleCoefficient", [](const Panels&) { return Panels::GetScaleCoefficient(); })
        .Function("ScreenAdaption",
                  [](const Panels&, const engine::SceneObject& component) { Panels::ScreenAdaption(component); })
        .Function("RemovePackage", &Panels::RemovePackage)
        .Function("ClosePanel", &Panels::ClosePanel)
        .Function("ShowWait", [](const Panels& panels, const std::string& reason,
                                 std::optional<int>) { panels.UIManager()->ShowWait(reason); })
        .Function("CloseWait",
                  [](const Panels& panels, const std::string& reason) { panels.UIManager()->CloseWait(reason); })
        .Function("ShowBlock", [](const Panels& panels, const std::string& reason,
                                  int state) { panels.UIManager()->ShowBlock(reason, state); })
        .Function("CloseBlock",
                  [](const Panels& panels, const std::string& reason) { panels.UIManager()->CloseBlock(reason); })
        .Function("IsBlock", [](const Panels& panels) { return panels.UIManager()->IsBlock(); })
        .Function("OpenWindow",
                  [](const Panels& panels, const std::string& title, const std::string& text,
                     script::Function confirm) { panels.UIManager()->OpenWindow(title, text, std::move(confirm)); })
        .Function("OpenSpecWindow",
                  [](const Panels& panels, int matchEndType, script::Function callback) {
                      // The cast takes over any int unchanged, so the script must pass the number
                      // of an existing enumerator. The same holds for the kind in
                      // CloseNativePanel.
                      panels.UIManager()->ShowSpecialTips(MatchEndType(matchEndType), std::move(callback));
                  })
        .Function("SetClickEffect",
                  [](const Panels& panels, bool enabled) { panels.UIManager()->SetClickEffect(enabled); })
        .Function("OpenNoticeView",
                  [](const Panels& panels) { panels.UIManager()->Creat<NoticePanelView>(UiPanelKind::Notice); })
        .Function("CloseNativePanel",
                  [](const Panels& panels, int kind) { panels.UIManager()->Close(UiPanelKind(kind)); });
}

} // namespace drevan
