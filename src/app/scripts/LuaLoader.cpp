/*
 * Keeps the opened script packages in a map and answers lookups by turning a script's path into a
 * package name and a file name.
 */
#include "app/scripts/LuaLoader.h"

#include "engine/Files.h"
#include "engine/Text.h"
#include "services/Util.h"

#include <algorithm>

namespace drevan {

void LuaLoader::AddBundle(const std::string& bundleName)
{
    std::string name = engine::ToLower(bundleName);
    const std::string path = Util::DataPath() + name;
    std::optional<std::string> bytes = engine::ReadFile(path);
    if (!bytes) return;
    auto package = engine::AssetPackage::Open(std::move(*bytes), path);
    if (!package) return;

    // ReadFile looks packages up by their bare names, so folder and extension have to go:
    // "lua/lua64/lua_logic.morva3d" becomes "lua_logic" on a 64-bit machine.
    if (name.starts_with(kFolder)) name.erase(0, kFolder.size());
    if (name.ends_with(engine::AssetPackage::kExtension))
        name.resize(name.size() - engine::AssetPackage::kExtension.size());
    packages.insert_or_assign(std::move(name), std::move(package));
}

std::optional<std::string> LuaLoader::ReadFile(const std::string& fileName) const
{
    const size_t slash = fileName.rfind('/');
    std::string package = "lua";
    if (slash != std::string::npos) package += "_" + engine::ToLower(std::string_view(fileName).substr(0, slash));
    std::ranges::replace(package, '/', '_');

    // Without a slash, npos + 1 wraps to 0 and the whole name is kept. Only the package name is in
    // lower case: "View/Main/Panel" is "Panel.lua.bytes" in "lua_view_main".
    std::string asset = fileName.substr(slash + 1);
    if (!asset.ends_with(".lua")) asset += ".lua";
    const auto found = packages.find(package);
    return found == packages.end() ? std::nullopt : found->second->Find(asset + ".bytes");
}

} // namespace drevan
