#pragma once

#include "bodies/Surface.h"

namespace drevan::bodies {

/// The parts with materials of their own.
enum class Part { Skin, Kit, Head };
inline constexpr std::string_view kPartNames[] = {"body", "shirt", "head"};

/// One part at one level of detail, ready for a file.
struct Model {
    struct Vertex {
        Vec position, normal;
        float u, v;  ///< position in the part's picture, from the top left
        float shade; ///< brightness; lower where other parts are near
        std::array<uint8_t, 4> joints;
        std::array<float, 4> weights;
    };
    std::vector<Vertex> vertices;
    std::vector<std::array<uint32_t, 3>> triangles;
};

/// Level 0 is the finest.
Model MakeModel(const Body& body, const Surface& surface, Part part, int level);

} // namespace drevan::bodies
