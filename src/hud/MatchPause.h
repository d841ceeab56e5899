#pragma once

#include "engine/Timers.h"
#include "hud/MatchRegion.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

namespace drevan {

/// What holds a match or ends it: a pause at once where the match allows it, time-outs where they are counted, and the
/// buttons with which the user skips the rest or gives up.
class MatchPause : public MatchRegion {
public:
    explicit MatchPause(MatchPanelView& view);
    void OnFrame() override;

private:
    void OnMatch(Match& match) override;
    void OnHandOver(Match& match) override;

    /// Nobody has to agree, and nobody counts.
    bool IsQuick() const;
    void OnClickPauseBtn();
    void PauseGame(int32_t kind, bool byMatch = false);
    void OpenMenu();
    void OpenMenuInPlay();
    void ShowMenuInPlay(const Match& match);
    void MatchContinueEvent();
    void Resume();
    void HideMarks();
    void GrantPause(Match& match, int32_t side, uint64_t time, int32_t type);
    void ShowPauseInfo(int32_t side, int32_t type);
    void ShowTimeOut();
    bool IsTimeOutShown() const { return tips.Object().IsActiveSelf(); }
    void UpdatePauseTime(int32_t seconds);

    void ShowMatchEndBtn(int32_t state);
    void OnClickMatchSkipBtn();
    void CheckGiveUp(const Match& match);
    void OnClickGiveUpBtn();
    void GiveUp();

    engine::SceneObject& pauseBtn = Get<stage::Button>("BtnPause").Object();
    std::array<stage::Image*, 2> markBars{&Get<stage::Image>("n43/side"), &Get<stage::Image>("n44/side")};
    std::array<stage::Widget*, 2> marks{&Get<stage::Widget>("n43"), &Get<stage::Widget>("n44")};
    int32_t pauseType = 0;     ///< 1 at once, 2 a time-out with a rival, 3 one without; 0 while the match runs
    bool endsByItself = false; ///< once the match goes on; others are ended by who has begun them
    engine::Handle<engine::SceneObject> openMenu; ///< has the keys until the frame in which it closes ends
    bool isMenuInPlay = false;                    ///< and play goes on behind it; not any more in that frame
    std::array<int32_t, 3> toldMenu{};            ///< the score, and whether play rests after all
    engine::Timer resume;
    bool hadFocus = true;

    Layout tips; ///< a time-out with a rival
    stage::Button& goOn = tips.Get<stage::Button>("Window/GoOn");
    stage::Label &tipsContent = tips.Get<stage::Label>("Window/n4"), &tipsTime = tips.Get<stage::Label>("Window/n5");
    std::array<std::string, 2> names;
    int32_t pauseLeftTime = 0; ///< in seconds
    engine::Timer countDown;

    stage::Button &matchSkipBtn = Get<stage::Button>("n29"), &matchGiveUpBtn = Get<stage::Button>("n30");
    const engine::Asset<stage::Sprite> usualLook = matchSkipBtn.sprite;
    int32_t matchSkipBtnState = 0; ///< 2 when the match may be ended now, else it is greyed; 0 for no button
};

} // namespace drevan
