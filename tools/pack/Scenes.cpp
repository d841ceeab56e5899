#include "Pack.h"

#include "engine/PackageWriter.h"
#include "engine/Text.h"

namespace drevan {

namespace {

/// Packs each folder in content/scenes into an asset package with the folder's name.
const ContentKind scenes("scenes", [](Packing& packing) {
    bool isGood = true;
    for (const std::filesystem::path& folder : FilesIn(packing.content / "scenes")) {
        engine::PackageWriter package;
        for (const std::filesystem::path& file : FilesIn(folder))
            isGood &= AddAsset(package, "", file);
        if (folder.filename() == "SceneFirstMatchPrefab")
            isGood &= AddTutorials(package, packing.content / "tutorials");
        isGood &= packing.SavePackage(engine::ToLower(folder.filename().string()), package);
    }
    return isGood;
});

} // namespace

} // namespace drevan
