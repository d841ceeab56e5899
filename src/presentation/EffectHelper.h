#pragma once

#include "engine/Asset.h"
#include "engine/Handle.h"

#include <string_view>
#include <vector>

namespace drevan {

namespace engine {
class SceneObject;
}
namespace stage {
class Prefab;
}
class Match;
class ObjectPoolManager;

/// Hands out the effects of a match: copies of the prefabs in "Effect", which are used again and again. An empty name
/// or "0" means no effect.
class EffectHelper {
public:
    /// The lines and marks that TacticRouteDisplay shows after a tactic routine.
    static constexpr std::string_view TacticLineActEffect = "TacticLineAct";

    /// Uses the application's pools, or makes its own below the parent if there are none.
    explicit EffectHelper(engine::SceneObject& parent);

    /// Makes all effects that the players may need, so that none has to be made during play.
    void PreloadEffects(const Match& match);
    /// Does nothing if there is a pool of that name already.
    void CreatePool(std::string_view folder, std::string_view name, int initial, int max);
    /// Returns an effect as a child of `parent` and at its place, or null if there is none of that name.
    engine::SceneObject* SpawnEffect(std::string_view name, engine::SceneObject& parent);
    /// Returns an effect to its pool.
    void ReleaseEffect(std::string_view name, engine::SceneObject& effect);
    /// The parent of effects that fill the whole screen.
    engine::SceneObject& GetScreenEffectRoot();
    /// Forgets all effects, even those in use. To be called after the match.
    void Clear();

private:
    engine::SceneObject& parent;
    const engine::Handle<ObjectPoolManager> pools;     ///< null while the application is shutting down
    std::vector<engine::Asset<stage::Prefab>> prefabs; ///< keep the originals of the pools loaded
    engine::Handle<engine::SceneObject> screenRoot;
};

} // namespace drevan
