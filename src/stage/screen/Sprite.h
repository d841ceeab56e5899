#pragma once

#include "engine/AssetCache.h"
#include "stage/Material.h"
#include "stage/screen/Rect.h"

namespace drevan::stage {

/// A picture for widgets, usually a part of a larger texture.
class Sprite : public engine::Tracked {
public:
    /// Borders that keep their thickness when the rest is stretched, in canvas units.
    struct Border {
        float left = 0, top = 0, right = 0, bottom = 0;
    };

    Sprite() = default;
    /// `part` is the rectangle within the texture, from 0, 0 at the top left to 1, 1.
    Sprite(engine::Asset<Material> material, engine::Vector2 size, const Rect& part, const Border& border)
        : material(std::move(material)), size(size), part(part), border(border)
    {
    }
    /// Shows a whole texture.
    explicit Sprite(engine::Asset<Texture> texture);
    /// Reads a PNG file.
    static std::unique_ptr<Sprite> Read(const engine::AssetFile& file);

    engine::Asset<Material> material; ///< shared by all sprites of a texture, so that they are drawn together
    engine::Vector2 size;             ///< in canvas units
    Rect part{{0, 0}, {1, 1}};
    Border border;
};

} // namespace drevan::stage
