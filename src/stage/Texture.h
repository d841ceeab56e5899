#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"
#include "engine/Picture.h"
#include "stage/Gl.h"

#include <string>
#include <utility>

namespace drevan::stage {

/// A picture that is shown on models and screens.
class Texture : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".png"; ///< file extension in UI packages

    explicit Texture(engine::Picture picture) : picture(std::move(picture)) {}
    /// Creates a render target for cameras. Its pixels only exist on the graphics card.
    Texture(int width, int height) : repeats(false), hasMipmaps(false), targetSize(width, height) {}
    /// Reads a PNG file.
    static std::unique_ptr<Texture> Read(const engine::AssetFile& file);

    std::string name;       ///< name of its file, without folder and extension
    bool repeats = true;    ///< repeats beyond its edges; otherwise the edge pixels continue
    bool hasMipmaps = true; ///< has smaller copies for when it's shown at a reduced size
    int maxMipLevel = 16;   ///< highest mipmap level; each level has half the size of the one before
    float mipBias = 0;      ///< below 0 the shader "Flat" shows it sharper, but it may flicker

    bool IsTarget() const { return targetSize.first > 0; }
    std::pair<int, int> Size() const { return IsTarget() ? targetSize : std::pair(picture.Width(), picture.Height()); }

    const engine::Picture& Pixels() const { return picture; }
    /// Returns the pixels for editing. They are uploaded again before the texture is next drawn.
    engine::Picture& Edit()
    {
        isUploaded = false;
        return picture;
    }

private:
    friend class Drawing;
    engine::Picture picture{0, 0};
    const std::pair<int, int> targetSize;
    mutable bool isUploaded = false;
    mutable GlObject object;
    mutable GlObject framebuffer, depth; ///< only used by render targets
};

} // namespace drevan::stage
