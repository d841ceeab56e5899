#pragma once

namespace drevan {

namespace engine {
class SceneObject;
}

/// Gives a model its shadow on the ground: one mesh on the model's top object that follows the same bones. All models
/// of a build share it, so their shadows are drawn together.
struct SkinnedMeshCombiner {
    /// Uses the coarsest parts, or CombineMeshes if the body or the shirt has no coarse one.
    static void CombineMeshesEx(engine::SceneObject& model, bool labelBaked, bool isCaptain);
    /// Uses the finest parts, without decoration: the armband unless `isCaptain`, the badge if the shirt has it already
    /// (`labelBaked`).
    static void CombineMeshes(engine::SceneObject& model, bool labelBaked, bool isCaptain);
};

} // namespace drevan
