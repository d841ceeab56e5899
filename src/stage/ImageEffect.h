#pragma once

#include "engine/Component.h"

#include <utility>

namespace drevan::stage {

class Drawing;
class Material;
class Texture;

/// The frame that a camera has just drawn, as an ImageEffect gets it.
class DrawnFrame {
public:
    std::pair<int, int> Size() const { return size; }
    /// Copies the frame into a render target, scaled to the size of the target.
    void CopyTo(const Texture& texture) const;
    /// Draws the material over the whole of a texture or, if `texture` is null, of the frame itself.
    void Cover(const Material& with, const Texture* texture = nullptr) const;

private:
    friend class Graphics;
    DrawnFrame(Drawing& drawing, const Texture* target, std::pair<int, int> size)
        : drawing(drawing), target(target), size(size)
    {
    }
    Drawing& drawing;
    const Texture* const target; ///< the camera's target texture; null for the screen
    const std::pair<int, int> size;
};

/// Changes each frame of the camera on the same object after it has been drawn.
class ImageEffect : public engine::Component {
public:
    virtual void OnFrameDrawn(const DrawnFrame& frame) = 0;
};

} // namespace drevan::stage
