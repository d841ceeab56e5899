#pragma once

#include "engine/Component.h"
#include "engine/Subsystem.h"
#include "engine/Vector3.h"
#include "stage/View.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <vector>

namespace drevan::engine {
class Engine;
}

namespace drevan::stage {

/// A box around an object that rays can hit. Where the first camera shows it and no widget lies in front of it, touches
/// and the mouse reach the object's TouchHandlers.
class Box : public engine::Component {
public:
    engine::Vector3 centre; ///< in the object's local coordinates, like the size
    engine::Vector3 size{1, 1, 1};

    /// Returns the distance to the box along the ray, as a multiple of the length of `ray.direction`, or nothing if the
    /// ray misses the box.
    std::optional<float> Intersect(const Ray& ray) const;

    static void Describe(auto& fields) { fields.Field("centre", &Box::centre).Field("size", &Box::size); }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

/// Keeps all enabled boxes.
class Boxes : public engine::Subsystem {
public:
    explicit Boxes(engine::Engine&) {}

    struct Hit {
        Box* box;
        engine::Vector3 position;
    };
    /// Returns the nearest box that a ray hits within the given length.
    std::optional<Hit> Cast(Ray ray, float length = std::numeric_limits<float>::infinity(),
                            uint32_t layers = ~0u) const;

private:
    friend class Box;
    std::vector<Box*> all;
};

} // namespace drevan::stage
