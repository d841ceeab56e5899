#include "hud/KeyHelp.h"

#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "match/Match.h"
#include "services/LTLocalization.h"

#include <span>
#include <utility>

namespace drevan {

using stage::Label;

namespace {

/// Keys or buttons, and the text that says what they do.
using Help = std::pair<const char*, const char*>;
constexpr Help kKeys[] = {
    {"← ↑ → ↓", "Keys_Run"}, {"S", "Keys_Pass"},      {"D", "Keys_Shoot"},       {"A", "Keys_HighPass"},
    {"W", "Keys_Through"},   {"E", "Keys_Sprint"},    {"Q", "Keys_Switch"},      {"Space", "Keys_Skill"},
    {"C", "Keys_Dribble"},   {"+ F", "Keys_SwipeUp"}, {"+ V", "Keys_SwipeDown"}, {"Tab", "Keys_Computer"},
    {"Esc", "Keys_Pause"},   {"F1", "Keys_Help"},
};
constexpr Help kPadButtons[] = {
    {"Stick", "Keys_Run"},        {"A", "Keys_Pass"},         {"B", "Keys_ShootSlide"}, {"X", "Keys_HighPassOnly"},
    {"Y", "Keys_Through"},        {"RB", "Keys_Sprint"},      {"LB", "Keys_Switch"},    {"LT", "Keys_Skill"},
    {"+ LB / Y", "Keys_SwipeUp"}, {"+ RT", "Keys_SwipeDown"}, {"Start", "Keys_Pause"},
};

} // namespace

KeyHelp::KeyHelp(MatchPanelView& view) : MatchRegion(view, MatchRoot::Play, "ui://Match/KeyHelp")
{
    constexpr float kTop = 4, kRow = 32;
    const bool hasPad = !GetEngine().input.controllers.empty();
    const std::span<const Help> help = hasPad ? std::span<const Help>(kPadButtons) : kKeys;
    for (size_t i = 0; i < help.size(); ++i) {
        Layout row(keys.Object(), "ui://Match/KeyRow");
        row.Object().transform.SetLocalPosition({0, -kTop - kRow * static_cast<float>(i), 0});
        row.Get<Label>("Key").text = help[i].first;
        row.Get<Label>("Text").text = LTLocalization::GetText(help[i].second);
    }
    Get<Label>("State/Text").text = LTLocalization::GetText("State_Restart");
    keys.size.y = 2 * kTop + kRow * static_cast<float>(help.size());
    view.belowMenus.Add(keys);
    const bool isTaught = MatchSetting::Instance().RecorderEnable; // one key after the other
    keys.Object().SetActive(!launch->Options().isWatched && !isTaught);
    Watch();
}

void KeyHelp::OnHandOver(Match& match)
{
    isManual = match.UserTeam().HasUserControl();
    mayHandOver = view.OpenAutoMode(match);
    const RefereeState& restart = match.referee.State();
    const bool hasRestart = restart.active && restart.side == match.UserSide() && match.IsBallInPlay();
    // On the screen the buttons say it, and need the room.
    state.SetActive(isManual && hasRestart && !launch->hands.UseTouch() && !launch->Options().isWatched);
}

void KeyHelp::OnFrame()
{
    view.showsKeys = keys.Object().IsActiveSelf();
    const engine::Input& input = GetEngine().input;
    if (launch->Options().isWatched || launch->IsPaused()) return;
    ShowKeys(input);
    if (input.WasPressed("Tab") && (!isManual || mayHandOver)) launch->hands.ModeSwitched(!isManual);
}

/// Until he uses them. Who comes to them from the touch screen has a moment to read.
void KeyHelp::ShowKeys(const engine::Input& input)
{
    constexpr double kToRead = 3; // seconds
    const double now = GetEngine().clock.UnscaledTime();
    const bool touches = launch->hands.UseTouch();
    if (std::exchange(hasTouched, touches) != touches) {
        keys.Object().SetActive(!touches);
        unreadUntil = now + kToRead;
    }
    const bool isUsed =
        KeyboardInputDevice().IsTouched(input) || GamepadInputDevice().IsTouched(input) || input.WasPressed("Tab");
    if (input.WasPressed("F1"))
        keys.Object().SetActive(!keys.Object().IsActiveSelf());
    else if (isUsed && now >= unreadUntil)
        keys.Object().SetActive(false);
}

} // namespace drevan
