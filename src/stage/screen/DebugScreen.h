#pragma once

#include "engine/Colour.h"
#include "engine/Handle.h"
#include "engine/SceneObject.h"
#include "engine/Subsystem.h"
#include "stage/screen/Rect.h"

#include <string>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

class DrawList;

/// What developers put over the picture for one frame. Places are in pixels from the top left. It shows what stands in
/// Engine::debugDrawing too.
class DebugScreen : public engine::Subsystem {
public:
    explicit DebugScreen(engine::Engine& engine);

    void Line(engine::Vector2 from, engine::Vector2 to, engine::Colour colour, float width = 1);
    void Label(const Rect& area, std::string text);
    /// True in the frame in which it is clicked. Nothing beneath it is touched.
    bool Button(const Rect& area, std::string text);

private:
    friend class Graphics;

    void OnInput() override;
    /// The lines of Engine::debugDrawing, a pixel or two wide.
    void DrawLines(DrawList& list) const;
    void ShowLabels();
    /// An object that shows nothing yet.
    engine::SceneObject& Next(const Rect& area);

    engine::Engine& engine;
    engine::Handle<engine::SceneObject> screen;
    size_t used = 0; ///< so many of its children are in use
};

} // namespace drevan::stage
