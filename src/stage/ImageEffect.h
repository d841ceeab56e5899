#pragma once

#include "engine/Component.h"

#include <utility>

namespace drevan::stage {

class Drawing;
class Material;
class Texture;

/// The picture that a camera has just taken.
class TakenPicture {
public:
    std::pair<int, int> Size() const { return size; }
    /// Copies it into a texture for cameras, of any size.
    void CopyTo(const Texture& texture) const;
    /// Covers all of the texture or, without one, the picture with what the material shows.
    void Cover(const Material& with, const Texture* texture = nullptr) const;

private:
    friend class Graphics;
    TakenPicture(Drawing& drawing, const Texture* target, std::pair<int, int> size)
        : drawing(drawing), target(target), size(size)
    {
    }
    Drawing& drawing;
    const Texture* const target; ///< that the camera draws into
    const std::pair<int, int> size;
};

/// Changes the picture of the camera on its object once that is finished.
class ImageEffect : public engine::Component {
public:
    virtual void OnPicture(const TakenPicture& picture) = 0;
};

} // namespace drevan::stage
