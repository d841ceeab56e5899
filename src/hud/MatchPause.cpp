#include "hud/MatchPause.h"

#include "data/ConfigMgr.h"
#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Facade.h"
#include "match/Match.h"
#include "match/StoryMatchDirector.h"
#include "script/Value.h"
#include "services/LTLocalization.h"
#include "services/Util.h"
#include "ui/panels/CmWaitView.h"
#include "ui/ScreenParts.h"
#include "ui/UIManager.h"

#include <utility>
#include <vector>

namespace drevan {

namespace {

enum PauseKind {
    kQuickPause = 1,
    kTimeout = 2,     ///< with a rival: a window counts down
    kLoneTimeout = 3, ///< without a rival: the menu is open
};

/// Values of TimeoutAnswered::answer.
constexpr int32_t kNoneLeft = 0, kGranted = 1;

/// Shows a text on the banner for one second, with a clock as its icon.
void Announce(std::string text)
{
    engine::Facade::Instance().SendMessageCommand("MatchEventNotify",
                                                  std::vector<std::string>{std::move(text), "1", "2"});
}

} // namespace

MatchPause::MatchPause(MatchPanelView& view)
    : MatchRegion(view, MatchRoot::Always, "ui://Match/MatchPause"),
      tips(view.Root(MatchRoot::Panels), "ui://Match/TimeOut")
{
    for (const char* button : {"n29", "n30"})
        view.belowMenus.Add(Get<stage::Widget>(button));
    Get<stage::Button>("BtnPause").onClick = [this] { OnClickPauseBtn(); };
    for (const char* mark : {"n43/n47", "n44/n47"})
        Get<stage::Label>(mark).text = LTLocalization::GetText("TimeOut");
    tips.Get<stage::Label>("Window/title").text = LTLocalization::GetText("TimeOut1");
    tips.Get<stage::Label>("Window/Left").text = LTLocalization::GetText("LeftT");
    continueButton.title = LTLocalization::GetText("Menu_GoOn");
    continueButton.onClick = [this] {
        continueButton.isUsable = false; // until the rival agrees, too
        tipsContent.text = TextWith("Wait_Title", names[1 - launch->Options().mySide]);
        launch->LeavePause();
    };
    matchSkipBtn.title = LTLocalization::GetText("GameSkip");
    matchSkipBtn.onClick = [this] { OnClickMatchSkipBtn(); };
    matchGiveUpBtn.title = LTLocalization::GetText("Pause4");
    matchGiveUpBtn.onClick = [this] { OnClickGiveUpBtn(); };

    On("MatchPauseApply", [](Match& match) { match.UserTeam().RequestPause(false); });
    On<TimeoutGranted>([this](const TimeoutGranted& pause, Match& match) {
        // A serious injury also requests a time-out, which nobody would end in a watched match.
        if (!launch->Options().isWatched) AnswerRequest(match, pause.side, pause.time, kGranted);
    });
    On<script::Table>("MatchPauseApplySuc", [this](const script::Table& pause, Match& match) {
        AnswerRequest(match, pause.Get<int32_t>(1, -1), pause.Get<uint64_t>(2), pause.Get<int32_t>(3));
    });
    On<TimeoutAnswered>([this](const TimeoutAnswered& request) { ShowPauseInfo(request.side, request.answer); });
    On<TimeoutBegun>([this](const TimeoutBegun&, Match& match) {
        PauseGame(match.IsPaused() ? kTimeout : kLoneTimeout, true); // the rival may have left in the meantime
    });
    On<PhaseShown>([this](const PhaseShown& shown) {
        if (shown.phase == MatchPhase::FirstExtraTime) HideMarks(); // extra time has no time-outs
    });
    On<script::Table>("MatchPauseInfoShow", [this](const script::Table& info) {
        ShowPauseInfo(info.Get<int32_t>(1, -1), info.Get<int32_t>(2));
    });
    On<int>("MatchPause", [this](int kind) { PauseGame(kind); });
    On("MatchContinue", [this](Match& match) {
        isMenuInPlay = false;
        // A time-out that began while the menu was open continues.
        const bool continues = IsTimeoutShown() && endsByItself && match.IsPaused();
        continues ? launch->Hold(false) : MatchContinueEvent();
    });
    On<StoryProgress>([this](const StoryProgress& story) {
        if (story.kind == StoryProgress::Kind::MayEnd) ShowMatchEndBtn(story.value);
    });
    On<int>("ShowMatchEndBtn", [this](int state) { ShowMatchEndBtn(state); });
    if (MatchSetting::Instance().IsChampionShip)
        On<GoalScored>([this](const GoalScored&, Match& match) { CheckGiveUp(match); });
    Watch();
}

void MatchPause::OnMatch(Match& match)
{
    for (const int32_t side : {0, 1}) {
        names[side] = match.data.GetTeamData(side)->Name;
        markBars[side]->colour = ColourOf(*match.data.GetTeamData(side));
    }
    HideMarks(); // a restarted story match has forgotten any requested time-out
}

void MatchPause::OnHandOver(Match& match)
{
    if (IsTimeoutShown() && endsByItself && !match.IsPaused()) Resume(); // the time-out is over
    if (openMenu && isMenuInPlay) {
        if (pauseType == 0 && CanPauseAnytime()) PauseGame(kQuickPause); // the rival has left
        ShowMenuInPlay(match);
    }
    const MatchSetting& setting = MatchSetting::Instance();
    // A GroundType above 1 stands for the small-sided scenes, which have no pause button.
    pauseBtn.SetActive(pauseType == 0 && !match.inputs.recorderLeads && setting.GroundType <= 1);
    for (stage::Widget* mark : marks)
        mark->alpha = view.showsRoutine ? 0 : 1;
}

void MatchPause::OnFrame()
{
    if (!launch->HasStarted()) return; // the loading screen covers everything, and the rival isn't known yet
    const engine::Input& input = GetEngine().input;
    CmWaitView* wait = CmWaitView::Instance();
    using Mode = CmWaitView::Mode;
    const Mode shown = wait ? wait->Shown() : Mode::Nothing;
    const bool isAsked = shown == Mode::Tips || shown == Mode::Confirm;
    if (openMenu && !isAsked && input.WasPressed("Pad start")) Util::CallMethod("Game", "OneKeyReturn");
    const bool isInMenu = openMenu || isAsked || view.isHidden;
    // The press that closed the menu isn't meant for the match.
    if (std::exchange(launch->userInput.isInMenu, isInMenu) && !isInMenu) launch->userInput.Forget();
    const bool wantsMenu = input.WasPressed("Escape") || input.WasPressed("Pad start");
    if (isAsked && wantsMenu && !openMenu) return wait->CloseTips();
    const bool isInTimeout = pauseType == kTimeout && endsByItself;
    if (pauseType != 0 && !isInTimeout && !resume.IsRunning()) return;
    if (shown != Mode::Nothing && shown != Mode::LightTip) return; // the user has to answer the open window first
    if (openMenu || view.HasGuidePage()) return;
    if (wantsMenu && view.isChatOpen && Object().IsActive()) return; // this press closes the chat
    const bool mayPause = CanPauseAnytime() && !isInTimeout;
    // hadFocus doesn't change while there is a rival: if the rival leaves while the user is in another window, the
    // match pauses then.
    const bool hasLostFocus = mayPause && std::exchange(hadFocus, input.hasFocus) && !input.hasFocus;
    if (mayPause && (wantsMenu || (hasLostFocus && !launch->Options().isWatched))) return OnClickPauseBtn();
    if (wantsMenu) OpenMenuInPlay();
}

// Pauses

bool MatchPause::CanPauseAnytime() const
{
    return !launch->HasRival() && (MatchSetting::Instance().QuickPause || launch->Options().isWatched);
}

void MatchPause::OnClickPauseBtn()
{
    if (!CanPauseAnytime()) return GetEngine().facade->SendMessageCommand("MatchPauseApply");
    GetEngine().facade->SendMessageCommand("MatchPause", static_cast<int>(kQuickPause));
}

void MatchPause::PauseGame(int32_t kind, bool byMatch)
{
    pauseType = kind;
    endsByItself = byMatch;
    continueButton.Object().SetActive(byMatch);
    continueButton.isUsable = true;
    resume.Stop();
    view.isHidden = kind == kQuickPause || kind == kLoneTimeout;
    view.isHidden ? OpenMenu() : ShowTimeout();
}

/// Opens the scripts' menu, which sends "MatchContinue" when it closes. The match stays paused until then, even if its
/// story restarts.
void MatchPause::OpenMenu()
{
    launch->Hold(true);
    Util::CallMethod("Game", "OpenPanel", {"Pause"});
    openMenu = GetEngine().scene.Find("PausePanel");
}

/// Opens the menu in a match that only a time-out can stop. Play continues behind it, and the user can leave the match.
void MatchPause::OpenMenuInPlay()
{
    launch->Do([this](const Match& match) { ShowMenuInPlay(match); });
}

/// The menu reads the match only when it opens, so this opens it again whenever the score has changed or play has
/// stopped or resumed.
void MatchPause::ShowMenuInPlay(const Match& match)
{
    const bool isStopped = launch->IsHeld() || (match.IsPaused() && !launch->IsShowingReplay());
    const std::array state{match.GoalCount(0), match.GoalCount(1), int32_t{isStopped}};
    if (std::exchange(menuState, state) == state && openMenu) return;
    Util::CallMethod("Game", "OpenPanel", {"Pause", !isStopped});
    openMenu = GetEngine().scene.Find("PausePanel");
    isMenuInPlay = true;
}

/// After a quick pause the user has a moment to find their player before play resumes.
void MatchPause::MatchContinueEvent()
{
    constexpr double kUntilShown = 0.7, kUntilPlay = 1.4;
    if (pauseType == kQuickPause && CanPauseAnytime())
        resume = GetEngine().timers.After(kUntilShown, [this] {
            Resume();
            resume = GetEngine().timers.After(kUntilPlay, [this] { launch->Hold(false); });
        });
    else {
        Resume();
        launch->Hold(false);
    }
}

void MatchPause::Resume()
{
    view.isHidden = false;
    countDown.Stop();
    tips.Object().SetActive(false);
    if (std::exchange(pauseType, 0) != 0) HideMarks(); // otherwise a requested time-out is still to come
}

void MatchPause::HideMarks()
{
    for (const stage::Widget* mark : marks)
        mark->Object().SetActive(false);
}

void MatchPause::AnswerRequest(Match& match, int32_t side, uint64_t time, int32_t answer)
{
    if (side != 0 && side != 1) return;
    if (answer != kGranted && launch->HasRival()) return ShowPauseInfo(side, answer); // a refusal concerns one side
    match.TeamAt(side).GetTeamData().SetPauseApplyData(time, answer);
}

/// Marks the team whose time-out comes at the next restart, or says why the request has failed. If the user has no
/// time-outs left, the menu opens as well.
void MatchPause::ShowPauseInfo(int32_t side, int32_t answer)
{
    if (answer == kNoneLeft && side == launch->Options().mySide) OpenMenuInPlay();
    if (answer != kGranted) return Announce(LTLocalization::GetText(answer != kNoneLeft ? "TimeOut4" : "TimeOut3"));
    if (side != 0 && side != 1) return;
    marks[side]->Object().SetActive(true);
}

void MatchPause::ShowTimeout()
{
    const int32_t own = launch->Options().mySide;
    const bool isOwn = marks[own]->Object().IsActiveSelf() && !marks[1 - own]->Object().IsActiveSelf();
    tipsContent.text = TextWith("TimeOut2", names[isOwn ? own : 1 - own]);
    UpdatePauseTime(GameDefines::kPauseTime);
    tips.Object().SetActive(true);
    countDown = GetEngine().timers.Every(
        1, [this] { UpdatePauseTime(pauseLeftTime - 1); }, GameDefines::kPauseTime);
}

void MatchPause::UpdatePauseTime(int32_t seconds)
{
    pauseLeftTime = seconds;
    tipsTime.text = std::to_string(seconds);
}

// Ending the match early

void MatchPause::ShowMatchEndBtn(int32_t state)
{
    matchSkipBtnState = state;
    matchSkipBtn.Object().SetActive(state != 0);
    matchSkipBtn.sprite = state == 2 ? usualLook : matchSkipBtn.disabled; // a click on the greyed button says why
}

void MatchPause::OnClickMatchSkipBtn()
{
    launch->Do([mayEnd = matchSkipBtnState == 2](Match& match) {
        if (mayEnd) {
            match.ClearBallInPlay();
            match.NotifyScripts(ScriptEvent::kMatchOver);
            match.outbox.Send(MatchEnded{MatchEndType::MatchEnd}); // only after the scripts have been told
        } else if (const StoryMatchDirector* story = match.StoryDirector()) {
            const std::string tip = story->SkipTip();
            if (auto* wait = CmWaitView::Instance(); wait && !tip.empty()) wait->ShowLightTips(tip);
        }
    });
}

/// Lets the user give up when their team is far behind.
void MatchPause::CheckGiveUp(const Match& match)
{
    const int32_t own = match.UserSide();
    const int32_t behind = match.GoalCount(1 - own) - match.GoalCount(own);
    matchGiveUpBtn.Object().SetActive(behind >= ConfigMgr::Instance().Table()->Variables.CommitFailureCondition);
}

void MatchPause::OnClickGiveUpBtn()
{
    UIManager* panels = UIManager::Instance();
    auto* wait = panels ? panels->Creat<CmWaitView>(UiPanelKind::CmWait) : nullptr;
    if (!wait) return;
    const auto giveUp = [this, match = engine::Handle(&view)] { // the question may outlive the match screen
        if (match) GiveUp();
    };
    wait->OpenWindow(LTLocalization::GetText("Pause4"), LTLocalization::GetText("Pause5"), giveUp, {});
}

/// Tells the scripts, which end the match when their server answers. Without a rival it may not answer, so this ends
/// the match directly.
void MatchPause::GiveUp()
{
    const auto time = static_cast<uint32_t>(launch->Clocks().simTime);
    // The event, no player, the side, the time, and that the match doesn't continue
    Util::CallMethod("Network", "MatchEventNotify", {ScriptEvent::kGaveUp, 0, launch->Options().mySide, time, 0});
    if (!launch->HasRival())
        GetEngine().facade->SendMessageCommand("MatchEnd", static_cast<int>(MatchEndType::MatchForceEnd));
}

} // namespace drevan
