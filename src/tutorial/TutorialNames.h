#pragma once

namespace drevan {

namespace engine {
class Engine;
}

/// Registers the names by which prefabs and timelines refer to the components and clips of tutorials and stories.
void AddTutorialNames(engine::Engine& engine);

} // namespace drevan
