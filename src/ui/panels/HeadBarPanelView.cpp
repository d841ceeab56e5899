/*
 * Builds the panel's children n0 to n5 into bars and lends them out through a pool of raw
 * pointers. Init passes each new bar to RecycleHeadBar, so they all start hidden and free.
 * GetHeadBar shows a bar and hands it out, and RecycleHeadBar hides it and puts it back. The panel
 * keeps owning the bars, so a borrowed pointer must not be used after the panel is gone.
 */
#include "ui/panels/HeadBarPanelView.h"

#include "engine/Log.h"
#include "stage/Label.h"
#include "stage/screen/List.h"
#include "stage/screen/Pages.h"
#include "stage/screen/Slider.h"
#include "stage/screen/Widget.h"
#include "ui/Layout.h"

namespace drevan {

using stage::Slider;

struct HeadBarPanelView::Bar : Layout {
    explicit Bar(engine::SceneObject& object) : Layout(object)
    {
        widget = {.root = &object,
                  .barController = &GetPages("", "Bar"),
                  .arrowController = &GetPages("", "Arrow"),
                  .strengthBar = &Get<Slider>("StrengthBar"),
                  .strengthBar2 = &Get<Slider>("StrengthBar2"),
                  .strengthStyle = &GetPages("StrengthBar", "c1"),
                  .strengthGrid = &Get<stage::List>("StrengthBar/Grid_F"),
                  .nameText = &Get<stage::Label>("name")};
    }
    HeadBarWidget widget;
};

HeadBarPanelView::HeadBarPanelView() = default;

HeadBarPanelView::~HeadBarPanelView() = default;

void HeadBarPanelView::Init(PanelType panelType)
{
    View::Init(panelType);
    instance = this;
    Layout panel(Main());
    for (size_t i = 0; i < bars.size(); ++i) {
        bars[i] = std::make_unique<Bar>(panel.GetObject("n" + std::to_string(i)));
        RecycleHeadBar(&bars[i]->widget);
    }
}

void HeadBarPanelView::Close()
{
    instance = nullptr;
    pool.clear();
    View::Close();
}

HeadBarWidget* HeadBarPanelView::GetHeadBar()
{
    if (pool.empty()) {
        engine::Log::Error("HeadBar数量不够！！！！！！！");
        return nullptr;
    }
    // The bar that was recycled last is lent first; right after Init that is n5.
    HeadBarWidget* widget = pool.back();
    pool.pop_back();
    widget->root->SetActive(true);
    return widget;
}

void HeadBarPanelView::RecycleHeadBar(HeadBarWidget* widget)
{
    if (!widget) return;
    widget->root->SetActive(false);
    // Give a bar back once per GetHeadBar: a second entry in the pool would lend it to two
    // callers.
    pool.push_back(widget);
}

} // namespace drevan
