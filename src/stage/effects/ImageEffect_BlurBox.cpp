/*
 * Blurs a frame by shrinking it, spreading it between two small textures and enlarging it again.
 * The textures and the material are created when a frame first needs them and released in
 * OnDisable.
 */
#include "stage/effects/ImageEffect_BlurBox.h"

#include "engine/Engine.h"

namespace drevan::stage {

using engine::Asset;

namespace {
constexpr const char* kShader = "BlurBox";
} // namespace

void ImageEffect_BlurBox::OnStart()
{
    if (!GetEngine().resources.Find(std::string("Shaders/") + kShader)) SetEnabled(false);
}

void ImageEffect_BlurBox::OnDisable()
{
    blurBoxMaterial = {};
    whole = {};
    small = {};
}

void ImageEffect_BlurBox::OnFrameDrawn(const DrawnFrame& frame)
{
    if (BlurSize == 0) return;
    const std::pair size = frame.Size();
    // The small textures depend on the same size, so all three are replaced together: 1920 x 1080
    // gives 240 x 135.
    if (!whole || whole->Size() != size) {
        whole = Asset<Texture>::Make(size.first, size.second);
        const auto [width, height] = BlurredSize(size);
        for (auto& texture : small)
            texture = Asset<Texture>::Make(width, height);
    }
    if (!blurBoxMaterial) blurBoxMaterial = Asset<Material>::Make(kShader);
    frame.CopyTo(*whole);
    FourTap(frame, whole, small[0], 1);
    FourTap(frame, small[0], small[1], 0.5f);
    // Only this step depends on BlurSize; 0.5 samples one pixel away.
    FourTap(frame, small[1], small[0], 0.5f + BlurSize);
    // At distance 0 the four samples coincide, so this merely enlarges the result.
    FourTap(frame, small[0], {}, 0);
}

void ImageEffect_BlurBox::FourTap(const DrawnFrame& frame, const Asset<Texture>& from, const Asset<Texture>& to,
                                  float away)
{
    const auto [width, height] = from->Size();
    blurBoxMaterial->texture = from;
    blurBoxMaterial->Set("away", {away / float(width), away / float(height)});
    frame.Cover(*blurBoxMaterial, to.Get());
}

} // namespace drevan::stage
