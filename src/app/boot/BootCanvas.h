#pragma once

#include "engine/AssetPackage.h"
#include "engine/Component.h"

#include <memory>
#include <vector>

namespace drevan {

namespace engine {
class Scene;
}

/// The screen of the start: the splash, the boot screen before it, and the message box before both. Its pictures come
/// with the program, as the data folder may still be empty or be replaced behind it.
class BootCanvas : public engine::Component {
public:
    static void Create(engine::Scene& scene);
    /// The menus have none until it has to ask, or to show that something comes.
    static void Bring();

protected:
    void OnCreate() override;

private:
    std::vector<std::unique_ptr<engine::AssetPackage>> packages;
};

} // namespace drevan
