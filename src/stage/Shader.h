#pragma once

#include "engine/Resources.h"

#include <memory>
#include <string>
#include <vector>

namespace drevan::stage {

class Material;

/// How the triangles of a shader join the picture. The file says what differs from this.
struct ShaderState {
    enum class Blend { None, Alpha, Multiplied, Add };

    int queue = 2000; ///< lower ones are drawn first
    Blend blend = Blend::None;
    bool readsDepth = true; ///< is covered by what is nearer
    bool writesDepth = true;
    bool hasTwoSides = false;
    bool coversOnce = false; ///< each pixel is drawn once, by the first that comes

    bool operator==(const ShaderState&) const = default;
    /// As the material wants it.
    ShaderState For(const Material& material) const;
};

/// A program for the graphics driver, from a file in content/shaders.
class Shader {
public:
    /// Null, with an error line, when there is no such shader or it has mistakes. Needs a current context.
    /// With `cutsOut` what is less than half opaque isn't drawn.
    static std::unique_ptr<Shader> Load(const engine::Resources& resources, const std::string& name, bool cutsOut);
    ~Shader();

    void Use() const;
    /// Gives its uniforms the material's values.
    void Apply(const Material& material) const;

    const ShaderState state;
    const int placesEach, inSun, mipBias; ///< where uniforms are
    /// Textures beside the first one; that at place i goes to unit i + 1.
    std::vector<std::string> samplers;

private:
    /// A uniform that only this shader has.
    struct Own {
        std::string name;
        int place;
    };
    Shader(unsigned program, const ShaderState& state);

    const unsigned program;
    const int colour;
    const int textureAt;
    std::vector<Own> own;
};

} // namespace drevan::stage
