#pragma once

#include "engine/Asset.h"
#include "engine/Handle.h"
#include "engine/Routine.h"
#include "script/Value.h"
#include "services/Base.h"
#include "stage/Prefab.h"

#include <string>
#include <vector>

namespace drevan {

/// Makes the objects of panels: each a canvas below the object with the tag "GuiCamera", with a component of a UI
/// package on it.
class PanelManager : public Manager {
public:
    /// The "GuiCamera". All panels belong to its "Stage Camera", which sees nothing itself: switched off, it hides
    /// them.
    static void CreateScreen(engine::Scene& scene);
    /// Where all panels lie; null without a "GuiCamera", when they lie at the top of the scene.
    engine::SceneObject* Parent();

    /// For a view of the game's own, which `panelName` names as the holder of the UI package. Null, with an error line,
    /// when there is no such package.
    engine::SceneObject* CreateView(const std::string& packagename, const std::string& assetPackage,
                                    const std::string& panelName, bool FitProfiledScreen);
    /// Shows a component of a UI package that is there. Without a name the panel gets that of the package.
    engine::SceneObject* onCreatPanel(const std::string& packagename, bool FitProfiledScreen,
                                      const std::string& panelName, const std::string& componentName);

    /// For a script: the table lives with the panel, which is hidden at first. `func` gets the table and the panel.
    /// Nothing happens when there is such a panel already.
    void CreatePanel(const std::string& packagename, const std::string& panelName, const std::string& componentName,
                     const script::Table& table, bool FitProfiledScreen, const script::Function& func, int updateType);
    /// The same for a package's "Main" over several frames, in which the package is loaded. `func` gets the panel. One
    /// whose package was there already is shown at once.
    void CreatePanelAsyncEntry(std::string packagename, std::string assetPackage, script::Table table,
                               bool FitProfiledScreen, script::Function func, int updateType);
    void ClosePanel(const std::string& packageName, const std::string& panelName);
    /// Removes a UI package that CreatePanelAsyncEntry has loaded, and the asset package of the same name.
    void RemovePackage(const std::string& name);

    /// Lets a component of a panel fill the screen, but for what a notch covers.
    static void ScreenAdaption(const engine::SceneObject& component);
    static std::vector<float> GetScaleCoefficient() { return {}; }

protected:
    void OnCreate() override;

private:
    /// Null when there is none, or only one that was closed in this frame.
    engine::SceneObject* FindPanel(const std::string& panelName);
    engine::Routine CreatePanelAsync(std::string packagename, std::string assetPackage, script::Table table,
                                     bool FitProfiledScreen, script::Function func, int updateType);
    /// Null, with an error line, when the panel can't be made.
    class LuaBehaviour* AddScriptPanel(const std::string& packagename, const std::string& panelName,
                                       const std::string& componentName, const script::Table& table,
                                       bool FitProfiledScreen, int updateType);

    engine::Handle<engine::SceneObject> parent;
    engine::Asset<stage::Prefab> GUIPanel; ///< what every panel stands on
};

} // namespace drevan
