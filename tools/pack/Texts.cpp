#include "Pack.h"

#include "engine/PackageWriter.h"

namespace drevan {

namespace {

/// All languages stand side by side in the table "chinese.csv". XML files beside it hold the texts inside UI packages.
const ContentKind texts("texts", [](Packing& packing) {
    engine::PackageWriter package;
    bool isGood = true;
    for (const std::filesystem::path& file : FilesIn(packing.content / "texts"))
        isGood &= AddFile(package, file.filename().string(), file);
    return isGood && packing.SavePackage("localization", package);
});

} // namespace

} // namespace drevan
