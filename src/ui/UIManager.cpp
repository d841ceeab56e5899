/*
 * Keeps the map of open native panels and takes each through its life: Creat in the header looks
 * for an open one, otherwise has CreatePanel build the object and Open register and initialise it,
 * and Close undoes this. PanelData supplies the package, the type and the fitting to the screen
 * for each kind. Requests to show something open CmWaitView on demand, while requests to end or
 * query something leave it closed if it isn't there.
 */
#include "ui/UIManager.h"

#include "services/AtlasManager.h"
#include "ui/PanelManager.h"
#include "ui/panels/CmWaitView.h"

namespace drevan {

// The class needs its namespace here, because inside this method the plain name UIManager means
// the method itself.
UIManager* Base::UIManager() const { return facade().GetManager<drevan::UIManager>("UIManager"); }

UIManager::UIManager()
{
    instance = this;
    // The rows must be there before the first panel is opened, as CreatePanel and Open look them
    // up.
    PanelData::RegisterPanels();
}

UIManager::~UIManager() { instance = nullptr; }

// An entry whose handle has become empty also gives null, so Creat builds the panel again and Open
// overwrites the entry.
View* UIManager::Find(UiPanelKind kind) const
{
    const auto view = openViews.find(kind);
    return view == openViews.end() ? nullptr : view->second.Get();
}

engine::SceneObject* UIManager::CreatePanel(UiPanelKind kind)
{
    const UIPanelInfo* row = PanelData::GetPanelInfo(kind);
    // A kind without a row goes on with the default values of UIPanelInfo instead of failing here.
    const UIPanelInfo info = row ? *row : UIPanelInfo();
    return PanelManager()->CreateView(NameOf(kind), info.bundleName, NameOf(kind), info.fitProfiledScreen);
}

void UIManager::Open(UiPanelKind kind, View& view)
{
    // The entry and the canvas are set before Init, so an Init that asks for its own panel finds
    // it instead of opening a second one, and can use UIPanel.
    openViews[kind] = &view;
    view.UIPanel = view.Object().GetComponent<stage::Canvas>();
    const UIPanelInfo* row = PanelData::GetPanelInfo(kind);
    view.Init(row ? row->panelType : PanelType::None);
}

void UIManager::SetShown(UiPanelKind kind, bool on)
{
    const View* view = Find(kind);
    if (view && view->UIPanel) view->UIPanel->SetEnabled(on);
}

void UIManager::Close(UiPanelKind kind)
{
    // The match screen is closed by the application layer through its hook, so the map isn't
    // consulted for it.
    if (kind == UiPanelKind::Match) return hooks.closeMatch();
    const auto entry = openViews.find(kind);
    if (entry == openViews.end()) return;
    // The handle is copied because erase destroys the entry. Erasing before the view closes means
    // that a nested Close of the same kind finds nothing and returns.
    const engine::Handle<View> view = entry->second;
    openViews.erase(entry);
    if (view) view->Close();
    const UIPanelInfo* row = PanelData::GetPanelInfo(kind);
    // Gives up the package under the same names with which CreatePanel asked for it.
    if (row) AtlasManager()->RemoveAltalsPackage(NameOf(kind), row->bundleName, NameOf(kind));
}

void UIManager::ClosePanels(PanelType panelType)
{
    const std::map views = openViews; // a copy, as Close changes the map
    // Closing one panel may close others of the copy too; their handles are tested first, and
    // Close ignores a kind that is no longer in the map.
    for (const auto& [kind, view] : views)
        if (view && view->PanleType == panelType) Close(kind);
}

CmWaitView* UIManager::WaitView() const { return dynamic_cast<CmWaitView*>(Find(UiPanelKind::CmWait)); }

void UIManager::ShowWait(const std::string& reason)
{
    // Creat gives null if the panel can't be made, in which case the request is dropped. The other
    // requests that open the view do the same.
    if (auto* view = Creat<CmWaitView>(UiPanelKind::CmWait)) view->AddShowWait(reason);
}

void UIManager::CloseWait(const std::string& reason)
{
    if (CmWaitView* view = WaitView()) view->RemoveShowWait(reason);
}

void UIManager::ShowBlock(const std::string& reason, int state)
{
    if (auto* view = Creat<CmWaitView>(UiPanelKind::CmWait)) view->AddShowBlock(reason, state);
}

void UIManager::CloseBlock(const std::string& reason)
{
    if (CmWaitView* view = WaitView()) view->RemoveBlock(reason);
}

bool UIManager::IsBlock() const { return WaitView() && WaitView()->IsBlock(); }

void UIManager::SetClickEffect(bool enabled)
{
    if (CmWaitView* view = WaitView()) view->SetClickEffect(enabled);
}

void UIManager::OpenWindow(const std::string& title, const std::string& text, script::Function confirm)
{
    if (auto* view = Creat<CmWaitView>(UiPanelKind::CmWait)) view->OpenWindowLua(title, text, std::move(confirm));
}

void UIManager::ShowSpecialTips(MatchEndType type, script::Function callback)
{
    if (auto* view = Creat<CmWaitView>(UiPanelKind::CmWait)) view->OpenSpecial(type, std::move(callback));
}

void UIManager::ShowTips(const std::string& text) { facade().SendMessageCommand("LightTips", text); }

} // namespace drevan
