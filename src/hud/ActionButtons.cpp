/*
 * Decides what the touch buttons of a match show and where they lie. The constructor finds the
 * buttons in the prefab and places them once by the user's stored orders. After that, each
 * hand-over reads the control type first, since the choice of faces, the skill and the developers'
 * log depend on it. A button without a face is hidden.
 */
#include "hud/ActionButtons.h"

#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "hud/UiEmoji.h"
#include "match/Match.h"
#include "services/LTLocalization.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <utility>

namespace drevan {

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr ButtonFace kSprint{"Speed", "sprint"}, kPass{"Pass", "pass"}, kShoot{"Shoot", "shoot"},
    kThrough{"Through", "through"}, kPressure{"Defense", "pressure"}, kSwitch{"Switch", "switch"},
    kSliding{"Slide", "slide"}, kClear{"Clear", "clear"}, kKickOff{"KickOff", "pass"}, kThrow{"Throw", "pass"};

/// The path of each button in the prefab and its label, indexed by ControlButton.
constexpr struct {
    const char* path;
    const ButtonFace* face;
} kButtons[] = {
    {"Sprint", &kSprint},
    {"Offense/Pass2", &kPass},
    {"Offense/Shot2", &kShoot},
    {"Offense/Through2", &kThrough},
    {"Defense/Pressure", &kPressure},
    {"Defense/Switch3", &kSwitch},
    {"Defense/Sliding", &kSliding},
};
constexpr size_t kSprintButton = 0, kPassButton = 1, kShotButton = 2, kFirstDefenceButton = 4;

} // namespace

ActionButtons::ActionButtons(MatchPanelView& view) : MatchRegion(view, MatchRoot::Controls, "ui://Match/ActionButtons")
{
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i] = std::make_unique<TouchButton>(GetObject(kButtons[i].path), i < kFirstDefenceButton);
    // Needs the buttons created above, as it reads their places and moves them.
    Arrange();
    Watch();
}

std::array<int, 3> ActionButtons::ReadOrder(const std::string& order)
{
    std::array<int, 3> places{}, sorted{};
    char rest = 0;
    // Each %1d takes a single digit, and %c catches anything after the third, so \"1|2|3x\" gives
    // a count of 4 and is refused.
    const int count = std::sscanf(order.c_str(), "%1d|%1d|%1d%c", &places[0], &places[1], &places[2], &rest);
    std::ranges::copy(places, sorted.begin());
    std::ranges::sort(sorted);
    // Comparing the sorted digits refuses duplicates and digits out of range, such as \"1|1|2\" or
    // \"0|1|2\". A valid \"2|1|3\" becomes {1, 0, 2}.
    if (count == 3 && sorted == std::array{1, 2, 3}) return {places[0] - 1, places[1] - 1, places[2] - 1};
    engine::Log::Error("\"{}\" isn't a valid order for three buttons", order);
    return {0, 1, 2};
}

/// Arranges three of the buttons in the order that the user has set, for attack and for defence.
void ActionButtons::Arrange()
{
    constexpr size_t kAttack[] = {1, 3, 2}, kDefence[] = {5, 4, 6}; // the buttons that stored orders call 1 to 3
    std::array<std::pair<Vector3, Vector2>, 3> places;
    // All places are read before a button moves; otherwise a button moved early would pass on its
    // new place instead of the prefab's.
    for (size_t i = 0; i < places.size(); ++i)
        places[i] = {buttons[kAttack[i]]->Place(), buttons[kAttack[i]]->Size()};
    const MatchSetting& setting = MatchSetting::Instance();
    const std::array<int, 3> attack = ReadOrder(setting.GetAttackPosition()),
                             defence = ReadOrder(setting.GetDefencePosition());
    for (size_t i = 0; i < places.size(); ++i) {
        // The order \"2|1|3\" puts Through at the place of Pass and Pass at that of Through, while
        // Shot stays.
        buttons[kAttack[attack[i]]]->PutAt(places[i].first, places[i].second);
        // The defence buttons take the same three places as the attack buttons. This works because
        // FaceOf never shows both groups at once.
        buttons[kDefence[defence[i]]]->PutAt(places[i].first, places[i].second);
    }
}

void ActionButtons::OnHandOver(Match& match)
{
    type = launch->userInput.Layout().Type();
    const bool isUsed = launch->userInput.UseTouch() && view.IsSteered(match);
    Object().SetActive(isUsed);
    // Comes before the early return, so that changes are logged even while the buttons are hidden.
    LogForDevelopers(match);
    if (!isUsed) return;
    // The initial 0 is harmless if no skill is found, since button 0 then gets a null skill like
    // the others.
    size_t skillButton = 0;
    const PlayerSkill* skill = FindSkill(match, skillButton);
    for (size_t i = 0; i < buttons.size(); ++i)
        buttons[i]->Show(FaceOf(i, match), i == skillButton ? skill : nullptr);
}

const ButtonFace* ActionButtons::FaceOf(size_t button, Match& match) const
{
    const bool isForDefence = button >= kFirstDefenceButton;
    switch (type) {
    case ControlType::Clearing:
        // Only the shot button differs while clearing; the others look as they do in attack.
        if (button == kShotButton) return &kClear;
        [[fallthrough]];
    case ControlType::Attacking: return isForDefence ? nullptr : kButtons[button].face;
    // Sprint is the one button outside the defence group that stays in defence.
    case ControlType::Defending: return isForDefence || button == kSprintButton ? kButtons[button].face : nullptr;
    case ControlType::OwnRestart: return FaceAtRestart(button, match);
    case ControlType::OpponentKickOff: break;
    }
    return nullptr;
}

const ButtonFace* ActionButtons::FaceAtRestart(size_t button, Match& match) const
{
    // Restarts use the pass and shot buttons alone; their faces depend on the kind of restart.
    if (button != kPassButton && button != kShotButton) return nullptr;
    const bool isPass = button == kPassButton;
    switch (match.referee.State().setPieceType) {
    case SetPieceType::KickOff:
    case SetPieceType::GoalKick: return isPass ? &kKickOff : nullptr;
    case SetPieceType::Corner: return isPass ? &kPass : nullptr;
    case SetPieceType::ThrowIn: return isPass ? &kThrow : nullptr;
    case SetPieceType::Penalty: return isPass ? nullptr : &kShoot;
    case SetPieceType::FreeKick: {
        constexpr int64_t kOwnHalf = 10000; // 1 m inside the user's own half; no shot from further back
        if (isPass) return &kPass;
        // The product is positive in the user's own half. With a goal side of -1, a ball at x =
        // -9000 gives 9000 and allows a shot, while x = -12000 gives 12000 and doesn't.
        return match.ball.CurrentPos().x * match.UserTeam().OwnGoalSide() < kOwnHalf ? &kShoot : nullptr;
    }
    default: return nullptr;
    }
}

const PlayerSkill* ActionButtons::FindSkill(Match& match, size_t& button) const
{
    const MatchPlayer* player = match.UserTeam().CurrentUserPlayer();
    // `button` is set only when a skill is returned, so the caller's value stands in these cases.
    if (!player || player->Skills().empty() || type == ControlType::OwnRestart) return nullptr;
    // Only the player's first skill is considered.
    const PlayerSkill& skill = player->Skills().front();
    if (!skill.HasButton(launch->userInput.Layout().IsAttack())) return nullptr;
    const ControlButton place = skill.GetControlButton();
    // Sprint_Defense has no entry of its own in `buttons`; it shares the sprint button. Other
    // values serve directly as the index.
    button = place == ControlButton::Sprint_Defense ? kSprintButton : static_cast<size_t>(place);
    return &skill;
}

void ActionButtons::LogForDevelopers(Match& match)
{
    UiEmoji* list = UiEmoji::Instance();
    if (!list) return;
    const double now = GetEngine().clock.UnscaledTime();
    // The exchange stores the new type while comparing, so each change is logged once.
    if (std::exchange(lastType, type) != type)
        list->AddMsg(fmt::format("contrlType=={}，Time={:.2f}", static_cast<int>(type), now));
    const auto logPress = [&](ButtonFunction button, const char* text, bool& wasPressed) {
        const bool isPressed = match.LocalInput().Pressed(button);
        if (isPressed && !wasPressed) list->AddMsg(fmt::format("{} Time:{:.2f}", LTLocalization::GetText(text), now));
        // Remembered at each hand-over, so a button that is held down is logged only when the
        // press begins.
        wasPressed = isPressed;
    };
    logPress(e_ButtonFunction_Shot, "Shoot", wasShotPressed);
    logPress(e_ButtonFunction_Switch, "Substitution", wasSwitchPressed);
}

} // namespace drevan
