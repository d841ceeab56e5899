#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// Pauses a match or ends it early. Some matches can be paused at any time, others only by a limited number of
/// time-outs. Buttons let the user skip the rest of a match or give up.
class MatchPause : public MatchRegion {
public:
    explicit MatchPause(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;

    /// True if the match can be paused at any time: there is no rival who has to agree, and no limit.
    bool CanPauseAnytime() const;
    void OnClickPauseBtn();
    /// Shows the menu or the window of a time-out, depending on the PauseKind. `byMatch` sets endsByItself.
    void PauseGame(int32_t kind, bool byMatch = false);
    void OpenMenu();
    void OpenMenuInPlay();
    void ShowMenuInPlay(const Match& match);
    void MatchContinueEvent();
    void Resume();
    void HideMarks();
    /// Passes on the answer to a side's request for a time-out, which is due from `time` on (match time in ms).
    void AnswerRequest(Match& match, int32_t side, uint64_t time, int32_t answer);
    void ShowPauseInfo(int32_t side, int32_t answer);
    void ShowTimeout();
    bool IsTimeoutShown() const { return tips.Object().IsActiveSelf(); }
    void UpdatePauseTime(int32_t seconds);

    void ShowMatchEndBtn(int32_t state); ///< sets matchSkipBtnState
    void OnClickMatchSkipBtn();
    void CheckGiveUp(const Match& match);
    void OnClickGiveUpBtn();
    void GiveUp();

    engine::SceneObject& pauseBtn = Get<stage::Button>("BtnPause").Object();
    // For each side the sign that it has requested a time-out, and the bar on it in the colour of the team
    std::array<stage::Image*, 2> markBars{&Get<stage::Image>("n43/side"), &Get<stage::Image>("n44/side")};
    std::array<stage::Widget*, 2> marks{&Get<stage::Widget>("n43"), &Get<stage::Widget>("n44")};
    int32_t pauseType = 0;     ///< a PauseKind, or 0 while the match runs
    bool endsByItself = false; ///< the match ends the pause; otherwise whoever began it does
    /// The scripts' menu. It gets all keys, even in the frame in which it closes.
    engine::Handle<engine::SceneObject> openMenu;
    bool isMenuInPlay = false;          ///< play continues behind the menu; false once it is closing
    std::array<int32_t, 3> menuState{}; ///< score and whether play was stopped when the menu opened
    engine::Timer resume;
    bool hadFocus = true;

    Layout tips; ///< the window during a time-out with a rival
    stage::Button& continueButton = tips.Get<stage::Button>("Window/GoOn");
    stage::Label &tipsContent = tips.Get<stage::Label>("Window/n4"), &tipsTime = tips.Get<stage::Label>("Window/n5");
    std::array<std::string, 2> names;
    int32_t pauseLeftTime = 0; ///< in seconds
    engine::Timer countDown;

    stage::Button &matchSkipBtn = Get<stage::Button>("n29"), &matchGiveUpBtn = Get<stage::Button>("n30");
    const engine::Asset<stage::Sprite> usualLook = matchSkipBtn.sprite;
    int32_t matchSkipBtnState = 0; ///< 2 if the match may be ended now, 0 for no button, otherwise greyed out
};

} // namespace drevan
