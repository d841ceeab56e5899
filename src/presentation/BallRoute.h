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

/// The line on the pitch from the user's player to the receiver of his pass, or to the opponent whom he presses.
class BallRoute {
public:
    explicit BallRoute(engine::SceneObject& parent);

    /// Updates the line; to be called in each frame. `bodyOf` returns null for a player who can't be seen.
    void Put2D(const MatchFacts& facts, const std::function<const engine::SceneObject*(PlayerIndex)>& bodyOf,
               float seconds);
    void Hide2D();

private:
    void Begin(const MatchFacts& facts);
    /// Shapes the line as an arc, for passes that fly over other players.
    void BuildArc(engine::Vector3 from, engine::Vector3 to);

    stage::Line& routeLine;
    const engine::Asset<stage::Material> doubleLine, dotLine; ///< for passes and for pressing
    PlayerIndex fromPlayer = kNobody, toPlayer = kNobody;
    PlayerAction actionKind = PlayerAction::None;
    float secondsLeft = 0; ///< how long the line stays after the kick
};

} // namespace drevan
