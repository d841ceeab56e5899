/*
 * Moves a focus frame among the usable buttons of a menu and clicks the chosen one on a confirm
 * key. Each frame it collects the buttons that can be used now, applies at most one step, and lays
 * the frame around the choice. Touches hide the frame, and the next step brings it back.
 */
#include "hud/ButtonMenu.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace drevan {

void ButtonMenu::OnCreate()
{
    for (const auto& child : Object().Children())
        if (auto* button = child->GetComponent<stage::Button>()) buttons.push_back(button);
    frame = &Object().GetScene().Create("Focus", &Object());
    frame->AddComponent<stage::Widget>();
    frame->AddComponent<stage::Image>(GetEngine().Get<stage::UiPackages>().Load<stage::Sprite>("ui://Common/focus"));
}

void ButtonMenu::OnEnable()
{
    chosen = 0;
    // A stick that is already pushed when the menu opens must return to the middle before it
    // counts.
    isStickAway = true;
    ShowFrame(true);
}

void ButtonMenu::OnFrame()
{
    const engine::Input& input = GetEngine().input;
    // `chosen` is an index into this list, not into `buttons`, so hidden and unusable buttons are
    // skipped.
    std::vector<stage::Button*> usable;
    for (stage::Button* button : buttons)
        if (button->Object().IsActive() && button->isUsable) usable.push_back(button);
    if (usable.empty()) return ShowFrame(false);

    if (!input.touches.empty()) ShowFrame(false);
    if (const int step = Step(input); step != 0) {
        // Adding the size first lets a step back from 0 wrap around: with three buttons, (0 + 3 -
        // 1) % 3 is 2.
        chosen = (chosen + usable.size() + step) % usable.size();
        ShowFrame(true);
    }
    // The list may have become shorter since the last step, so the index is limited to its end.
    stage::Button& button = *usable[std::min(chosen, usable.size() - 1)];
    const auto* around = button.Object().GetComponent<stage::Widget>();
    auto* widget = frame->GetComponent<stage::Widget>();
    widget->anchor = around->anchor;
    widget->pivot = around->pivot;
    widget->size = around->size + engine::Vector2{14, 14};
    // The local position can be copied because the frame and the buttons have the same parent.
    frame->transform.SetLocalPosition(button.Object().transform.LocalPosition());

    constexpr std::array kConfirm = {"Return", "Keypad Enter", "Space", "Pad a"};
    if (std::ranges::any_of(kConfirm, [&](const char* key) { return input.WasPressed(key); })) button.Click();
}

int ButtonMenu::Step(const engine::Input& input)
{
    const auto any = [&](std::array<const char*, 4> names) {
        return std::ranges::any_of(names, [&](const char* name) { return input.WasPressed(name); });
    };
    if (any({"Up", "Left", "Pad dpup", "Pad dpleft"})) return -1;
    if (any({"Down", "Right", "Pad dpdown", "Pad dpright"})) return 1;
    const float x = input.Axis("Pad leftx"), y = input.Axis("Pad lefty"); // down is more
    // The axis that is pushed further decides, so a diagonal push gives one step.
    const float push = std::abs(x) > std::abs(y) ? x : y;
    const bool wasAway = std::exchange(isStickAway, std::abs(push) > 0.5f);
    // A push to 0.8 gives 1 once; holding it gives 0 until the stick has come back to 0.5 or less.
    return wasAway || !isStickAway ? 0 : push > 0 ? 1 : -1;
}

void ButtonMenu::ShowFrame(bool on) { frame->SetActive(on); }

} // namespace drevan
