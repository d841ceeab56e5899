#pragma once

#include "engine/Component.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Touching.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan::stage {

/// One of several options, which the child "text" shows. A click on its left half takes the one before, on its right
/// half the next; the last is followed by the first.
class Selector : public engine::Component, public TouchHandler, public MenuItem {
public:
    std::vector<std::string> options;
    int selected = 0;
    std::function<void(int)> onChange; ///< when a person does

    bool TakesFocus() const override { return options.size() > 1; }
    bool Turn(int steps) override;

    static void Describe(auto& fields)
    {
        fields.Field("options", &Selector::options).Field("selected", &Selector::selected);
    }

protected:
    void OnCreate() override { Show(); }
    void OnLateFrame() override { Show(); }
    void OnClick(Touching& touching) override;

private:
    void Show();
};

} // namespace drevan::stage
