#pragma once

#include "engine/Subsystem.h"
#include "stage/Material.h"
#include "stage/Mesh.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace drevan {

namespace engine {
class Engine;
}

/// The materials and meshes that several people on the pitch have in common. Each is made only once, so that they are
/// drawn together, and kept as long as anything shows it.
class SharedLooks : public engine::Subsystem {
public:
    explicit SharedLooks(engine::Engine&) {}

    using Material = engine::Asset<stage::Material>;
    /// Returns the material that was made for the key, or makes it.
    Material Get(const std::string& key, const std::function<Material()>& make);

    using Mesh = engine::Asset<stage::Mesh>;
    /// Returns a mesh that merges the given ones.
    Mesh Merge(std::vector<Mesh> parts);

private:
    std::map<std::string, Material> materials;
    struct Merged {
        std::vector<Mesh> parts;
        Mesh mesh;
    };
    std::vector<Merged> merged;
};

} // namespace drevan
