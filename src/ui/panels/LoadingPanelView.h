#pragma once

#include "services/Util.h"
#include "ui/View.h"

#include <memory>

namespace drevan {

/// Fills the screen while something is loaded: a bar that moves smoothly towards the progress that it is told, and a
/// tip that changes now and then. Told to close, it does so once the bar is full.
class LoadingPanelView : public View {
public:
    LoadingPanelView();
    ~LoadingPanelView() override;
    /// Null without one.
    static LoadingPanelView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;
    void OnMessage(const engine::Message& message) override;

    /// It is hidden until then.
    void Show();
    void Reset() { targetProgress = 0; }
    /// In percent. It never goes back.
    void ChangeProgressValue(float value) { targetProgress = std::max(targetProgress, value); }
    void ShowTips();

protected:
    void OnFrame() override;

private:
    struct Parts;

    static inline engine::Handle<LoadingPanelView> instance;
    std::unique_ptr<Parts> parts; ///< from Init on
    float targetProgress = 0, progressValue = 0;
    float elapsed = 0; ///< in seconds
    bool closeRequested = false;
    LoadTiming smoothing;
    int lastTip = 0, nextTipStep = 1;
};

} // namespace drevan
