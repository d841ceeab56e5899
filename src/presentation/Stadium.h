#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace drevan::engine {
class Scene;
class SceneObject;
} // namespace drevan::engine

namespace drevan {

struct StadiumLook {
    std::string weather = "Day"; ///< or "Cloudy", "Night"
    std::string grass = "grass1";
    std::array<int32_t, 2> shirts{1, 2}; ///< of the user's side and of the other one, in whose colours people come
};

/// Builds the pitch of the match, as GameDefines measures it, with all that stands around it, and lights it. The middle
/// lies at the origin, the length along x. Returns the object "Court_New", which holds all of it.
engine::SceneObject& CreateStadium(engine::Scene& scene, const StadiumLook& look = {});

} // namespace drevan
