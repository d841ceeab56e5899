/*
 * Loads a material from XML through the fields it describes and changes its named values.
 */
#include "stage/Material.h"

#include "stage/XmlFile.h"

#include <algorithm>
#include <filesystem>

namespace drevan::stage {

const Material Material::kPlain("Flat");

std::unique_ptr<Material> Material::Read(const engine::AssetFile& source)
{
    XmlFile file(source);
    if (!file.Root()) return nullptr;
    auto material = std::make_unique<Material>();
    file.ReadFields(file.Root(), *material);
    // Describe has no such field, so the name comes from the path: "ui/Ball.xml" gives "Ball".
    material->name = std::filesystem::path(source.name).stem().string();
    return material;
}

void Material::Set(std::string_view name, std::vector<float> is)
{
    // Replaces the first entry of that name, which Shader::Apply finds too.
    const auto value = std::ranges::find(values, name, &Value::name);
    if (value == values.end())
        values.push_back({std::string(name), std::move(is)});
    else
        value->is = std::move(is);
}

} // namespace drevan::stage
