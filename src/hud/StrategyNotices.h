#pragma once

#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

#include <deque>

namespace drevan {

/// Announces, one after the other, which players have recovered stamina and which strategies are active. It uses match
/// time, so the announcements wait while the match is paused.
class StrategyNotices : public MatchRegion {
public:
    explicit StrategyNotices(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void CheckStrategyEventMessage(Match& match);
    void ShowRecovery(const StrategyEvent& event, const Match& match);
    void ShowStrategy(const StrategyEvent& event, const Match& match);

    // The recoveries and the strategies that are still to be announced
    std::deque<StrategyEvent> strategyEventQueue, strategyActiveQueue;
    // How long a recovery is shown, and when the last recovery and the last strategy appeared, in ms of match time
    uint64_t strategyEventKeepTime = 1500, preShowStrategyEventTime = 0, preShowStrategyActiveTime = 0;
    bool isBeforeRestart = false; ///< everybody is in place for a restart; announcements are already shown

    stage::Widget& notice = Get<stage::Widget>("EventItem1");
    stage::Image& side = Get<stage::Image>("EventItem1/side");
    stage::Label &name = Get<stage::Label>("EventItem1/Name"), &gain = Get<stage::Label>("EventItem1/n15");
    stage::Widget &stamina = Get<stage::Widget>("EventItem1/Bar"), &recovered = Get<stage::Widget>("EventItem1/New");
    float before = 0, after = 0; ///< stamina, from 0 to 1
    double shownSince = 0;       ///< in seconds since the start of the program

    stage::Animation& banner = Get<stage::Animation>("tacticsActivate");
    stage::Image &bannerSide = Get<stage::Image>("tacticsActivate/side"),
                 &bannerIcon = Get<stage::Image>("tacticsActivate/icon");
    stage::Label& bannerTitle = Get<stage::Label>("tacticsActivate/title");
};

} // namespace drevan
