#pragma once

#include "engine/Component.h"
#include "stage/Material.h"
#include "stage/motion/Timeline.h"
#include "stage/Texture.h"

#include <optional>
#include <string>
#include <vector>

namespace drevan {

/// Holds assets that a story's scripts show, and finds them by index or by name.
class CardView : public engine::Component {
public:
    template <class T>
    using Maybe = std::optional<engine::Asset<T>>;
    using Textures = std::vector<engine::Asset<stage::Texture>>;

    std::vector<engine::Asset<stage::Timeline>> playableAssets;
    Textures textures, texture2Ds, skill; ///< GetTexture searches `textures` and `skill`, GetTexture2D `texture2Ds`
    std::vector<engine::Asset<stage::Material>> material;

    Maybe<stage::Timeline> GetPlayableAsset(int index) const;
    Maybe<stage::Texture> GetTexture(const std::string& name) const;
    Maybe<stage::Texture> GetTexture2D(const std::string& name) const;
    Maybe<stage::Material> GetMaterial(const std::string& name) const;

    static void Describe(auto& fields)
    {
        fields.Field("playableAssets", &CardView::playableAssets)
            .Field("textures", &CardView::textures)
            .Field("texture2Ds", &CardView::texture2Ds)
            .Field("skill", &CardView::skill)
            .Field("material", &CardView::material);
    }
};

} // namespace drevan
