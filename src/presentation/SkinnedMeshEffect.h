#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Handle.h"
#include "stage/Material.h"

namespace drevan {

/// Makes a player's body glow or burn by drawing the model's parts once more with another material.
class SkinnedMeshEffect : public engine::Component {
public:
    engine::Asset<stage::Material> effect;
    engine::Handle<engine::SceneObject> target; ///< the model

    void SetTarget(engine::SceneObject* model) { target = model; }
    void StartEffect();
    void StopEffect();

    static void Describe(auto& fields)
    {
        fields.Field("effect", &SkinnedMeshEffect::effect).Field("target", &SkinnedMeshEffect::target);
    }
};

} // namespace drevan
