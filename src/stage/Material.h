#pragma once

#include "engine/AssetCache.h"
#include "engine/Colour.h"
#include "stage/Texture.h"

#include <string>
#include <string_view>
#include <vector>

namespace drevan::stage {

/// What a surface looks like. Those who share one are drawn together. A file holds one as
/// `<Material shader="Lit" colour="#ffffff" texture="Ball"><Value name="gloss" is="0.5"/></Material>`.
class Material : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".xml"; ///< of files in UI packages

    /// The shader is a file in content/shaders.
    explicit Material(std::string shader = "Lit", engine::Colour colour = {}, engine::Asset<Texture> texture = {})
        : shader(std::move(shader)), colour(colour), texture(std::move(texture))
    {
    }
    static std::unique_ptr<Material> Read(const engine::AssetFile& file);

    static constexpr int kGround = 1000; ///< a queue beneath lines and shadows

    std::string shader;
    engine::Colour colour;          ///< multiplies that of corners and texture
    engine::Asset<Texture> texture; ///< white without one
    int queue = -1;                 ///< lower ones are drawn first; -1 for that of the shader

    /// Up to four numbers for a uniform of the shader, such as a colour. What isn't set is 0.
    struct Value {
        std::string name;
        std::vector<float> is;
        static void Describe(auto& fields) { fields.Field("name", &Value::name).Field("is", &Value::is); }
    };
    std::vector<Value> values;
    void Set(std::string_view name, std::vector<float> is);

    static void Describe(auto& fields)
    {
        fields.Field("shader", &Material::shader)
            .Field("colour", &Material::colour)
            .Field("texture", &Material::texture)
            .Field("queue", &Material::queue)
            .Field("Value", &Material::values);
    }
};

} // namespace drevan::stage
