/*
 * Moves the focus between the items of a menu and clicks them with keys or a controller. In each
 * frame the topmost menu collects its usable items anew, matches `chosen` with the object selected
 * in the Pointer, applies at most one step and then handles the confirming keys. The Pointer holds
 * the real focus, while `chosen` is an index into a list that may change from frame to frame. The
 * enabled menus share the list and the `usesKeys` flag in All.
 */
#include "stage/screen/ButtonMenu.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Pointer.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/UiPackages.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

namespace drevan::stage {

using engine::SceneObject;
using engine::Vector2;

namespace {

/// Returns all objects that can have the focus now, in tree order.
std::vector<SceneObject*> FindUsable(const SceneObject& top)
{
    std::vector<SceneObject*> usable;
    for (const auto* component : top.GetComponentsBelow<engine::Component>()) {
        // MenuItem is a separate base class, not a Component, so it has to be found with a cast
        // across the object.
        const auto* item = dynamic_cast<const MenuItem*>(component);
        const auto* widget = component->Object().GetComponent<Widget>();
        const bool isOpen = component->Object().IsActive() && (!widget || widget->IsOpen());
        if (item && item->TakesFocus() && isOpen) usable.push_back(&component->Object());
    }
    return usable;
}

/// Returns the rectangle of an object on its canvas, with y downward.
Rect RectOf(const SceneObject& object)
{
    const auto* widget = object.GetComponent<Widget>();
    const Rect area = widget ? widget->Area() : Rect{};
    const auto toScreen = [&](Vector2 corner) {
        const engine::Vector3 place = object.transform.ToWorld({corner.x, corner.y, 0});
        return Vector2{place.x, widget && widget->IsDownward() ? place.y : -place.y};
    };
    const Vector2 a = toScreen(area.from), b = toScreen(area.to);
    // Flipping y swaps which corner is the upper one, so a and b can't serve directly as `from`
    // and `to`.
    return Around(Rect{a, a}, Rect{b, b});
}

} // namespace

void ButtonMenu::OnCreate() { frameSprite = GetEngine().Get<UiPackages>().Load<Sprite>("ui://Common/focus"); }

void ButtonMenu::OnEnable()
{
    chosen = 0;
    shownAt = GetEngine().clock.UnscaledTime();
    // A stick that is already pushed when the menu opens must first return to its centre before it
    // counts as a step.
    isStickAway = true;
    GetEngine().Get<All>().menus.push_back(this);
    GetEngine().Get<Pointer>().Select(nullptr); // OnFrame moves the focus into this menu
}

// The list holds plain pointers, so a menu must leave it before it goes away.
void ButtonMenu::OnDisable() { std::erase(GetEngine().Get<All>().menus, this); }

bool ButtonMenu::IsTopmost() const
{
    const ButtonMenu* topmost = nullptr;
    std::pair highest(std::numeric_limits<int>::min(), 0);
    for (const ButtonMenu* menu : GetEngine().Get<All>().menus) {
        const Canvas* canvas = Canvas::Of(menu->Object());
        // Menus with equal keys pass this check, so the one enabled last wins.
        if (!canvas || !canvas->IsShown() || canvas->SortKey() < highest) continue;
        topmost = menu;
        highest = canvas->SortKey();
    }
    return topmost == this;
}

void ButtonMenu::OnFrame()
{
    const engine::Input& input = GetEngine().input;
    auto& pointer = GetEngine().Get<Pointer>();
    // Read before any return, so that `isStickAway` stays current while another menu is on top.
    // Otherwise a stick held since then would count as a new push here.
    const Step step = ReadStep(input);
    const std::vector<SceneObject*> usable = IsTopmost() ? FindUsable(Object()) : std::vector<SceneObject*>();
    if (usable.empty()) return ShowFrame(nullptr);

    SceneObject* const focus = pointer.Selected();
    const auto own = std::ranges::find(usable, focus);
    if (own != usable.end()) chosen = size_t(own - usable.begin());
    // If the focused item has vanished, the focus stays near its old index: with `chosen` at 4 and
    // three items left, it becomes 2.
    chosen = std::min(chosen, usable.size() - 1);
    const Canvas* around = focus ? Canvas::Of(*focus) : nullptr;
    const bool isElsewhere = own == usable.end() && focus && focus->IsActive() && around == Canvas::Of(Object());
    if (isElsewhere) return ShowFrame(nullptr); // the focus is in another part of the screen

    bool& usesKeys = GetEngine().Get<All>().usesKeys;
    if (!input.touches.empty() || input.wheel != 0) usesKeys = false;
    if (step.across != 0 || step.down != 0) {
        const bool wasFramed = std::exchange(usesKeys, true); // if not, the user first has to see where the focus is
        auto* item = usable[chosen]->GetComponent<MenuItem>();
        // The item gets the step first, so a slider or a long text can use it up. The focus moves
        // just when the item declines.
        const bool isDone = step.across != 0 ? item->Turn(step.across) : item->Scroll(step.down);
        if (!isDone && wasFramed) chosen = Next(usable, step);
        if (!isDone) ScrollView::Reveal(*usable[chosen]);
    }
    SceneObject& item = *usable[chosen];
    pointer.Select(&item);
    ShowFrame(usesKeys ? &item : nullptr);

    constexpr std::array kConfirm = {"Return", "Keypad Enter", "Space", "Pad a"};
    const bool isConfirmed = std::ranges::any_of(kConfirm, [&](const char* key) { return input.WasPressed(key); });
    // The focused item must have had the focus before this frame. OnEnable clears the selection,
    // so the key press that opened the menu can't also click its first item, even with a `rest` of
    // 0.
    const bool mayClick = own != usable.end() && GetEngine().clock.UnscaledTime() >= shownAt + rest;
    if (isConfirmed && mayClick) pointer.Click(item);
}

ButtonMenu::Step ButtonMenu::ReadStep(const engine::Input& input)
{
    const auto any = [&](const char* key, const char* button) {
        // As numbers, opposite directions pressed together cancel out to 0.
        return int(input.WasPressed(key) || input.WasPressed(button));
    };
    const Step keys = {any("Right", "Pad dpright") - any("Left", "Pad dpleft"),
                       any("Down", "Pad dpdown") - any("Up", "Pad dpup")};
    const float x = input.Axis("Pad leftx"), y = input.Axis("Pad lefty"); // positive values are down
    const bool isAcross = std::abs(x) > std::abs(y);
    const float push = isAcross ? x : y;
    // The state is updated before any return, and a step needs a change from centred to away. With
    // x at 0.8 and y at 0.3 the first frame gives one step to the right, and the following ones
    // give none until the larger axis falls to 0.5 or less.
    const bool wasAway = std::exchange(isStickAway, std::abs(push) > 0.5f);
    if (keys.across != 0 || keys.down != 0 || wasAway || !isStickAway) return keys;
    const int direction = push > 0 ? 1 : -1;
    return isAcross ? Step{direction, 0} : Step{0, direction};
}

size_t ButtonMenu::Next(const std::vector<SceneObject*>& usable, Step step) const
{
    constexpr Vector2 kMiddle{0.5f, 0.5f};
    constexpr float kFar = 10000; // larger than any screen

    if (Canvas* canvas = Canvas::Of(Object())) canvas->Arrange(); // new items have no place yet
    const Vector2 direction = step.across != 0 ? Vector2{float(step.across), 0} : Vector2{0, float(step.down)};
    const Rect from = RectOf(FocusAreaOf(*usable[chosen]));
    const Vector2 reach{std::abs(direction.x) * kFar, std::abs(direction.y) * kFar};
    // A band as thick as the current item, stretched far both ways along the direction. Items that
    // overlap it count as straight ahead; those behind are dropped by the check of `ahead` below.
    const Rect line{from.from - reach, from.to + reach};

    // The fallback is the neighbour in the tree, with wrap-around. Adding the size first keeps a
    // step back from going below zero: with five items, index 0 and step -1, (0 + 5 - 1) % 5 is 4.
    size_t next = (chosen + usable.size() + size_t(step.across + step.down)) % usable.size();
    const float toNext = RectOf(FocusAreaOf(*usable[next])).At(kMiddle).x - from.At(kMiddle).x;
    const bool beginsRow = toNext * direction.x < -1; // the next item in the tree begins a new row
    float least = std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < usable.size(); ++i) {
        const Rect to = RectOf(FocusAreaOf(*usable[i]));
        const Vector2 off = to.At(kMiddle) - from.At(kMiddle);
        const float ahead = off.x * direction.x + off.y * direction.y,
                    aside = std::abs(off.x * direction.y) + std::abs(off.y * direction.x);
        const bool isStraight = line.Overlaps(to);
        // Items straight ahead always come before the others.
        const float distance = isStraight ? ahead + aside / 10 : kFar + ahead + 3 * aside;
        // Up and down accept any item on that side. Left and right need one that is more ahead
        // than aside, and at the end of a row they accept none of these, so that the fallback
        // leads to the new row.
        const bool isRoughlyAhead = step.across == 0 || (!beginsRow && aside < ahead);
        // The limit of 1 excludes the current item itself, whose `ahead` is 0, and those behind
        // it.
        if (ahead < 1 || distance >= least || !(isStraight || isRoughlyAhead)) continue;
        least = distance;
        next = i;
    }
    return next;
}

SceneObject& ButtonMenu::FocusAreaOf(SceneObject& item) const
{
    SceneObject* area = &item;
    // Doesn't stop at the first match, so the outermost FocusArea below the menu wins. Without
    // one, the item itself is the area.
    for (SceneObject* at = area; at && at != &Object(); at = at->Parent())
        if (at->GetComponent<FocusArea>()) area = at;
    return *area;
}

/// Shows the frame around an item, or hides it if `item` is null. The frame isn't a child of the item, since a list
/// would then clip it.
void ButtonMenu::ShowFrame(SceneObject* item)
{
    if (!item) {
        if (frame) frame->SetActive(false);
        return;
    }
    if (!frame) {
        frame = &Object().GetScene().Create("Focus", &Object());
        auto& widget = frame->AddComponent<Widget>();
        // With the pivot in the middle, placing the frame at the middle of the area fits whatever
        // its size is.
        widget.pivot = {0.5f, 0.5f};
        widget.touchable = false;
        frame->AddComponent<Image>(frameSprite);
    }
    // Must come before Arrange, which skips inactive objects and would leave the frame without an
    // up-to-date base.
    frame->SetActive(true);
    if (Canvas* canvas = Canvas::Of(Object())) canvas->Arrange(); // a new item has no place yet
    const SceneObject& around = FocusAreaOf(*item);
    const auto* widget = around.GetComponent<Widget>();
    const Rect area = widget ? widget->Area() : Rect{};
    const Vector2 middle = area.At({0.5f, 0.5f});
    const float wider = around.GetComponent<ScrollView>() ? 32 : 14; // texts in a ScrollView have no margin
    // The margin is split between both sides: a button of 200 by 40 gets a frame of 214 by 54, 7
    // units beyond each edge.
    frame->GetComponent<Widget>()->size = area.Size() + Vector2{wider, wider};
    frame->transform.SetPosition(around.transform.ToWorld({middle.x, middle.y, 0}));
}

} // namespace drevan::stage
