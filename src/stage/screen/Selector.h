#pragma once

#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/TouchEvent.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan::stage {

/// Lets the user choose one of several options, which the child "text" shows. A click on the left half goes to the
/// previous option, one on the right half to the next. The first option follows the last.
class Selector : public engine::Component, public TouchHandler, public MenuItem {
public:
    std::vector<std::string> options;
    int selected = 0;
    std::function<void(int)> onChange; ///< called when the user changes the selection

    bool TakesFocus() const override { return options.size() > 1; }
    bool Turn(int steps) override;

    static void Describe(auto& fields)
    {
        fields.Field("options", &Selector::options).Field("selected", &Selector::selected);
    }

protected:
    void OnCreate() override { Show(); }
    void OnLateFrame() override { Show(); }
    void OnClick(TouchEvent& event) override;

private:
    void Show();
};

} // namespace drevan::stage
