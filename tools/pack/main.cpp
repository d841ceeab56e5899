#include "Pack.h"

#include "engine/AssetPackage.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"

namespace drevan {

namespace {
std::map<std::string, ContentKind::Pack>& Kinds()
{
    static std::map<std::string, ContentKind::Pack> kinds;
    return kinds;
}
} // namespace

ContentKind::ContentKind(const char* name, Pack pack) { Kinds()[name] = pack; }

bool Packing::SavePackage(const std::string& name, const engine::PackageWriter& package,
                          std::vector<std::string> dependencies)
{
    const std::string file = engine::AssetPackage::FileName(name);
    manifest.Add(file, std::move(dependencies));
    return package.Save(output / file);
}

} // namespace drevan

/// Turns the sources of the game's content into the files that the game loads.
int main(int count, char** arguments)
{
    using namespace drevan;
    if (count != 3) {
        engine::Log::Error("usage: pack <content folder> <game folder>");
        return 2;
    }
    const std::filesystem::path game = arguments[2];
    Packing packing{arguments[1], game / "scripts" / "quorvel", game / "resources", {}};
    std::filesystem::remove_all(packing.resources); // what has no source any more would still be found
    bool good = true;
    for (const auto& [name, pack] : Kinds()) {
        if (pack(packing)) continue;
        engine::Log::Error("The {} can't be packed", name);
        good = false;
    }
    engine::PackageWriter manifest;
    packing.manifest.Write(manifest);
    return good && manifest.Save(packing.output / engine::PackageManifest::kPackageName) ? 0 : 1;
}
