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

/// Creates the objects of panels. Each is a canvas below the object with the tag "GuiCamera", and shows a component of
/// a UI package.
class PanelManager : public Manager {
public:
    /// Creates the "GuiCamera" and its "Stage Camera", which draws the panels and nothing else. Switching that camera
    /// off hides them all.
    static void CreateScreen(engine::Scene& scene);
    /// Returns the "GuiCamera", which holds all panels. Null if there is none; panels then lie at the top of the scene.
    engine::SceneObject* Parent();

    /// Creates a panel for a view written in C++. Loads the UI package if necessary, on behalf of the panel
    /// `panelName`. Returns null if there is no such package; the log has the reason.
    engine::SceneObject* CreateView(const std::string& packagename, const std::string& assetPackage,
                                    const std::string& panelName, bool FitProfiledScreen);
    /// Creates a panel with a component of a UI package that is already loaded. The panel is named after the package if
    /// `panelName` is empty.
    engine::SceneObject* onCreatPanel(const std::string& packagename, bool FitProfiledScreen,
                                      const std::string& panelName, const std::string& componentName);

    /// Creates a script's panel and ties `table` to it by a LuaBehaviour. The panel is hidden at first; `func` gets the
    /// table and the panel. Does nothing if such a panel is already open. `updateType` has no effect.
    void CreatePanel(const std::string& packagename, const std::string& panelName, const std::string& componentName,
                     const script::Table& table, bool FitProfiledScreen, const script::Function& func, int updateType);
    /// Creates a script's panel with a package's component "Main", after loading the package over several frames.
    /// `func` gets the panel. The panel is hidden at first, unless its package was already loaded. `updateType` has no
    /// effect.
    void CreatePanelAsyncEntry(std::string packagename, std::string assetPackage, script::Table table,
                               bool FitProfiledScreen, script::Function func, int updateType);
    void ClosePanel(const std::string& packageName, const std::string& panelName);
    /// Removes a UI package that CreatePanelAsyncEntry has loaded, and the asset package of the same name.
    void RemovePackage(const std::string& name);

    /// Stretches a panel's component over the whole screen, but keeps its content clear of a notch.
    static void ScreenAdaption(const engine::SceneObject& component);
    static std::vector<float> GetScaleCoefficient() { return {}; } ///< only kept for scripts; always empty

protected:
    void OnCreate() override;

private:
    /// Returns null if there is no such panel, or if it was closed in this frame.
    engine::SceneObject* FindPanel(const std::string& panelName);
    engine::Routine CreatePanelAsync(std::string packagename, std::string assetPackage, script::Table table,
                                     bool FitProfiledScreen, script::Function func, int updateType);
    /// Returns null if the panel can't be created; the log has the reason.
    class LuaBehaviour* AddScriptPanel(const std::string& packagename, const std::string& panelName,
                                       const std::string& componentName, const script::Table& table,
                                       bool FitProfiledScreen, int updateType);

    engine::Handle<engine::SceneObject> parent;
    engine::Asset<stage::Prefab> GUIPanel; ///< the canvas of every panel
};

} // namespace drevan
