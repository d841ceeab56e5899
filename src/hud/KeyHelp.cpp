/*
 * Shows which keys do what on the current input device, tells the user about his restarts, and
 * lets him hand his team to the computer or take it back. OnHandOver copies what the match allows
 * into members, and OnFrame acts on them between hand-overs. A change of device makes OnFrame
 * rebuild the list with ListKeys. ShowKeys opens the list and sets the time before which
 * HideKeysOnceRead leaves it open, unless F1 is pressed.
 */
#include "hud/KeyHelp.h"

#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Engine.h"
#include "match/Match.h"
#include "services/LTLocalization.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace drevan {

using stage::Label;

namespace {

/// The actions in the order of the list. Actions on the same key share a line.
constexpr std::pair<ButtonFunction, const char*> kActions[] = {
    {e_ButtonFunction_Pressure, "Defense"}, {e_ButtonFunction_ShortPass, "Keys_Pass"},
    {e_ButtonFunction_Shot, "Shoot"},       {e_ButtonFunction_HighPass, "Keys_HighPass"},
    {e_ButtonFunction_Sliding, "Slide"},    {e_ButtonFunction_LongPass, "Keys_Through"},
    {e_ButtonFunction_Sprint, "Speed"},     {e_ButtonFunction_Switch, "Keys_Switch"},
    {e_ButtonFunction_Skill, "Keys_Skill"}, {e_ButtonFunction_Dribble, "Keys_Dribble"},
};

} // namespace

KeyHelp::KeyHelp(MatchPanelView& view) : MatchRegion(view, MatchRoot::Play, "ui://Match/KeyHelp")
{
    ListKeys();
    Get<Label>("State/Text").text = LTLocalization::GetText("State_Restart");
    view.belowMenus.Add(keys);
    keys.Object().SetActive(!launch->Options().isWatched && !MatchSetting::Instance().RecorderEnable);
    Watch();
}

void KeyHelp::ListKeys()
{
    const InputDevice& device = launch->userInput.Device();
    const bool hasPad = launch->userInput.UseJoystick();
    std::vector<std::pair<std::string, std::string>> lines;
    // Adds an action to the line of its key, or starts a new line. If "S" stands for both
    // defending and passing, the second call extends the first line to "... / ...". Lines keep the
    // order in which their keys first came up, and an action without a key is left out.
    const auto add = [&](const std::string& key, const char* text) {
        if (key.empty()) return;
        const auto line = std::ranges::find(lines, key, &std::pair<std::string, std::string>::first);
        if (line == lines.end())
            lines.emplace_back(key, LTLocalization::GetText(text));
        else
            line->second += " / " + LTLocalization::GetText(text);
    };
    add(device.NameOfStick(), "Keys_Run");
    for (const auto& [button, text] : kActions)
        add(device.NameOf(button), text);
    const std::string up = device.NameOf(SwipeDirection::Up, true),
                      upInDefence = device.NameOf(SwipeDirection::Up, false);
    // A swipe that uses "W" both in attack and in defence is listed as "+ W"; with "E" in defence
    // it becomes "+ W / E".
    add("+ " + up + (up == upInDefence ? "" : " / " + upInDefence), "Keys_SwipeUp");
    add("+ " + device.NameOf(SwipeDirection::Down, true), "Keys_SwipeDown");
    if (!hasPad) add(kComputerKey, "Keys_Computer");
    add(hasPad ? "Start" : "Esc", "Keys_Pause");
    if (!hasPad) add("F1", "Keys_Help");

    for (const auto& row : keys.Object().Children())
        row->Destroy();
    constexpr float kTop = 4, kRow = 32;
    float top = kTop;
    for (const auto& [key, text] : lines) {
        Layout row(keys.Object(), "ui://Match/KeyRow");
        row.Object().transform.SetLocalPosition({0, -top, 0});
        row.Get<Label>("Key").text = key;
        row.Get<Label>("Text").text = text;
        top += kRow;
    }
    // Fits the background to the rows: three lines end at 4 + 3 * 32 = 100, which gives a height
    // of 104.
    keys.size.y = top + kTop;
}

void KeyHelp::OnHandOver(Match& match)
{
    // Stays set once the recorder has led, until a hand-over at which it no longer does. The full
    // list then opens once. If the region is inactive or touch is in use at that moment, the flag
    // waits for a later hand-over.
    hasTutorial |= match.inputs.recorderLeads;
    if (hasTutorial && !match.inputs.recorderLeads && Object().IsActive() && !launch->userInput.UseTouch()) {
        hasTutorial = false;
        ShowKeys();
    }
    isManual = match.UserTeam().HasUserControl();
    mayCoach = view.OpenAutoMode(match);
    const RefereeState& restart = match.referee.State();
    const bool hasRestart = restart.active && restart.side == match.UserSide() && match.IsBallInPlay();
    // With touch controls the buttons say so themselves, and need the space.
    setPieceLine.SetActive(isManual && hasRestart && !launch->userInput.UseTouch() && !launch->Options().isWatched);
}

void KeyHelp::OnFrame()
{
    // Comes before the early return, so the view is kept up to date in watched matches and menus
    // too.
    view.showsKeys = keys.Object().IsActiveSelf();
    const engine::Input& input = GetEngine().input;
    if (launch->Options().isWatched || launch->userInput.isInMenu) return;
    // Not reached while a menu is open, so a device changed there is noticed on the first frame
    // after it closes. On the very first pass `before` may be null; the list is then rebuilt but
    // not opened.
    const InputDevice *now = &launch->userInput.Device(), *before = std::exchange(lastDevice, now);
    if (now != before) {
        if (launch->userInput.UseTouch()) {
            keys.Object().SetActive(false);
        } else {
            ListKeys();
            if (before && !hasTutorial) ShowKeys(); // a tutorial introduces them one by one
        }
    }
    HideKeysOnceRead(input);
    // The user can take over from the computer at any time, but can hand over to it only if
    // `mayCoach` allows it.
    if (!input.WasPressed(kComputerKey) || (isManual && !mayCoach)) return;
    if (isManual) keys.Object().SetActive(false); // the computer plays from now on
    launch->userInput.ToggleMode(isManual);
}

void KeyHelp::ShowKeys()
{
    constexpr double kToRead = 5; // seconds
    keys.Object().SetActive(true);
    // Unscaled time keeps the five seconds real when the game's clock is slowed or stopped.
    unreadUntil = GetEngine().clock.UnscaledTime() + kToRead;
}

/// Hides the list when the user presses a key after having had time to read it. F1 opens and closes it.
void KeyHelp::HideKeysOnceRead(const engine::Input& input)
{
    // Evaluated on its own, since the || below would skip the call whenever the keyboard was used.
    const bool isPadUsed = gamepad.WasUsed(input);
    const bool isUsed = KeyboardInputDevice().WasUsed(input) || isPadUsed || input.WasPressed(kComputerKey);
    const bool areSeen = keys.Object().IsActive(); // false while the ball is out of play
    // F1 ignores the reading time. While the ball is out of play the list counts as unseen, so F1
    // then opens it and restarts that time.
    if (input.WasPressed("F1"))
        areSeen ? keys.Object().SetActive(false) : ShowKeys();
    else if (isUsed && areSeen && GetEngine().clock.UnscaledTime() >= unreadUntil)
        keys.Object().SetActive(false);
}

} // namespace drevan
