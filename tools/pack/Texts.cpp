#include "Pack.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"

namespace drevan {

namespace {

/// All languages stand side by side in one table; the game reads it from the package "localization".
const ContentKind texts("texts", [](Packing& packing) {
    const std::filesystem::path file = packing.content / "texts" / "chinese.csv";
    std::optional<std::string> table = engine::ReadFile(file);
    if (!table) {
        engine::Log::Error("{} can't be read", file.string());
        return false;
    }
    engine::PackageWriter package;
    package.Add("chinese.csv", std::move(*table));
    return packing.SavePackage("localization", package);
});

} // namespace

} // namespace drevan
