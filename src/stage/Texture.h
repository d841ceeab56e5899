#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"
#include "engine/Picture.h"
#include "stage/Gl.h"

#include <string>
#include <utility>

namespace drevan::stage {

/// A picture that bodies and screens are covered with.
class Texture : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".png"; ///< of files in UI packages

    explicit Texture(engine::Picture picture) : picture(std::move(picture)) {}
    /// One that cameras draw into. It has no pixels of its own here.
    Texture(int width, int height) : repeats(false), hasMipmaps(false), targetSize(width, height) {}
    /// From a PNG file.
    static std::unique_ptr<Texture> Read(const engine::AssetFile& file);

    std::string name;       ///< of its file, without folder and extension
    bool repeats = true;    ///< beyond its edges, else the edge goes on
    bool hasMipmaps = true; ///< smaller copies, for what is drawn smaller than it is
    int mostLevel = 16;     ///< how often such a copy may have half the size of the one before
    float mipBias = 0;      ///< below 0 the shader Flat shows it sharper, and it may flicker

    bool IsTarget() const { return targetSize.first > 0; }
    std::pair<int, int> Size() const { return IsTarget() ? targetSize : std::pair(picture.Width(), picture.Height()); }

    const engine::Picture& Pixels() const { return picture; }
    /// To change them; the next drawing shows it.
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
    mutable GlObject uploaded;
    mutable GlObject frame, depth; ///< only of those that are drawn into
};

} // namespace drevan::stage
