#pragma once

#include "engine/Vector3.h"
#include "match/Words.h"

#include <functional>
#include <optional>

namespace drevan {

namespace engine {
class SceneObject;
}
class Match;

/// What lies on the grass for the user: a ring under his player and one under whom he would get now, where he aims at a
/// restart, and how far his kick is charged.
class GroundMarks {
public:
    explicit GroundMarks(engine::SceneObject& parent);

    /// At a hand-over.
    void Take(Match& match);
    PlayerIndex Player() const { return player; }
    const std::optional<engine::Vector3>& Aim() const { return aim; }

    /// The body of somebody is null when he can't be seen.
    void Show(const std::function<const engine::SceneObject*(PlayerIndex)>& bodyOf, const engine::SceneObject& ball);
    void Hide();

private:
    engine::SceneObject &ring, &nextRing, &arrow, &bar, &filled;

    PlayerIndex player = kNobody, next = kNobody;
    std::optional<engine::Vector3> aim;
    float charge = -1; ///< up to 1; below 0 for none
};

} // namespace drevan
