#pragma once

namespace drevan {

namespace engine {
class Engine;
}

/// Lets prefabs and timelines name the components and clips of tutorials and stories.
void AddTutorialNames(engine::Engine& engine);

} // namespace drevan
