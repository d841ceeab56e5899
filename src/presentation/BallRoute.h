#pragma once

#include "engine/Asset.h"
#include "presentation/MatchFacts.h"
#include "stage/Material.h"

#include <functional>

namespace drevan {

namespace engine {
class SceneObject;
}
namespace stage {
class Line;
}

/// The line on the pitch from the user's player to the one who gets his pass, or to the opponent whom he presses.
class BallRoute {
public:
    explicit BallRoute(engine::SceneObject& parent);

    /// For each picture. The body of somebody is null when he can't be seen.
    void Put2D(const MatchFacts& facts, const std::function<const engine::SceneObject*(PlayerIndex)>& bodyOf,
               float seconds);
    void Hide2D();

private:
    void Begin(const MatchFacts& facts);
    /// From one to the other, high enough for a ball that flies over all others.
    void BuildArc(engine::Vector3 from, engine::Vector3 to);

    stage::Line& routeLine;
    const engine::Asset<stage::Material> doubleLine, dotLine; ///< for passes, and for whom he presses
    PlayerIndex fromPlayer = kNobody, toPlayer = kNobody;
    PlayerAction actionKind = PlayerAction::None;
    float rest = 0; ///< seconds for which it stays
};

} // namespace drevan
