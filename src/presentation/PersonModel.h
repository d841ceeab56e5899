#pragma once

#include "engine/Colour.h"
#include "engine/Vector3.h"

#include <string>

namespace drevan {

namespace engine {
class SceneObject;
}
class SHumanoidInfo;

/// How somebody on the pitch looks.
struct PersonLook {
    bool isKeeper = false;
    std::string shirt{};
    // On his back; officials have neither.
    std::string name{}, number{};
    engine::Colour letters{};
    int head = 1;
    engine::Colour skin{0.82f, 0.63f, 0.46f};
    engine::Vector3 scale{1, 1, 1};
};

/// Puts a dressed model into the scene, with all that moves its bones.
SHumanoidInfo& CreatePersonModel(engine::SceneObject& parent, const std::string& name, const PersonLook& look);

} // namespace drevan
