#pragma once

#include "engine/Vector3.h"

#include <optional>

namespace drevan {

namespace stage {
class Camera;
}

/// The plain view of a match: from the stand at one touch line, moving along with the play.
class TouchLineCamera {
public:
    explicit TouchLineCamera(stage::Camera& camera) : camera(camera) {}

    /// Follows the ball, and looks as wide as it takes to see the player, too. All may be shown so many times larger.
    void Follow(engine::Vector3 ball, std::optional<engine::Vector3> player, float seconds, float size = 1);
    /// The play goes on elsewhere: with the next call it is there at once.
    void Reset() { isThere = false; }

private:
    stage::Camera& camera;
    bool isThere = false;
    engine::Vector3 followed; ///< goes after the play smoothly
    engine::Vector3 place;
};

} // namespace drevan
