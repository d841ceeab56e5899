/*
 * Registers CardView for scripts, along with the texture and material assets that its lookups
 * return. The fields come from CardView::Describe, so one that is added there reaches scripts
 * without a change here.
 */
#include "script/Class.h"
#include "tutorial/story/CardView.h"

namespace drevan {

void RegisterCardView(script::State& state)
{
    script::Class<engine::Asset<stage::Texture>>(state, "Texture").Constructor<>();
    script::Class<engine::Asset<stage::Material>>(state, "Material").Constructor<>();
    script::Class<CardView> view(state, "CardView");
    view.Base<engine::Component>();
    CardView::Describe(view);
    view.Function("GetPlayableAsset", &CardView::GetPlayableAsset)
        .Function("GetTexture", &CardView::GetTexture)
        .Function("GetTexture2D", &CardView::GetTexture2D)
        .Function("GetMaterial", &CardView::GetMaterial);
}

} // namespace drevan
