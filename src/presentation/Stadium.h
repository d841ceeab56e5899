#pragma once

#include <string>

namespace drevan::engine {
class Scene;
class SceneObject;
} // namespace drevan::engine

namespace drevan {

/// Builds the pitch of the match, as GameDefines measures it, with all that stands around it, and lights it. The middle
/// lies at the origin, the length along x. Weathers are "Day", "Cloudy", "Dusk", "Rain" and "Night". Returns the object
/// "Court_New", which holds all of it.
engine::SceneObject& CreateStadium(engine::Scene& scene, const std::string& weather = "Day");

} // namespace drevan
