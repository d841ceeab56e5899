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

/// The parts of a bar above a player's head.
struct HeadBarWidget {
    engine::SceneObject* root = nullptr;
    stage::Pages *barController = nullptr, *arrowController = nullptr;
    stage::Slider *strengthBar = nullptr, *strengthBar2 = nullptr;
    stage::Pages* strengthStyle = nullptr;
    stage::List* strengthGrid = nullptr;
    stage::Label* nameText = nullptr;
};

/// Lends six bars to whoever wants to show one above a head.
class HeadBarPanelView : public View {
public:
    HeadBarPanelView();
    ~HeadBarPanelView() override;
    /// Null without one.
    static HeadBarPanelView* Instance() { return instance.Get(); }

    void Init(PanelType panelType) override;
    void Close() override;

    /// The one that came back last. Null, with an error line, when all are lent.
    HeadBarWidget* GetHeadBar();
    void RecycleHeadBar(HeadBarWidget* widget);

private:
    struct Bar;

    static inline engine::Handle<HeadBarPanelView> instance;
    std::array<std::unique_ptr<Bar>, 6> bars;
    std::vector<HeadBarWidget*> pool; ///< those that nobody has
};

} // namespace drevan
