#include "Pack.h"

#include "engine/PackageWriter.h"

namespace drevan {

namespace {

/// The table "chinese.csv" has all languages side by side. The XML files beside it translate the texts in prefabs and
/// tables.
const ContentKind texts("texts", [](Packing& packing) {
    engine::PackageWriter package;
    bool isGood = true;
    for (const std::filesystem::path& file : FilesIn(packing.content / "texts"))
        isGood &= AddFile(package, file.filename().string(), file);
    return isGood && packing.SavePackage("localization", package);
});

} // namespace

} // namespace drevan
