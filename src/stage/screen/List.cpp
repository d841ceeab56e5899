#include "stage/screen/List.h"

#include "engine/SceneObject.h"
#include "stage/screen/Button.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/Widget.h"

#include <algorithm>
#include <cmath>

namespace drevan::stage {

using engine::SceneObject;
using engine::Vector2;

Vector2 List::ItemSize() const
{
    const auto* widget = item ? item->Original().GetComponent<Widget>() : nullptr;
    const Vector2 size = (widget ? widget->size : Vector2{100, 64}) + Vector2{gap, gap};
    return {std::max(1.0f, size.x), std::max(1.0f, size.y)};
}

ScrollView* List::View() const
{
    const SceneObject* parent = Object().Parent();
    return parent ? parent->GetComponent<ScrollView>() : nullptr;
}

void List::Refresh() { HideExcept(0, 0); }

SceneObject* List::ObjectOf(int index) const
{
    const auto one = shown.find(index);
    return one == shown.end() ? nullptr : one->second;
}

int List::IndexOf(const SceneObject& object) const
{
    for (const SceneObject* at = &object; at; at = at->Parent())
        for (const auto& [index, one] : shown)
            if (one == at) return index;
    return -1;
}

void List::ScrollTo(int index)
{
    if (ScrollView* view = View()) view->position = float(index / std::max(columns, 1)) * ItemSize().y;
}

void List::OnLateFrame()
{
    auto* own = Object().GetComponent<Widget>();
    if (!item || !own) return;
    const Vector2 size = ItemSize();
    const int across = std::max(columns, 1), rows = (count + across - 1) / across;
    own->size.y = std::max(0.0f, float(rows) * size.y - gap);

    int first = 0, end = count; // what can be seen
    if (const ScrollView* view = View()) {
        const auto* window = view->Object().GetComponent<Widget>();
        first = int(view->position / size.y) * across;
        end = int(std::ceil((view->position + (window ? window->Area().Size().y : 0)) / size.y)) * across;
    }
    first = std::clamp(first, 0, std::max(count, 0));
    end = std::clamp(end, first, std::max(count, 0));
    HideExcept(first, end);
    for (int index = first; index < end; ++index)
        if (!shown.contains(index)) Show(index);
    for (const auto& [index, object] : shown)
        if (auto* button = object->GetComponent<Button>(); button && button->isToggle) button->isOn = index == selected;
}

void List::HideExcept(int first, int end)
{
    for (auto one = shown.begin(); one != shown.end();) {
        if (one->first >= first && one->first < end) {
            ++one;
            continue;
        }
        one->second->SetActive(false);
        spare.push_back(one->second);
        one = shown.erase(one);
    }
}

void List::Show(int index)
{
    SceneObject* object = nullptr;
    if (spare.empty()) {
        object = &item->Instantiate(&Object());
    } else {
        object = spare.back();
        spare.pop_back();
        object->SetActive(true);
    }
    shown[index] = object;
    const bool isDownward = Object().GetComponent<Widget>()->IsDownward();
    if (auto* widget = object->GetComponent<Widget>())
        widget->anchor = widget->pivot = Vector2{0, isDownward ? 0.0f : 1.0f}; // the top left
    const Vector2 step = ItemSize();
    const int across = std::max(columns, 1), row = isDownward ? index / across : -(index / across);
    object->transform.SetLocalPosition({float(index % across) * step.x, float(row) * step.y, 0});
    Tell(onShow, index, *object);
}

void List::OnClick(Touching& touching)
{
    const int index = IndexOf(*touching.target);
    if (index < 0 || (touching.handler && touching.handler != ObjectOf(index))) return;
    touching.handler = &Object();
    selected = index;
    Tell(onClickItem, index);
}

} // namespace drevan::stage
