#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"
#include "stage/Prefab.h"
#include "stage/screen/Touching.h"

#include <functional>
#include <map>
#include <vector>

namespace drevan::stage {

/// Shows any number of items, each a copy of a prefab. On the child "content" of a scroll view it only has objects for
/// what can be seen. Items fill rows from left to right; those that are toggles show which one is selected.
class List : public engine::Component, public TouchHandler {
public:
    engine::Asset<Prefab> item;
    int count = 0;
    int columns = 1;
    float gap = 0; ///< between items, in units
    int selected = -1;

    std::function<void(int index, engine::SceneObject& object)> onShow; ///< fills an object with an item
    std::function<float(int index)> onMeasure; ///< tells how high an item is, or else all are as high as the prefab
    std::function<void(int index)> onClickItem;

    /// Shows all items anew: their content has changed.
    void Refresh();
    /// The object that shows the item now, or null.
    engine::SceneObject* ObjectOf(int index) const;
    /// The item that an object shows or is a part of; -1 for none.
    int IndexOf(const engine::SceneObject& object) const;
    /// Moves the item to the top of what is seen.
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
    void OnClick(Touching& touching) override;

private:
    engine::Vector2 ItemSize() const; ///< of the prefab, with the gap
    /// Looks where the rows lie, if that has changed.
    void Measure();
    void Show(int index);
    void HideExcept(int first, int end);
    class ScrollView* View() const;

    std::vector<float> rows; ///< where each begins, in units from the top, and where the last ends
    float measured = 0;      ///< for what height of the prefab; 0 to look again
    // Scripts may destroy them.
    std::map<int, engine::Handle<engine::SceneObject>> shown; ///< by index
    std::vector<engine::Handle<engine::SceneObject>> spare;   ///< hidden ones
};

} // namespace drevan::stage
