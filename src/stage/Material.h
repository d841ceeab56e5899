#pragma once

#include "engine/AssetCache.h"
#include "engine/Colour.h"
#include "engine/Vector2.h"
#include "stage/Texture.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace drevan::stage {

/// How a surface joins the picture in place of what its shader says. Cutout leaves out what is less than half opaque;
/// the colours of Transparent are multiplied by their alpha already.
enum class Blend { OfShader, Opaque, Cutout, Fade, Transparent, Add };
constexpr auto NamesOf(Blend)
{
    return std::array<std::string_view, 6>{"OfShader", "Opaque", "Cutout", "Fade", "Transparent", "Add"};
}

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
    static const Material kPlain;        ///< the colours of the corners as they are

    std::string name; ///< of its file, without folder and extension
    std::string shader;
    engine::Colour colour;              ///< multiplies that of corners and texture
    engine::Asset<Texture> texture;     ///< white without one
    engine::Vector2 textureScale{1, 1}; ///< how often the texture lies on the surface
    engine::Vector2 textureOffset;
    Blend blend = Blend::OfShader;
    int queue = -1;            ///< lower ones are drawn first; -1 for that of the shader
    bool takesPicture = false; ///< its texture, one that cameras draw into, gets what lies beneath it

    /// Another texture, for a sampler of the shader.
    struct Further {
        std::string name;
        engine::Asset<Texture> texture;
        static void Describe(auto& fields) { fields.Field("name", &Further::name).Field("texture", &Further::texture); }
    };
    std::vector<Further> textures;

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
            .Field("textureScale", &Material::textureScale)
            .Field("textureOffset", &Material::textureOffset)
            .Field("blend", &Material::blend)
            .Field("queue", &Material::queue)
            .Field("Texture", &Material::textures)
            .Field("Value", &Material::values);
    }
};

} // namespace drevan::stage
