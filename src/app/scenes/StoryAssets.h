#pragma once

#include "engine/Routine.h"

#include <functional>
#include <string>
#include <vector>

namespace drevan {

class ResourceManager;

/// The asset packages that a story needs, as the scripts name them. They stay until they are unloaded.
class StoryAssets {
public:
    /// Loads one after the other and reports how far that is, between the two values.
    engine::Routine Load(ResourceManager& resources, int start, int end, std::function<void(float)> report);
    void Unload(ResourceManager& resources);

private:
    std::vector<std::string> storyAssetList;
};

} // namespace drevan
