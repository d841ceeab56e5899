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

/// Hands out the effects of a match: copies of the prefabs "Effect/...", which are used again and again. An empty name
/// and "0" mean no effect.
class EffectHelper {
public:
    static constexpr std::string_view TacticLineActEffect = "TacticLineAct";

    /// Without the application's pools it makes its own, below the parent.
    explicit EffectHelper(engine::SceneObject& parent);

    /// Makes all that the players of a match may need, so that none has to be made while it goes on.
    void PreloadEffects(const Match& match);
    /// Does nothing when there are such effects already.
    void CreatePool(std::string_view folder, std::string_view name, int initial, int max);
    /// One to use, below the parent and not moved against it; null when there is no such effect.
    engine::SceneObject* SpawnEffect(std::string_view name, engine::SceneObject& parent);
    /// Takes it back.
    void ReleaseEffect(std::string_view name, engine::SceneObject& effect);
    /// Below it lie the effects that fill the whole screen.
    engine::SceneObject& GetScreenEffectRoot();
    /// Forgets all effects, also those that somebody uses. To be called when the match has gone.
    void Clear();

private:
    engine::SceneObject& parent;
    const engine::Handle<ObjectPoolManager> pools;     ///< null once the application ends
    std::vector<engine::Asset<stage::Prefab>> prefabs; ///< of the pools
    engine::Handle<engine::SceneObject> screenRoot;
};

} // namespace drevan
