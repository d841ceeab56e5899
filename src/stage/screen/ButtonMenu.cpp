#include "stage/screen/ButtonMenu.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Below.h"
#include "stage/screen/Button.h"
#include "stage/screen/Image.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace drevan::stage {

void ButtonMenu::OnEnable()
{
    chosen = 0;
    isStickAway = isSteered = true;
    GetEngine().Get<Pointer>().Select(nullptr); // it takes the focus with its first frame
}

void ButtonMenu::OnFrame()
{
    const engine::Input& input = GetEngine().input;
    auto& pointer = GetEngine().Get<Pointer>();
    const int step = Step(input);
    std::vector<Button*> usable = ComponentsBelow<Button>(Object());
    std::erase_if(usable, [](const Button* button) { return !button->isUsable || !button->Object().IsActive(); });
    if (usable.empty()) return ShowFrame(nullptr);

    const engine::SceneObject* focus = pointer.Selected();
    const auto own = std::ranges::find(usable, focus, [](const Button* button) { return &button->Object(); });
    if (own != usable.end()) chosen = size_t(own - usable.begin());
    chosen = std::min(chosen, usable.size() - 1);
    const bool isElsewhere = own == usable.end() && focus && focus->IsActive(); // in a text field, say
    if (isElsewhere) return ShowFrame(nullptr);

    if (!input.touches.empty()) isSteered = false;
    if (step != 0) {
        chosen = (chosen + usable.size() + size_t(step)) % usable.size();
        isSteered = true;
    }
    engine::SceneObject& button = usable[chosen]->Object();
    pointer.Select(&button);
    ShowFrame(isSteered ? &button : nullptr);

    constexpr std::array kConfirm = {"Return", "Keypad Enter", "Space", "Pad a"};
    const bool isConfirmed = std::ranges::any_of(kConfirm, [&](const char* key) { return input.WasPressed(key); });
    if (isConfirmed && own != usable.end()) pointer.Click(button);
}

int ButtonMenu::Step(const engine::Input& input)
{
    const auto any = [&](std::array<const char*, 4> names) {
        return std::ranges::any_of(names, [&](const char* name) { return input.WasPressed(name); });
    };
    if (any({"Up", "Left", "Pad dpup", "Pad dpleft"})) return -1;
    if (any({"Down", "Right", "Pad dpdown", "Pad dpright"})) return 1;
    const float x = input.Axis("Pad leftx"), y = input.Axis("Pad lefty"); // down is more
    const float push = std::abs(x) > std::abs(y) ? x : y;
    const bool wasAway = std::exchange(isStickAway, std::abs(push) > 0.5f);
    return wasAway || !isStickAway ? 0 : push > 0 ? 1 : -1;
}

void ButtonMenu::ShowFrame(engine::SceneObject* around)
{
    constexpr float kWider = 14; // than the button
    if (!around) {
        if (frame) frame->SetActive(false);
        return;
    }
    if (!frame) {
        frame = &around->GetScene().Create("Focus", around);
        auto& widget = frame->AddComponent<Widget>(engine::Vector2{kWider, kWider});
        widget.anchor = {0, 0};
        widget.anchorTo = {1, 1};
        widget.touchable = false;
        frame->AddComponent<Image>(GetEngine().Get<UiPackages>().Load<Sprite>("ui://Common/focus"));
    }
    if (frame->Parent() != around) frame->SetParent(around, false);
    frame->SetActive(true);
}

} // namespace drevan::stage
