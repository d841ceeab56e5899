#include "stage/Texture.h"

namespace drevan::stage {

std::unique_ptr<Texture> Texture::Read(const engine::AssetFile& file)
{
    std::optional<engine::Picture> picture = engine::Picture::FromPng(file.bytes, file.name);
    return picture ? std::make_unique<Texture>(std::move(*picture)) : nullptr;
}

} // namespace drevan::stage
