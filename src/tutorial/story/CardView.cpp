/*
 * Finds a story's assets in the component's lists. A lookup by name scans a list in order and
 * returns the first match, and a failed lookup gives an empty optional rather than a null asset.
 */
#include "tutorial/story/CardView.h"

#include <algorithm>

namespace drevan {

namespace {

template <class T>
CardView::Maybe<T> FindNamed(const std::vector<engine::Asset<T>>& assets, const std::string& name)
{
    const auto found = std::ranges::find_if(assets, [&](const auto& asset) { return asset && asset->name == name; });
    return found == assets.end() ? std::nullopt : std::optional(*found);
}

} // namespace

CardView::Maybe<stage::Timeline> CardView::GetPlayableAsset(int index) const
{
    // A negative index turns into a huge size_t, so the one comparison rejects it too.
    const bool exists = size_t(index) < playableAssets.size() && playableAssets[size_t(index)];
    return exists ? std::optional(playableAssets[size_t(index)]) : std::nullopt;
}

CardView::Maybe<stage::Texture> CardView::GetTexture(const std::string& name) const
{
    const auto texture = FindNamed(textures, name);
    // If both lists have the name, the one in `textures` wins.
    return texture ? texture : FindNamed(skill, name);
}

CardView::Maybe<stage::Texture> CardView::GetTexture2D(const std::string& name) const
{
    return FindNamed(texture2Ds, name);
}

CardView::Maybe<stage::Material> CardView::GetMaterial(const std::string& name) const
{
    return FindNamed(material, name);
}

} // namespace drevan
