#pragma once

#include "engine/Component.h"

#include <cstdint>

namespace drevan::stage {

class DrawList;

/// Base class of all components that show something.
class Renderer : public engine::Component {
public:
    /// Adds whatever is visible of the component to the list.
    virtual void Draw(DrawList& list) = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Canvas;
    friend class Graphics;
    int64_t lastCanvasFrame = 0; ///< number of the last frame in which the component was part of a canvas
};

} // namespace drevan::stage
