#pragma once

#include "engine/Component.h"

#include <cstdint>

namespace drevan::stage {

class DrawList;

/// Base of all components that show something.
class Renderer : public engine::Component {
public:
    /// Adds what is to be seen of it in one picture.
    virtual void Draw(DrawList& list) = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Canvas;
    friend class Graphics;
    int64_t screenPicture = 0; ///< the last one in which it was on a canvas
};

} // namespace drevan::stage
