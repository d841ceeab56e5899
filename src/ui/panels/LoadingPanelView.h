#pragma once

#include "services/Util.h"
#include "ui/View.h"

#include <memory>

namespace drevan {

/// A full-screen panel for loading: a bar that moves smoothly towards the reported progress, and a tip that changes
/// every few seconds. After the message "CloseLoading" it closes as soon as the bar is full.
class LoadingPanelView : public View {
public:
    LoadingPanelView();
    ~LoadingPanelView() override;
    /// The open panel, or null if there is none.
    static LoadingPanelView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;
    void OnMessage(const engine::Message& message) override;

    /// Shows the panel, which is hidden at first.
    void Show();
    void Reset() { targetProgress = 0; }
    /// Reports the progress in percent. Lower values than before are ignored.
    void ChangeProgressValue(float value) { targetProgress = std::max(targetProgress, value); }
    /// Shows another tip, chosen at random.
    void ShowTips();

protected:
    void OnFrame() override;

private:
    struct Parts;

    static inline engine::Handle<LoadingPanelView> instance;
    std::unique_ptr<Parts> parts; ///< null before Init
    float targetProgress = 0, progressValue = 0;
    float elapsed = 0; ///< seconds since the panel was opened
    bool closeRequested = false;
    LoadTiming smoothing;
    int lastTip = 0, nextTipStep = 1;
};

} // namespace drevan
