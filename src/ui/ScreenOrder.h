#pragma once

namespace drevan {

/// Which canvases cover which: their `order`, from below.
struct ScreenOrder {
    static constexpr int kSplash = 0;   ///< behind all that the start shows
    static constexpr int kEffects = 10; ///< over the whole picture, such as the mask of a restart
    static constexpr int kBars = 20;    ///< what hangs above players
    static constexpr int kMatch = 30;   ///< the match screen
    static constexpr int kGuide = 40;
    static constexpr int kPanels = 50;
    static constexpr int kWait = 5000; ///< those of scripts lie between kPanels and this
    static constexpr int kTools = 5010;
    static constexpr int kBoot = 5020; ///< the boot screen
    static constexpr int kBootTips = 5021;
};

} // namespace drevan
