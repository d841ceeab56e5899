#pragma once

#include "ui/View.h"

#include <array>
#include <memory>
#include <vector>

namespace drevan {

namespace stage {
class Label;
class List;
class Pages;
class Slider;
} // namespace stage

/// The parts of a bar above a player's head, as named in content/ui/None/HeadBar/Bar.xml.
struct HeadBarWidget {
    engine::SceneObject* root = nullptr;
    stage::Pages *barController = nullptr, *arrowController = nullptr;
    stage::Slider *strengthBar = nullptr, *strengthBar2 = nullptr;
    stage::Pages* strengthStyle = nullptr;
    stage::List* strengthGrid = nullptr;
    stage::Label* nameText = nullptr;
};

/// A pool of six bars that can be shown above players' heads. Matches have their own bars, in HeadBarPool.
class HeadBarPanelView : public View {
public:
    HeadBarPanelView();
    ~HeadBarPanelView() override;
    /// The open panel, or null if there is none.
    static HeadBarPanelView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;

    /// Takes a bar from the pool. Returns null if all are in use, after logging an error.
    HeadBarWidget* GetHeadBar();
    void RecycleHeadBar(HeadBarWidget* widget);

private:
    struct Bar;

    static inline engine::Handle<HeadBarPanelView> instance;
    std::array<std::unique_ptr<Bar>, 6> bars;
    std::vector<HeadBarWidget*> pool; ///< the bars that aren't in use
};

} // namespace drevan
