#pragma once

#include "bodies/Model.h"

namespace drevan::bodies {

/// The levels of one part, the finest first.
struct ModelLevels {
    Part part;
    std::vector<Model> levels;
};

/// Writes a person as a glTF file that any 3D program opens: the skeleton at rest, and the parts below "Position" at
/// all their levels. False, with an error line, when that fails.
bool WriteGltf(const std::string& path, const Body& body, const HumanoidRig& rig,
               const std::vector<ModelLevels>& parts);

} // namespace drevan::bodies
