#include "Pack.h"

#include "engine/AssetPackage.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"
#include "engine/Text.h"

#include <algorithm>
#include <set>

namespace drevan {

namespace {

namespace fs = std::filesystem;

/// Returns the package of a script. "a/b/c.lua" is in "lua_a_b" as "c.lua.bytes", a script without a folder in "lua".
std::string PackageOf(const fs::path& script)
{
    std::string name = "lua";
    for (const fs::path& folder : script.parent_path())
        name += "_" + engine::ToLower(folder.string());
    return engine::AssetPackage::FileName(name);
}

bool PackScripts(Packing& packing)
{
    const fs::path sources = packing.content / "scripts";
    std::set<fs::path> scripts; // sorted, so that the packages are always the same
    if (fs::exists(sources))
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(sources))
            if (entry.path().extension() == ".lua") scripts.insert(entry.path().lexically_relative(sources));

    std::map<std::string, engine::PackageWriter> packages;
    for (const fs::path& script : scripts) {
        std::optional<std::string> source = engine::ReadFile(sources / script);
        if (!source) {
            engine::Log::Error("{} can't be read", script.string());
            return false;
        }
        packages[PackageOf(script)].Add(script.filename().string() + ".bytes", std::move(*source));
    }

    const fs::path folder = packing.output / "lua" / "lua64";
    return std::ranges::all_of(packages,
                               [&](const auto& package) { return package.second.Save(folder / package.first); });
}

const ContentKind scripts("scripts", PackScripts);

} // namespace

} // namespace drevan
