#pragma once

#include "engine/Component.h"

#include <utility>

namespace drevan::stage {

class Drawing;
class Material;
class Texture;

/// The frame that a camera has just drawn, as an ImageEffect gets it.
class TakenPicture {
public:
    std::pair<int, int> Size() const { return size; }
    /// Copies the frame into a render target, scaled to its size.
    void CopyTo(const Texture& texture) const;
    /// Fills a texture or, if `texture` is null, the frame itself with what the material shows.
    void Cover(const Material& with, const Texture* texture = nullptr) const;

private:
    friend class Graphics;
    TakenPicture(Drawing& drawing, const Texture* target, std::pair<int, int> size)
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
    virtual void OnPicture(const TakenPicture& picture) = 0;
};

} // namespace drevan::stage
