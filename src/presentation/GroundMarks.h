#pragma once

#include "presentation/MatchFacts.h"

#include <functional>

namespace drevan {

namespace engine {
class SceneObject;
}

/// What lies on the grass for the user: a ring under his player and one under whom he would get now, where he aims at a
/// restart, and how far his kick is charged.
class GroundMarks {
public:
    explicit GroundMarks(engine::SceneObject& parent);

    /// The body of somebody is null when he can't be seen.
    void Show(const MatchFacts& facts, const std::function<const engine::SceneObject*(PlayerIndex)>& bodyOf,
              const engine::SceneObject& ball);
    void Hide();

private:
    engine::SceneObject &ring, &nextRing, &arrow, &bar, &filled;
};

} // namespace drevan
