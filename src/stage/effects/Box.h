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

/// The room that an object takes for rays. A finger or the mouse touches it where no screen lies before it, as the
/// first camera sees it, and the object's TouchHandlers hear of it.
class Box : public engine::Component {
public:
    engine::Vector3 centre; ///< measured from the object, as the size is
    engine::Vector3 size{1, 1, 1};

    /// How far along the ray the box begins, in lengths of its way; nothing when the ray misses it.
    std::optional<float> Meet(const Ray& ray) const;

    static void Describe(auto& fields) { fields.Field("centre", &Box::centre).Field("size", &Box::size); }

protected:
    void OnEnable() override;
    void OnDisable() override;
};

/// All boxes that are there.
class Boxes : public engine::Subsystem {
public:
    explicit Boxes(engine::Engine&) {}

    struct Hit {
        Box* box;
        engine::Vector3 place;
    };
    /// The first box that a ray meets within its length.
    std::optional<Hit> Cast(Ray ray, float length = std::numeric_limits<float>::infinity(),
                            uint32_t layers = ~0u) const;

private:
    friend class Box;
    std::vector<Box*> all;
};

} // namespace drevan::stage
