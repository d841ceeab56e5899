#pragma once

#include "stage/ImageEffect.h"
#include "stage/Material.h"

#include <algorithm>
#include <array>
#include <utility>

namespace drevan::stage {

/// Blurs the frames of its camera. Works at an eighth of the resolution, which costs little.
class ImageEffect_BlurBox : public ImageEffect {
public:
    float BlurSize = 0.5f; ///< 0 leaves the frame unchanged

    /// Returns the size of the small textures for a frame of the given size.
    static std::pair<int, int> BlurredSize(std::pair<int, int> size)
    {
        constexpr int kDownscale = 8;
        return {std::max(size.first / kDownscale, 1), std::max(size.second / kDownscale, 1)};
    }

    void OnFrameDrawn(const DrawnFrame& frame) override;

    static void Describe(auto& fields) { fields.Field("BlurSize", &ImageEffect_BlurBox::BlurSize); }

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    /// Sets each pixel to the mean of four places that are `away` pixels from it in x and y.
    void FourTap(const DrawnFrame& frame, const engine::Asset<Texture>& from, const engine::Asset<Texture>& to,
                 float away);

    engine::Asset<Material> blurBoxMaterial;
    engine::Asset<Texture> whole;
    std::array<engine::Asset<Texture>, 2> small;
};

} // namespace drevan::stage
