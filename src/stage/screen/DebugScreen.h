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

/// Lines, labels and buttons for developers, drawn over everything else for one frame. Positions are in pixels from the
/// top left corner. Also shows the contents of Engine::debugDrawing.
class DebugScreen : public engine::Subsystem {
public:
    explicit DebugScreen(engine::Engine& engine);

    void Line(engine::Vector2 from, engine::Vector2 to, engine::Colour colour, float width = 1);
    void Label(const Rect& area, std::string text);
    /// Shows a button and returns true in the frame in which it's clicked. The button keeps touches from whatever is
    /// under it.
    bool Button(const Rect& area, std::string text);

private:
    friend class Graphics;

    void OnInput() override;
    /// Draws the lines of Engine::debugDrawing.
    void DrawLines(DrawList& list) const;
    void ShowLabels();
    /// Returns an empty object at the given place, for one line, label or button.
    engine::SceneObject& Next(const Rect& area);

    engine::Engine& engine;
    engine::Handle<engine::SceneObject> screen;
    size_t used = 0; ///< number of the screen's children that are used in this frame
};

} // namespace drevan::stage
