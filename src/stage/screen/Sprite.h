#pragma once

#include "engine/AssetCache.h"
#include "stage/Material.h"
#include "stage/screen/Rect.h"

namespace drevan::stage {

/// A part of a picture that widgets show.
class Sprite : public engine::Tracked {
public:
    /// What keeps its size when the rest is stretched, in units of the screen.
    struct Border {
        float left = 0, top = 0, right = 0, bottom = 0;
    };

    Sprite() = default;
    /// The part runs from 0, 0 at the top left to 1, 1.
    Sprite(engine::Asset<Material> material, engine::Vector2 size, const Rect& part, const Border& border)
        : material(std::move(material)), size(size), part(part), border(border)
    {
    }
    /// All of a texture.
    explicit Sprite(engine::Asset<Texture> texture);
    /// From a PNG file.
    static std::unique_ptr<Sprite> Read(const engine::AssetFile& file);

    engine::Asset<Material> material; ///< shared by all parts of a picture, so that they are drawn together
    engine::Vector2 size;             ///< in units of the screen
    Rect part{{0, 0}, {1, 1}};
    Border border;
};

} // namespace drevan::stage
