/*
 * Makes a sprite that shows a whole texture, at one canvas unit per pixel, with a flat material of
 * its own.
 */
#include "stage/screen/Sprite.h"

namespace drevan::stage {

Sprite::Sprite(engine::Asset<Texture> texture)
    : material(engine::Asset<Material>::Make("Flat", engine::Colour{}, texture)), size{
                                                                                      float(texture->Pixels().Width()),
                                                                                      float(texture->Pixels().Height())}
{
    // This changes the texture itself, not just its use in this sprite.
    texture->repeats = false;
}

std::unique_ptr<Sprite> Sprite::Read(const engine::AssetFile& file)
{
    engine::Asset<Texture> texture = Texture::Read(file);
    // The constructor reads the size from the texture, so it must not get null.
    return texture ? std::make_unique<Sprite>(texture) : nullptr;
}

} // namespace drevan::stage
