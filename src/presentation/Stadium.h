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
    /// The shirt ids of the user's side and of the other one, for the colours of the crowd.
    std::array<int32_t, 2> shirts{1, 2};
};

/// Builds and lights the pitch of the match, as GameDefines measures it, with the stadium around it. The centre of the
/// pitch is the origin, its length lies along x. Returns the object "Court_New", which holds everything.
engine::SceneObject& CreateStadium(engine::Scene& scene, const StadiumLook& look = {});

} // namespace drevan
