#pragma once

#include "engine/SceneObject.h"
#include "script/Value.h"
#include "ui/View.h"

#include <functional>
#include <map>
#include <string>

namespace drevan {

class CmWaitView;
enum class MatchEndType;

/// What panels ask of the layers above them. What isn't set does nothing.
struct PanelHooks {
    std::function<void()> reLogin = [] {};    ///< begins anew with the login
    std::function<void()> logOut = [] {};     ///< of the channel
    std::function<void()> leaveMatch;         ///< which ends the program; not set where a menu leads to matches
    std::function<void()> firstLogin = [] {}; ///< into the channel, if that still waits for it
    std::function<int()> channelType = [] { return 0; };
    std::function<void()> closeGuide = [] {};
    std::function<void(bool)> showMatch = [](bool) {}; ///< its screen and moving cameras, or neither
    std::function<void()> closeMatch = [] {};          ///< its screen, which isn't opened here
    /// Loads what stories need; the panel "Loading" hears how far that is, from 30 to 100.
    std::function<void()> loadStoryAssets = [] {};
};

/// Opens and closes the game's own panels, each at most once, and leads to the one that says when to wait.
class UIManager : public Manager {
public:
    UIManager();
    ~UIManager() override;
    /// Null before and after its life.
    static UIManager* Instance() { return instance; }

    /// The panel, made if it isn't there yet. Null, with an error line, when its UI package is missing.
    template <class T>
    T* Creat(UiPanelKind kind)
    {
        if (View* open = Find(kind)) return dynamic_cast<T*>(open);
        engine::SceneObject* panel = CreatePanel(kind);
        if (!panel) return nullptr;
        T& view = panel->AddComponent<T>();
        Open(kind, view);
        return &view;
    }
    /// A hidden panel is still open.
    void Hide(UiPanelKind kind) { SetShown(kind, false); }
    void Show(UiPanelKind kind) { SetShown(kind, true); }
    void Close(UiPanelKind kind);
    /// All of that type.
    void ClosePanels(PanelType panelType);

    // What the panel CmWait shows; it is made when it is first needed.
    void ShowWait(const std::string& reason);
    void CloseWait(const std::string& reason);
    void ShowBlock(const std::string& reason, int state);
    void CloseBlock(const std::string& reason);
    bool IsBlock() const;
    void SetClickEffect(bool enabled);
    void OpenWindow(const std::string& title, const std::string& text, script::Function confirm);
    void ShowSpecialTips(MatchEndType type, script::Function callback);
    void ShowTips(const std::string& text);

    PanelHooks hooks;

private:
    /// Null when it isn't open.
    View* Find(UiPanelKind kind) const;
    engine::SceneObject* CreatePanel(UiPanelKind kind);
    void Open(UiPanelKind kind, View& view);
    void SetShown(UiPanelKind kind, bool on);
    CmWaitView* WaitView() const;

    static inline UIManager* instance = nullptr;
    std::map<UiPanelKind, engine::Handle<View>> openViews;
};

} // namespace drevan
