#include "tutorial/story/CardView.h"

#include <algorithm>

namespace drevan {

namespace {

template <class T>
engine::Asset<T> FindNamed(const std::vector<engine::Asset<T>>& assets, const std::string& name)
{
    const auto found = std::ranges::find_if(assets, [&](const auto& asset) { return asset && asset->name == name; });
    return found == assets.end() ? engine::Asset<T>() : *found;
}

} // namespace

engine::Asset<stage::Timeline> CardView::GetPlayableAsset(int index) const
{
    return size_t(index) < playableAssets.size() ? playableAssets[size_t(index)] : engine::Asset<stage::Timeline>();
}

engine::Asset<stage::Texture> CardView::GetTexture(const std::string& name) const
{
    const auto texture = FindNamed(textures, name);
    return texture ? texture : FindNamed(skill, name);
}

engine::Asset<stage::Texture> CardView::GetTexture2D(const std::string& name) const
{
    return FindNamed(texture2Ds, name);
}

engine::Asset<stage::Material> CardView::GetMaterial(const std::string& name) const
{
    return FindNamed(material, name);
}

} // namespace drevan
