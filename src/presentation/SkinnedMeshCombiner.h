#pragma once

namespace drevan {

namespace engine {
class SceneObject;
}

/// Gives a model one mesh on its top object that follows the same bones: its shadow on the ground. All models of a
/// build share it, so their shadows are drawn together.
struct SkinnedMeshCombiner {
    /// From the coarsest parts, or from the finest where these are missing.
    static void CombineMeshesEx(engine::SceneObject& model, bool labelBaked, bool isCaptain);
    /// From all parts at their finest but those that only adorn the model: its armband unless he is the captain, its
    /// badge when the shirt has one already.
    static void CombineMeshes(engine::SceneObject& model, bool labelBaked, bool isCaptain);
};

} // namespace drevan
