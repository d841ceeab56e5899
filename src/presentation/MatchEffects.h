#pragma once

#include "engine/Handle.h"
#include "match/Outbox.h"

#include <functional>
#include <vector>

namespace drevan {

namespace engine {
class SceneObject;
}

/// Shows what abilities do to players and ball: the prefab "Effect/..." of that name, as long as it lasts. Times are
/// those of the match in ms.
class MatchEffects {
public:
    /// Below which object an effect belongs; null when nobody is there.
    using FindPlace = std::function<engine::SceneObject*(const EffectShown&)>;

    explicit MatchEffects(FindPlace findPlace) : findPlace(std::move(findPlace)) {}

    void Apply(const EffectShown& change, uint64_t now);
    /// Lets those go whose time is over.
    void Advance(uint64_t now);
    void Clear();

private:
    struct Effect {
        std::string_view name;
        PlayerIndex player;
        engine::Handle<engine::SceneObject> object;
        uint64_t end;
        bool isFading = false; ///< nothing new comes, and what is there may still go by itself
    };

    const FindPlace findPlace;
    std::vector<Effect> effects;
};

} // namespace drevan
