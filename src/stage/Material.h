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

/// How a surface is blended into the frame. Anything but OfShader overrides what its shader says. Cutout discards
/// pixels that are less than half opaque; Transparent expects colours that are already multiplied by their alpha.
enum class Blend { OfShader, Opaque, Cutout, Fade, Transparent, Add };
constexpr auto NamesOf(Blend)
{
    return std::array<std::string_view, 6>{"OfShader", "Opaque", "Cutout", "Fade", "Transparent", "Add"};
}

/// The look of a surface. Meshes that share a material are drawn together. In a file a material looks like this:
/// `<Material shader="Lit" colour="#ffffff" texture="Ball"><Value name="gloss" is="0.5"/></Material>`.
class Material : public engine::Tracked {
public:
    static constexpr std::string_view kExtension = ".xml"; ///< file extension in UI packages

    /// `shader` is the name of a file in content/shaders.
    explicit Material(std::string shader = "Lit", engine::Colour colour = {}, engine::Asset<Texture> texture = {})
        : shader(std::move(shader)), colour(colour), texture(std::move(texture))
    {
    }
    static std::unique_ptr<Material> Read(const engine::AssetFile& file);

    static constexpr int kGround = 1000; ///< queue of surfaces that lie under lines and shadows
    static const Material kPlain;        ///< shows the colours of a mesh unchanged

    std::string name; ///< name of its file, without folder and extension
    std::string shader;
    engine::Colour colour;              ///< multiplied with the colours of mesh and texture
    engine::Asset<Texture> texture;     ///< white if empty
    engine::Vector2 textureScale{1, 1}; ///< how often the texture repeats across the surface
    engine::Vector2 textureOffset;
    Blend blend = Blend::OfShader;
    int queue = -1; ///< lower queues are drawn first; -1 for the shader's own queue
    /// Copies everything drawn so far into the texture, right before the surface is drawn. The texture has to be a
    /// render target.
    bool copiesFrame = false;

    /// An additional texture, for the sampler of the same name in the shader.
    struct NamedTexture {
        std::string name;
        engine::Asset<Texture> texture;
        static void Describe(auto& fields)
        {
            fields.Field("name", &NamedTexture::name).Field("texture", &NamedTexture::texture);
        }
    };
    std::vector<NamedTexture> textures;

    /// Up to four numbers for the uniform of the same name in the shader, such as a colour. Missing numbers are 0.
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
