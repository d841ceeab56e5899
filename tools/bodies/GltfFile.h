#pragma once

#include "bodies/Model.h"

namespace drevan::bodies {

/// The levels of detail of one part, the finest first.
struct ModelLevels {
    Part part;
    std::vector<Model> levels;
};

/// Writes a person as a glTF file, which any 3D program opens. It has the skeleton in its rest pose and a node
/// "Position" that holds the meshes of all parts. Logs an error and returns false if that fails.
bool WriteGltf(const std::string& path, const Body& body, const HumanoidRig& rig,
               const std::vector<ModelLevels>& parts);

} // namespace drevan::bodies
