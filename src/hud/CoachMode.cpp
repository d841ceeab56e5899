/*
 * Runs the part of the match screen where the user directs a team that the computer plays. At each
 * hand-over, ShowJoyStickAuto first decides whether coach mode is on; if it isn't, the rest is
 * skipped. Otherwise the order buttons, the focus bar, the tactic tabs and the card of the
 * selected player are brought up to date from the user's team. Clicks on tabs only store a choice,
 * which the next hand-over passes to the input. Timing within the hand-overs is counted in steps
 * of one frame.
 */
#include "hud/CoachMode.h"

#include "data/MatchSetting.h"
#include "driver/InputFrame.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "hud/Palette.h"
#include "match/Match.h"
#include "services/LTLocalization.h"
#include "stage/Prefab.h"
#include "stage/screen/TouchArea.h"
#include "ui/panels/CmWaitView.h"
#include "ui/ScreenParts.h"

#include <algorithm>
#include <utility>

namespace drevan {

namespace {

/// The bar's title and icon for each team focus, and the order button that asks for it, or -1.
constexpr struct {
    const char *title, *icon;
    int button;
} kFocusLooks[] = {
    // indexed by TeamFocus
    {"", "", -1},
    {"CoachMode2", "ui://Common/icon-pass", 1},
    {"CoachMode4", "ui://Common/icon-through", -1},
    {"CoachMode1", "ui://Common/icon-shoot", 0},
    {"CoachMode3", "ui://Common/icon-sprint", 2},
    {"CoachMode7", "ui://Common/icon-pressure", 2},
    {"CoachMode5", "ui://Common/icon-formation", 1},
    {"CoachMode6", "ui://Common/icon-slide", 0},
};

constexpr ButtonFace kAttackOrders[] = {{"Shoot", "shoot"}, {"Pass", "pass"}, {"Order_Dribble", "sprint"}},
                     kDefenceOrders[] = {{"Slide", "slide"}, {"Order_Support", "formation"}, {"Defense", "pressure"}};

/// For each tactic its tab, its input button and its arrow on the grass, or -1.
constexpr struct {
    int tab;
    ButtonFunction button;
    int arrow;
} kTactics[] = {
    // indexed by TeamTacticFocus
    {1, e_ButtonFunction_Coach_1, -1}, {2, e_ButtonFunction_Coach_5, 0}, {4, e_ButtonFunction_Coach_2, 1},
    {5, e_ButtonFunction_Coach_3, 2},  {3, e_ButtonFunction_Coach_4, 3},
};

/// Tells the user that there are no orders in a match that is scored by damage.
void ShowNoOrdersTip()
{
    if (auto* wait = CmWaitView::Instance()) wait->ShowLightTips(LTLocalization::GetText("UNIONSCOREDAMAGE_TIPTS"));
}

} // namespace

CoachMode::CoachMode(MatchPanelView& view)
    : MatchRegion(view, MatchRoot::Controls, "ui://Match/CoachMode"),
      areaArrows(stage::AddPrefab(view.Object(), "Effect/SkillUI/AreaArrow"))
{
    const bool isBlocked = MatchSetting::Instance().IsLeagueScoreMatch;
    // Asks for the opposite of the current mode; IsAuto itself changes only in ShowJoyStickAuto.
    modeButton.onClick = [this] { launch->userInput.ToggleMode(!IsAuto); };
    for (size_t i = 0; i < CoachModeBtn.size(); ++i) {
        // The objects in the prefab are numbered from 1, so index 0 is CoachBtn1.
        const std::string path = fmt::format("Page/Orders/CoachBtn{}", i + 1);
        engine::SceneObject& button = GetObject(path);
        CoachModeBtn[i] = std::make_unique<TouchButton>(button, false);
        if (isBlocked) {
            button.GetComponent<stage::TouchArea>()->onPress = [](stage::TouchEvent&) { ShowNoOrdersTip(); };
            button.GetComponent<stage::SwipeArea>()->onSwipe = {}; // a swipe would press the button, too
        }
        effects[i] = &GetPages(path + "/effect", "effect");
        hints[i] = &Get<stage::Animation>(path + "/prepare");
    }
    for (size_t i = 0; i < tactics.size(); ++i) {
        // The tabs are numbered in another order than TeamTacticFocus: index 2, for example,
        // belongs to tab n4.
        tactics[i] = &Get<stage::Button>(fmt::format("Page/Strategy/n{}", kTactics[i].tab));
        tactics[i]->title = LTLocalization::GetText(fmt::format("MatchDesc_{}", kTactics[i].tab));
        tactics[i]->onClick = [this, i, isBlocked] {
            if (isBlocked) return ShowNoOrdersTip();
            // Nothing is sent here. OnHandOver turns the choice into an input button, and
            // ShowTactic marks the tab.
            chosenTactic = static_cast<TeamTacticFocus>(i);
        };
    }
    Get<stage::Label>("Page/PlayerInfo/n12").text = LTLocalization::GetText("MatchDesc_6"); // "Key player"
    Watch();
}

// Both start with the team's tactic, so that ShowTactic doesn't take the first one for a change
// and show an arrow.
void CoachMode::OnMatch(Match& match) { chosenTactic = shownTactic = match.UserTeam().TacticStyle(); }

void CoachMode::OnHandOver(Match& match)
{
    // Must come first, because it sets IsAuto for the lines below.
    ShowJoyStickAuto(match);
    // The choice is sent again at each hand-over in coach mode; outside it, e_ButtonFunction_Size
    // takes the place of a tactic's button.
    launch->userInput.tactic = IsAuto ? kTactics[static_cast<size_t>(chosenTactic)].button : e_ButtonFunction_Size;
    launch->userInput.isIgnored = MatchSetting::Instance().IsLeagueScoreMatch && !match.UserTeam().HasUserControl();
    if (!IsAuto) return;
    const MatchTeam& team = match.UserTeam();
    const MatchPlayer* holder = match.ForcedBallOwner();
    // False only while the user's own goalkeeper holds the ball; with no holder or an opposing
    // goalkeeper, orders are taken. ShowOrders and ShowBar read it, so it is set before them.
    takesOrders = !holder || !holder->IsGoalkeeper() || &holder->GetTeam() != &team;
    ShowOrders();
    UpdateNewCoachInfo(team);
    // Done before ShowTactic, so that the marked tab follows the record.
    if (match.inputs.IsRecorderPlaying()) chosenTactic = team.TacticStyle(); // a tutorial record sets the tactic
    ShowTactic(team);
    UpdateCoachModeSelectPlayer(team);
}

/// Coach mode is on while the computer plays although the user is allowed to take over.
void CoachMode::ShowJoyStickAuto(const Match& match)
{
    // Unlike OpenAutoMode this ignores the pages of hints, since one of them explains the button.
    const bool mayCoach = !launch->Options().isWatched && !MustUserPlay(match);
    IsAuto = mayCoach && Object().IsActive() && !match.UserTeam().HasUserControl() && match.AllowChangeControl();
    modeButton.isOn = IsAuto;
    modeButton.Object().SetActive(mayCoach && !view.isChatOpen && MatchSetting::Instance().ShowCoachModeBtn);
    page.SetActive(IsAuto);
    // OnHandOver returns before ShowBar when coach mode is off, so the bar has to be hidden here.
    if (!IsAuto) bar.Object().SetActive(false);
}

/// There are no orders at restarts, nor while the team's own goalkeeper holds the ball.
void CoachMode::ShowOrders()
{
    const ControlType now = launch->userInput.Layout().Type();
    const bool isDefence = now == ControlType::Defending;
    const bool isOff = !takesOrders || now == ControlType::OwnRestart || now == ControlType::OpponentKickOff;
    // Outside defence the attack orders are shown, also while clearing. The null face at restarts
    // hides the button.
    for (size_t i = 0; i < CoachModeBtn.size(); ++i)
        CoachModeBtn[i]->Show(isOff ? nullptr : isDefence ? &kDefenceOrders[i] : &kAttackOrders[i], nullptr);
    const bool wasDefence = std::exchange(type, now) == ControlType::Defending;
    // Plays only when defence begins or ends; a change from attacking to clearing, for example,
    // doesn't count.
    if (wasDefence != isDefence) orders.Play("ODconversion");
}

void CoachMode::UpdateNewCoachInfo(const MatchTeam& team)
{
    constexpr float kHandOverSeconds = 1.0f / Launch::kFrameRate, kUntilHint = 3;
    // Has to run before the effects are selected, since it sets barPage.
    ShowBar(team);
    const int orderButton = kFocusLooks[static_cast<size_t>(team.Focus())].button;
    // Only the button that asks for the current focus shows the bar's progress; the others go to
    // page 0. An orderButton of -1 matches none, as i starts at 0.
    for (int i = 0; stage::Pages * effect : effects)
        effect->Select(i++ == orderButton ? std::max(barPage - 1, 0) : 0);
    // Adds up the time without a focus, and any focus starts it again. Once it exceeds 3 seconds
    // the buttons pulse, and the count restarts, so the hint repeats while the team stays without
    // one.
    idleTime = team.Focus() == TeamFocus::focusNone ? idleTime + kHandOverSeconds : 0;
    if (idleTime <= kUntilHint) return;
    idleTime = 0;
    for (stage::Animation* hint : hints)
        hint->Play("pulse");
}

/// A bar that has filled up keeps looking full for a moment, even if the team's focus weakens.
void CoachMode::ShowBar(const MatchTeam& team)
{
    constexpr float kHandOverSeconds = 1.0f / Launch::kFrameRate, kFlash = 0.45f, kWidth = 192, kMinWidth = 8;
    constexpr int kFullFrom = 95, kMin = 10; // percent; at exactly kMin the bar keeps its look
    const auto& look = kFocusLooks[static_cast<size_t>(team.Focus())];
    const int level = team.FocusLevel();
    flashTime = std::max(flashTime - kHandOverSeconds, 0.0f);
    if (!takesOrders || team.Focus() == TeamFocus::focusNone) {
        barPage = Hidden;
    } else if (level >= kFullFrom) {
        // Only the change to Full starts the flash; a bar that stays full doesn't renew it.
        if (std::exchange(barPage, Full) != Full) flashTime = kFlash;
    } else if (level > kMin) {
        // If the level falls from 95 to 60 during the flash, the page stays Full until the time
        // has run out.
        if (flashTime <= 0) barPage = Building;
    } else if (level < kMin) {
        barPage = Idle;
    }
    // A banner or routine hides the bar without changing barPage, so it comes back in its proper
    // state.
    bar.Object().SetActive(barPage != Hidden && !view.showsBanner && !view.showsRoutine);
    // At the hand-over that starts the flash, flashTime equals kFlash and the full look is drawn
    // once. The following hand-overs leave it untouched until the time reaches 0.
    if (barPage == Hidden || (flashTime > 0 && flashTime < kFlash)) return;
    barTitle.text = LTLocalization::GetText(look.title);
    SetPicture(barIcon, look.icon);
    // A level of 50 gives a width of 96; a level of 2 would give 3.84 and is raised to 8.
    barLevel.size.x = std::max(kWidth * static_cast<float>(level) / 100, kMinWidth);
    barLevelImage.colour = barPage == Full ? Palette::kSun : Palette::kChalk;
}

/// The team takes up a chosen tactic a moment later, in online matches after several hand-overs.
void CoachMode::ShowTactic(const MatchTeam& team)
{
    const TeamTacticFocus now = team.TacticStyle();
    // The arrow follows the tactic that the team really has, so it appears when the team changes
    // over, not at the click.
    if (std::exchange(shownTactic, now) != now)
        ShowArea(kTactics[static_cast<size_t>(now)].arrow, team.AttackSide() > 0);
    // The tabs mark the user's choice at once, even if the team still plays the former tactic.
    for (size_t i = 0; i < tactics.size(); ++i)
        tactics[i]->isOn = i == static_cast<size_t>(chosenTactic);
}

void CoachMode::ShowArea(int arrow, bool attacksRight)
{
    constexpr double kTime = 3;
    // Shows the child with the given index and hides the others; -1 matches none and hides them
    // all.
    const auto show = [this](int shown) {
        for (int i = 0; const auto& child : areaArrows.Children())
            child->SetActive(i++ == shown);
    };
    show(arrow);
    // Half a turn about the vertical axis points the arrows the other way for a team that attacks
    // to the left.
    areaArrows.transform.SetLocalRotation(engine::Quaternion::FromEuler({0, attacksRight ? 0.0f : 180.0f, 0}));
    // Assigning the new timer stops the previous one, which could otherwise hide these arrows too
    // early.
    hideArrows = GetEngine().timers.After(kTime, [show] { show(-1); });
}

void CoachMode::UpdateCoachModeSelectPlayer(const MatchTeam& team)
{
    const MatchPlayer* player = team.CoachSelectedPlayer();
    card.Object().SetActive(player && !view.isChatOpen);
    // The card is filled again only when another player is selected. Without a player, shownPlayer
    // is left alone, so the same player's return needs no new texts.
    if (!player || std::exchange(shownPlayer, player->GetPlayerIndex()) == player->GetPlayerIndex()) return;
    const PlayerData& data = player->GetPlayerData();
    ShowPortrait(GetObject("Page/PlayerInfo/icon"), data);
    Get<stage::Label>("Page/PlayerInfo/name").text = data.LastName;
    Get<stage::Label>("Page/PlayerInfo/n10").text = data.CurroleName;
    const PlayerSkill* skill = player->Skills().empty() ? nullptr : &player->Skills().front();
    // A skill with id 0 counts as no skill, and its part of the card is hidden.
    const bool isKnown = skill && skill->Id() != 0;
    GetObject("Page/PlayerInfo/PlayerSkill").SetActive(isKnown);
    if (!isKnown) return;
    ShowSkillIcon(Get<stage::Image>("Page/PlayerInfo/PlayerSkill/icon"), skill->Profile().icon);
    Get<stage::Label>("Page/PlayerInfo/PlayerSkill/title").text = LTLocalization::GetText(skill->DisplayName());
}

} // namespace drevan
