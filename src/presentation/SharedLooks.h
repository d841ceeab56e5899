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

/// What people on the pitch look like in the same way. Each such look is made once, so that they are drawn together,
/// and kept as long as somebody shows it.
class SharedLooks : public engine::Subsystem {
public:
    explicit SharedLooks(engine::Engine&) {}

    using Material = engine::Asset<stage::Material>;
    /// The material that was made for that key, or else a new one.
    Material Get(const std::string& key, const std::function<Material()>& make);

    using Mesh = engine::Asset<stage::Mesh>;
    /// These meshes as one.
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
