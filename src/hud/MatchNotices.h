#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/motion/Animation.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// Everything that appears for a moment: the referee's announcements, the advantage sign, the arrow for the direction
/// of attack, the board before a half, the mask between a whistle and the restart, tips, and the wait for a rival.
class MatchNotices : public MatchRegion {
public:
    explicit MatchNotices(MatchPanelView& view);
    void OnFrame() override;

private:
    enum Icon { Whistle, Restart, Clock, Advantage };

    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;
    void Show(const PhaseShown& shown);
    /// Shows a text on the banner for some seconds, as soon as the big score board has gone.
    void Announce(const std::string& text, double seconds, int32_t iconIndex);
    void Announce(const std::vector<std::string>& notice);
    void BeginKickOff(const Match& match);
    void ShowArrow(bool attacksRight);
    void ShowTip(const std::string& textKey);
    void ShowTeamLogo(const Match& match);
    void TurnTeamLogo();
    void HideTeamLogo();
    void ShowMask(const char* clip);
    void OpenWaitRival(int32_t seconds);

    Notice& banner = MakeNotice("n13");
    double pendingBannerSeconds = 0; ///< seconds for which a waiting text will be shown, or 0
    stage::Image& icon = Get<stage::Image>("n13/icon");
    stage::Label& title = Get<stage::Label>("n13/title");
    stage::Animation& arrow = Get<stage::Animation>("Arrow");
    engine::Timer showArrow;
    Notice& tip = MakeNotice("Tip");
    stage::Label& tipText = Get<stage::Label>("Tip/Text");
    MatchPhase announcedPhase = MatchPhase::PreMatch;
    bool hadRival = false;

    Layout mask;
    stage::Animation& maskAnim = mask.Get<stage::Animation>();

    Layout board;
    std::array<stage::Image*, 2> logos{&board.Get<stage::Image>("Left"), &board.Get<stage::Image>("Right")};
    stage::Label& boardScore = board.Get<stage::Label>("Text");
    engine::Timer hideTeamLogo;

    Layout waiting;
    stage::Label& waitRivalText = waiting.Get<stage::Label>("Window/text2");
    int32_t waitRivalTime = -1; ///< in seconds; below 0 if nobody is waiting
    double countDownStar = 0;   ///< when waitRivalTime last changed
};

} // namespace drevan
