#pragma once

#include "engine/Resources.h"

#include <memory>
#include <string>
#include <vector>

namespace drevan::stage {

class Material;

/// How the triangles of a shader join the picture. The file says what differs from this.
struct ShaderState {
    enum class Blend { None, Alpha, Add };

    int queue = 2000; ///< lower ones are drawn first
    Blend blend = Blend::None;
    bool readsDepth = true; ///< is covered by what is nearer
    bool writesDepth = true;
    bool hasTwoSides = false;
    bool coversOnce = false; ///< each pixel is drawn once, by the first that comes
};

/// A program for the graphics driver, from a file in content/shaders.
class Shader {
public:
    /// Null, with an error line, when there is no such shader or it has mistakes. Needs a current context.
    static std::unique_ptr<Shader> Load(const engine::Resources& resources, const std::string& name);
    ~Shader();

    void Use() const;
    /// Gives its uniforms the material's values.
    void Apply(const Material& material) const;

    const ShaderState state;
    const int colour; ///< where uniforms are
    const int placesEach;

private:
    /// A uniform that only this shader has.
    struct Own {
        std::string name;
        int place;
    };
    Shader(unsigned program, const ShaderState& state);

    const unsigned program;
    std::vector<Own> own;
};

} // namespace drevan::stage
