#pragma once

namespace drevan {

/// Values for the `order` of canvases. A canvas covers those with lower values.
struct ScreenOrder {
    static constexpr int kSplash = 0; ///< the splash screen of the start-up
    static constexpr int kMessageBox = 10;
    static constexpr int kEffects = 10; ///< effects over the whole view of a match
    static constexpr int kBars = 20;    ///< bars above players' heads
    static constexpr int kMatch = 30;   ///< the match screen
    static constexpr int kGuide = 40;
    static constexpr int kPanels = 50;
    static constexpr int kLoading = 700; ///< the loading panel and the notices
    static constexpr int kWait = 5000;   ///< CmWaitView; the panels of scripts lie between kPanels and this
    static constexpr int kTools = 5010;
    static constexpr int kBoot = 5020; ///< the boot screen
    static constexpr int kBootTips = 5021;
};

} // namespace drevan
