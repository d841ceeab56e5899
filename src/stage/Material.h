#pragma once

#include "engine/Asset.h"
#include "engine/Colour.h"
#include "stage/Texture.h"

#include <string>

namespace drevan::stage {

/// What a surface looks like. Those who share one are drawn together.
class Material : public engine::Tracked {
public:
    /// The shader is a file in content/shaders.
    explicit Material(std::string shader = "Lit", engine::Colour colour = {}, engine::Asset<Texture> texture = {})
        : shader(std::move(shader)), colour(colour), texture(std::move(texture))
    {
    }

    std::string shader;
    engine::Colour colour;          ///< multiplies that of corners and texture
    engine::Asset<Texture> texture; ///< white without one
    int queue = -1;                 ///< lower ones are drawn first; -1 for that of the shader

    static constexpr int kGround = 1000; ///< beneath lines and shadows
};

} // namespace drevan::stage
