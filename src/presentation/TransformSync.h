#pragma once

#include "engine/Transform.h"

#include <string>

namespace drevan {

struct SQuaternion;
struct SVector3;

/// Copies the place and rotation of a simulated object to the object that shows it.
class TransformSync {
public:
    TransformSync(engine::Transform& transform, std::string name) : transform(&transform), name(std::move(name)) {}

    void Apply(const SVector3& position, const SQuaternion& rotation) const;
    engine::Vector3 EnginePosition() const { return transform->Position(); }
    const std::string& Name() const { return name; }

private:
    engine::Transform* transform;
    std::string name;
};

} // namespace drevan
