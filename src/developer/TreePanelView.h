#pragma once

#include "stage/screen/Tree.h"
#include "ui/View.h"

namespace drevan {

/// Shows which asset packages and UI packages are loaded, and which panels hold them.
class TreePanelView : public View {
public:
    void Init(PanelType panelType) override;
    void Toggle() { shown ? Hide() : Show(); }
    void Show();
    void Hide();

protected:
    void OnFrame() override;

private:
    stage::Tree& MakeTree(const char* list) const;

    stage::Tree *leftTree = nullptr, *rightTree = nullptr;
    bool shown = false;
};

} // namespace drevan
