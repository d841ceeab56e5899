/*
 * Decodes a PNG asset into a texture, or returns null if decoding fails.
 */
#include "stage/Texture.h"

#include <filesystem>

namespace drevan::stage {

std::unique_ptr<Texture> Texture::Read(const engine::AssetFile& file)
{
    std::optional<engine::Picture> picture = engine::Picture::FromPng(file.bytes, file.name);
    if (!picture) return nullptr;
    auto texture = std::make_unique<Texture>(std::move(*picture));
    // A file "ui/ball.png" gives the name "ball".
    texture->name = std::filesystem::path(file.name).stem().string();
    return texture;
}

} // namespace drevan::stage
