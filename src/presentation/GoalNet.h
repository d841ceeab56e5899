#pragma once

#include "engine/Vector3.h"

#include <vector>

namespace drevan {

namespace engine {
class SceneObject;
}

/// The net of a goal, which gives way to the ball.
class GoalNet {
public:
    explicit GoalNet(engine::SceneObject& net);

    /// Pulls the net out to the ball, most of all near the ball. The frame and the ground hold the net's edges.
    void Deform(engine::Vector3 ball);
    /// Lets the net hang as before.
    void Rest();

private:
    engine::SceneObject& net;
    std::vector<engine::Vector3> rest; ///< places of the vertices while the net hangs still
    bool isDeformed = false;
};

} // namespace drevan
