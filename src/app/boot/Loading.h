#pragma once

#include "engine/Routine.h"
#include "services/Base.h"
#include "ui/Layout.h"

#include <memory>

namespace drevan {

namespace stage {
class Widget;
}

/// The splash screen behind everything else: shows the logos of the company and the engine until the game has started.
class Loading : public Base {
public:
    /// Shows a symbol that keeps turning while the start-up continues.
    void ShowWait();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    struct Parts;
    engine::Routine Show();
    void Fade(stage::Widget& logo, float alpha);

    std::shared_ptr<Parts> parts;
};

} // namespace drevan
