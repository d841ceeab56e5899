#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"
#include "stage/Prefab.h"
#include "stage/screen/TouchEvent.h"

#include <functional>
#include <map>
#include <vector>

namespace drevan::stage {

/// Shows any number of items, each as a copy of a prefab. In the child "content" of a ScrollView, only the visible
/// items have objects. Items fill the rows from left to right. If they are toggles, the selected one is on.
class List : public engine::Component, public TouchHandler {
public:
    engine::Asset<Prefab> item;
    int count = 0;
    int columns = 1;
    float gap = 0; ///< between items, in canvas units
    int selected = -1;

    std::function<void(int index, engine::SceneObject& object)> onShow; ///< fills an object with the content of an item
    std::function<float(int index)> onMeasure; ///< returns the height of an item; by default that of the prefab
    std::function<void(int index)> onClickItem;

    /// Fills all items again. Has to be called when their content has changed.
    void Refresh();
    /// Returns the object that currently shows an item, or null.
    engine::SceneObject* ObjectOf(int index) const;
    /// Returns the index of the item that an object belongs to, or -1.
    int IndexOf(const engine::SceneObject& object) const;
    /// Scrolls the list until the item is at the top of the view.
    void ScrollTo(int index);

    static void Describe(auto& fields)
    {
        fields.Field("item", &List::item)
            .Field("count", &List::count)
            .Field("columns", &List::columns)
            .Field("gap", &List::gap);
    }

protected:
    void OnLateFrame() override;
    void OnClick(TouchEvent& event) override;

private:
    engine::Vector2 ItemSize() const; ///< size of the prefab plus the gap
    /// Updates `rows`, if necessary.
    void Measure();
    void Show(int index);
    void HideExcept(int first, int end);
    class ScrollView* View() const;

    /// Start of each row and end of the last one, in canvas units from the top.
    std::vector<float> rows;
    float measured = 0; ///< item height that `rows` was made for; 0 to make it again
    // Handles, since scripts may destroy the objects.
    std::map<int, engine::Handle<engine::SceneObject>> shown; ///< visible items by index
    std::vector<engine::Handle<engine::SceneObject>> spare;   ///< hidden objects for the next items
};

} // namespace drevan::stage
