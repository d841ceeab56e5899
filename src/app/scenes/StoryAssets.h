#pragma once

#include "engine/Routine.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan {

class ResourceManager;

/// The asset packages of the next story, which the scripts name. They stay loaded until Unload.
class StoryAssets {
public:
    /// Loads the packages one after the other and reports the progress, from `start` to `end`.
    engine::Routine Load(ResourceManager& resources, int start, int end, std::function<void(float)> report);
    void Unload(ResourceManager& resources);

private:
    std::vector<std::string> storyAssetList;
};

} // namespace drevan
