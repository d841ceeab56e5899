#pragma once

#include "engine/AssetPackage.h"
#include "engine/Component.h"

#include <memory>
#include <vector>

namespace drevan {

namespace engine {
class Scene;
}

/// The screens of the start-up: the splash, the boot screen in front of it, and the message box in front of both. Their
/// pictures are packaged with the program, as the data folder may be empty, or be replaced while they show.
class BootCanvas : public engine::Component {
public:
    static void Create(engine::Scene& scene);
    /// Creates the screens again for a question or a download in the menus, unless they are there.
    static void CreateIfMissing();

protected:
    void OnCreate() override;

private:
    std::vector<std::unique_ptr<engine::AssetPackage>> packages;
};

} // namespace drevan
