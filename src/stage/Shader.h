#pragma once

#include "engine/Resources.h"

#include <memory>
#include <string>
#include <vector>

namespace drevan::stage {

class Material;

/// How the triangles of a shader are drawn into the frame. These are the defaults; `#pragma` lines in its file change
/// them.
struct ShaderState {
    enum class Blend { None, Alpha, Multiplied, Add };

    int queue = 2000; ///< lower queues are drawn first
    Blend blend = Blend::None;
    bool readsDepth = true; ///< hidden behind nearer surfaces
    bool writesDepth = true;
    bool hasTwoSides = false;
    bool coversOnce = false; ///< each pixel is only drawn by the first triangle that covers it

    bool operator==(const ShaderState&) const = default;
    /// Returns this state with the material's own blending and queue.
    ShaderState For(const Material& material) const;
};

/// A compiled shader from a file in content/shaders.
class Shader {
public:
    /// Compiles a shader. Returns null, after logging an error, if the file is missing or wrong. Needs a current OpenGL
    /// context. With `cutsOut`, pixels that are less than half opaque are discarded.
    static std::unique_ptr<Shader> Load(const engine::Resources& resources, const std::string& name, bool cutsOut);
    ~Shader();

    void Use() const;
    /// Sets the shader's uniforms to the values of the material.
    void Apply(const Material& material) const;

    const ShaderState state;
    const int transformsPerInstance, inSun, mipBias; ///< uniform locations
    /// The names of the additional textures. Index i belongs to texture unit i + 1.
    std::vector<std::string> samplers;

private:
    /// A uniform that is specific to this shader.
    struct Uniform {
        std::string name;
        int location;
    };
    Shader(unsigned program, const ShaderState& state);

    const unsigned program;
    const int colour;
    const int textureAt;
    std::vector<Uniform> ownUniforms;
};

} // namespace drevan::stage
