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

/// Functions of the application layer, which panels need but can't include. The channel is the store through which the
/// game is sold; it also holds the users' accounts.
struct PanelHooks {
    std::function<void()> reLogin = [] {};    ///< returns to the login
    std::function<void()> logOut = [] {};     ///< logs out of the channel
    std::function<void()> leaveMatch;         ///< quits; only set if the program was started for one match
    std::function<void()> firstLogin = [] {}; ///< logs into the channel, if the user hasn't done so yet
    std::function<int()> channelType = [] { return 0; };
    std::function<void()> closeGuide = [] {};
    std::function<void(bool)> showMatch = [](bool) {}; ///< shows the match and lets its camera move, or the reverse
    std::function<void()> closeMatch = [] {};          ///< closes the match's screen
    std::function<void()> loadStoryAssets = [] {};
};

/// Opens and closes the panels that are written in C++, each at most once. Also passes on requests to CmWaitView.
class UIManager : public Manager {
public:
    UIManager();
    ~UIManager() override;
    /// The manager, or null if there is none.
    static UIManager* Instance() { return instance; }

    /// Returns the panel, after opening it if necessary. Returns null if its UI package is missing; the log has the
    /// reason.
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
    /// Hides a panel, which stays open.
    void Hide(UiPanelKind kind) { SetShown(kind, false); }
    void Show(UiPanelKind kind) { SetShown(kind, true); }
    void Close(UiPanelKind kind);
    void ClosePanels(PanelType panelType);

    // Requests to CmWaitView, which is opened when it is first needed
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
    /// Returns null if the panel isn't open.
    View* Find(UiPanelKind kind) const;
    engine::SceneObject* CreatePanel(UiPanelKind kind);
    void Open(UiPanelKind kind, View& view);
    void SetShown(UiPanelKind kind, bool on);
    CmWaitView* WaitView() const;

    static inline UIManager* instance = nullptr;
    std::map<UiPanelKind, engine::Handle<View>> openViews;
};

} // namespace drevan
