#include "stage/Material.h"

#include "stage/XmlFile.h"

namespace drevan::stage {

std::unique_ptr<Material> Material::Read(const engine::AssetFile& source)
{
    XmlFile file(source);
    if (!file.Root()) return nullptr;
    auto material = std::make_unique<Material>();
    file.ReadFields(file.Root(), *material);
    return material;
}

} // namespace drevan::stage
