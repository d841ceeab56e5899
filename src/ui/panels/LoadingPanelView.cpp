/*
 * Shows the progress of loading with a bar that trails behind the reported value. Init leaves the
 * panel hidden until Show. From then on targetProgress holds what was reported and progressValue
 * what the bar displays, and OnFrame moves the second towards the first. A message "CloseLoading"
 * only sets a flag, which OnFrame acts on.
 */
#include "ui/panels/LoadingPanelView.h"

#include "data/ConfigMgr.h"
#include "engine/Engine.h"
#include "services/LTLocalization.h"
#include "stage/Label.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Slider.h"
#include "ui/Layout.h"
#include "ui/ScreenOrder.h"
#include "ui/UIManager.h"

namespace drevan {

// The member initialisers run after the base class Layout is constructed, so they can already
// search in `main`.
struct LoadingPanelView::Parts : Layout {
    explicit Parts(engine::SceneObject& main) : Layout(main) {}
    stage::Slider& bar = Get<stage::Slider>("UI/Slider");
    stage::Label& tip = Get<stage::Label>("UI/n11");
    stage::Pages& inOut = GetPages("", "InOut");
};

// Nothing reacts to "LoadingFinish".
LoadingPanelView::LoadingPanelView() { MessageList = {"CloseLoading", "LoadStoryAsset", "LoadingFinish"}; }

LoadingPanelView::~LoadingPanelView() = default;

void LoadingPanelView::Init(PanelType panelType)
{
    View::Init(panelType);
    instance = this;
    UIPanel->order = ScreenOrder::kLoading;
    parts = std::make_unique<Parts>(Main());
    parts->bar.Set(0);
    smoothing = {.startTime = GetEngine().clock.Now()};
    smoothing.catchUpTime = 50;
    UIPanel->SetEnabled(false);
}

void LoadingPanelView::Close()
{
    instance = nullptr;
    View::Close();
}

void LoadingPanelView::OnMessage(const engine::Message& message)
{
    if (message.name == "CloseLoading") closeRequested = true;
    if (message.name == "LoadStoryAsset") UIManager()->hooks.loadStoryAssets();
}

void LoadingPanelView::Show()
{
    UIPanel->SetEnabled(true);
    // ChangeProgressValue can only raise the target, so a new load has to start from 0 here.
    targetProgress = 0;
    ShowTips();
    parts->inOut.Select(1);
}

void LoadingPanelView::OnFrame()
{
    constexpr float kDelay = 0.75f, kTipTime = 4; // in seconds
    elapsed += GetEngine().clock.FrameTime();
    // During the first 0.75 seconds the bar, the tips and a requested close all wait.
    if (!UIPanel || elapsed < kDelay) return;
    // With nextTipStep at 1 the tip changes after 4 seconds, then at 2 after 8 seconds, and so on.
    if (elapsed > float(nextTipStep) * kTipTime) {
        ShowTips();
        ++nextTipStep;
    }
    Util::SetProgressValue(parts->bar, smoothing, targetProgress);
    progressValue = parts->bar.value;
    if (closeRequested && progressValue >= 100) UIManager()->Close(UiPanelKind::Loading);
}

void LoadingPanelView::ShowTips()
{
    const auto table = ConfigMgr::Instance().Table();
    const int count = table ? table->Variables.loading_tips_num : 0; // the tips are numbered from 1 to count - 1
    const int before = lastTip;
    // Draws again if the tip is the same as before. A count of 2 leaves just tip 1, so a repeat
    // must be accepted there or the loop would never end.
    do
        lastTip = Util::Random(1, count);
    while (lastTip == before && count > 2);
    parts->tip.text = LTLocalization::GetText(fmt::format("LoadTips{}", lastTip));
}

} // namespace drevan
