#pragma once

#include "engine/Handle.h"
#include "engine/Vector3.h"
#include "stage/effects/Line.h"

#include <array>

namespace drevan {

/// The line of an effect that leads from one player to another.
class LinkLine {
public:
    /// Finds the lines "X_Plan" and "X_Plan2" of the effect. Without them, LeadTo only turns the effect.
    explicit LinkLine(engine::SceneObject& effect);

    /// Turns the effect towards the point, and stretches its lines to there.
    void LeadTo(engine::Vector3 point);

private:
    void SetLength(float metres);

    engine::Handle<engine::SceneObject> effect;
    std::array<engine::Handle<stage::Line>, 2> lines;
    engine::Handle<engine::SceneObject> sparkRoot; ///< null if the line leads to a team-mate
    engine::Handle<engine::SceneObject> end;       ///< the effect at the line's end
};

} // namespace drevan
