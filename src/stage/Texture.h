#pragma once

#include "engine/AssetCache.h"
#include "engine/Handle.h"
#include "engine/Picture.h"
#include "stage/Gl.h"

namespace drevan::stage {

/// A picture that bodies and screens are covered with.
class Texture : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".png"; ///< of files in UI packages

    explicit Texture(engine::Picture picture) : picture(std::move(picture)) {}
    /// From a PNG file.
    static std::unique_ptr<Texture> Read(const engine::AssetFile& file);

    bool repeats = true;    ///< beyond its edges, else the edge goes on
    bool hasMipmaps = true; ///< smaller copies, for what is drawn smaller than it is
    int mostLevel = 16;     ///< how often such a copy may have half the size of the one before

    const engine::Picture& Pixels() const { return picture; }
    /// To change them; the next drawing shows it.
    engine::Picture& Edit()
    {
        isUploaded = false;
        return picture;
    }

private:
    friend class Drawing;
    engine::Picture picture;
    mutable bool isUploaded = false;
    mutable GlObject uploaded;
};

} // namespace drevan::stage
