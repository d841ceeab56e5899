/*
 * Lays out items in rows and gives objects only to those in view. In every late frame, OnLateFrame
 * has Measure bring `rows` up to date, works out the visible range, hides what lies outside it and
 * shows what is new. Objects move between `shown` and `spare` and are used again for other items,
 * so onShow has to set everything that differs between items. Clicks find their item through
 * `shown`.
 */
#include "stage/screen/List.h"

#include "engine/SceneObject.h"
#include "stage/screen/Button.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/Widget.h"

#include <algorithm>

namespace drevan::stage {

using engine::SceneObject;
using engine::Vector2;

Vector2 List::ItemSize() const
{
    // Without a widget in the prefab, a gap of 8 gives 108 x 72. The minimum of 1 keeps the height
    // apart from the 0 that Refresh stores in `measured`.
    const auto* widget = item ? item->Original().GetComponent<Widget>() : nullptr;
    const Vector2 size = (widget ? widget->size : Vector2{100, 64}) + Vector2{gap, gap};
    return {std::max(1.0f, size.x), std::max(1.0f, size.y)};
}

ScrollView* List::View() const
{
    const SceneObject* parent = Object().Parent();
    return parent ? parent->GetComponent<ScrollView>() : nullptr;
}

void List::Refresh()
{
    // Only empties the list; the next OnLateFrame measures it and calls onShow again.
    HideExcept(0, 0);
    measured = 0;
}

void List::Measure()
{
    const int across = std::max(columns, 1), last = std::max(count, 0);
    const float height = ItemSize().y;
    // There is one entry more than rows: 7 items in 3 columns make 3 rows and 4 entries. Changed
    // results of onMeasure go unnoticed here, so they need a Refresh.
    if (measured == height && rows.size() == size_t((last + across - 1) / across) + 1) return;
    measured = height;
    rows = {0};
    // Steps from row to row, so onMeasure is asked only for the first item of each, which sets the
    // height for the whole row.
    for (int index = 0; index < last; index += across)
        rows.push_back(rows.back() + (onMeasure ? std::max(onMeasure(index), 0.0f) + gap : height));
}

SceneObject* List::ObjectOf(int index) const
{
    const auto found = shown.find(index);
    return found == shown.end() ? nullptr : found->second.Get();
}

int List::IndexOf(const SceneObject& object) const
{
    // Climbs from the object to its parents, so any part of an item leads to its index.
    for (const SceneObject* at = &object; at; at = at->Parent())
        for (const auto& [index, shownObject] : shown)
            if (shownObject.Get() == at) return index;
    return -1;
}

void List::ScrollTo(int index)
{
    // The count may have changed since the last frame. An index beyond the end leads to the end of
    // the last row.
    Measure();
    const int row = std::clamp(index / std::max(columns, 1), 0, int(rows.size()) - 1);
    if (ScrollView* view = View()) view->position = rows[size_t(row)];
}

void List::OnLateFrame()
{
    auto* own = Object().GetComponent<Widget>();
    if (!item || !own) return;
    Measure();
    // Each row includes a gap below it; the last one is taken off. An empty list would get a
    // negative height without the limit.
    own->size.y = std::max(0.0f, rows.back() - gap);

    int first = 0, end = count; // range of the visible items
    if (const ScrollView* view = View()) {
        const auto* window = view->Object().GetComponent<Widget>();
        const float bottom = view->position + (window ? window->Area().Size().y : 0);
        const auto itemsBefore = [&](auto row) { return int(row - rows.begin()) * std::max(columns, 1); };
        // With rows at 0, 72, 144 and 216, a position of 100 and a window 100 high, the range is 1
        // to 3, so items 1 and 2 are shown. The limit of 0 makes sure that there is a row before
        // the one found.
        first = std::min(itemsBefore(std::ranges::upper_bound(rows, std::max(view->position, 0.0f)) - 1), count);
        end = std::min(itemsBefore(std::ranges::lower_bound(rows, bottom)), count);
    }
    // Hiding comes first, so that the objects it frees can be used by Show at once.
    HideExcept(first, end);
    for (int index = first; index < end; ++index)
        if (!shown.contains(index)) Show(index);
    // `selected` decides: whatever else has switched a visible toggle is overwritten here.
    for (const auto& [index, object] : shown)
        if (auto* button = object->GetComponent<Button>(); button && button->isToggle) button->isOn = index == selected;
}

void List::HideExcept(int first, int end)
{
    for (auto entry = shown.begin(); entry != shown.end();) {
        const auto& [index, object] = *entry;
        if (object && index >= first && index < end) {
            ++entry;
            continue;
        }
        // An entry whose object was destroyed is dropped as well, so that Show makes a new one.
        if (object) {
            object->SetActive(false);
            spare.push_back(object);
        }
        entry = shown.erase(entry);
    }
}

void List::Show(int index)
{
    const int across = std::max(columns, 1);
    const size_t row = size_t(index / across);
    if (row + 1 >= rows.size()) return; // the callback for the item before has shortened the list
    SceneObject* object = nullptr;
    while (!object && !spare.empty()) {
        object = spare.back().Get();
        spare.pop_back();
    }
    if (object)
        object->SetActive(true);
    else
        object = &item->Instantiate(&Object());
    // Entered before onShow runs, so that the callback can already use ObjectOf and IndexOf.
    shown[index] = object;
    const bool isDownward = Object().GetComponent<Widget>()->IsDownward();
    auto* widget = object->GetComponent<Widget>();
    if (widget) widget->anchor = widget->pivot = Vector2{0, isDownward ? 0.0f : 1.0f}; // top left corner
    const float x = float(index % across) * ItemSize().x;
    object->transform.SetLocalPosition({x, isDownward ? rows[row] : -rows[row], 0});
    if (widget && onMeasure) widget->size.y = rows[row + 1] - rows[row] - gap;
    CallIfSet(onShow, index, *object);
}

void List::OnClick(TouchEvent& event)
{
    const int index = IndexOf(*event.target);
    // If something else inside the item has handled the click, the list ignores it. The item's own
    // object, such as a button, may have handled it.
    if (index < 0 || (event.handler && event.handler != ObjectOf(index))) return;
    event.handler = &Object();
    selected = index;
    CallIfSet(onClickItem, index);
}

} // namespace drevan::stage
