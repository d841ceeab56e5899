#pragma once

#include "engine/Handle.h"
#include "engine/Vector3.h"
#include "stage/effects/Line.h"

#include <array>

namespace drevan {

/// The line of an effect that leads from one player to another.
class LinkLine {
public:
    /// Its lines are called "X_Plan" and "X_Plan2". Without them it leads nowhere.
    explicit LinkLine(engine::SceneObject& effect);

    /// Turns it from where it is to that point, and makes it as long as the way there.
    void LeadTo(engine::Vector3 point);

private:
    void SetLength(float metres);

    engine::Handle<engine::SceneObject> effect;
    std::array<engine::Handle<stage::Line>, 2> lines;
    engine::Handle<engine::SceneObject> sparkRoot; ///< only when it leads to an opponent
    engine::Handle<engine::SceneObject> end;       ///< where it arrives
};

} // namespace drevan
