#pragma once

#include "bodies/Model.h"

namespace drevan::bodies {

/// The levels of detail of one part, the finest first.
struct ModelLevels {
    Part part;
    std::vector<Model> levels;
};

/// Writes a person as a glTF file, which any 3D program opens: the skeleton at rest, and all levels of the parts below
/// "Position". Logs an error and returns false if that fails.
bool WriteGltf(const std::string& path, const Body& body, const HumanoidRig& rig,
               const std::vector<ModelLevels>& parts);

} // namespace drevan::bodies
