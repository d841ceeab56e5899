#include "Pack.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"

#include <set>

namespace drevan {

namespace {

/// All languages stand side by side in the table "chinese.csv". XML files beside it hold the texts inside UI packages.
const ContentKind texts("texts", [](Packing& packing) {
    std::set<std::filesystem::path> files; // in order, so that the package is always the same
    for (const auto& entry : std::filesystem::directory_iterator(packing.content / "texts"))
        files.insert(entry.path());
    engine::PackageWriter package;
    for (const std::filesystem::path& file : files) {
        std::optional<std::string> bytes = engine::ReadFile(file);
        if (!bytes) {
            engine::Log::Error("{} can't be read", file.string());
            return false;
        }
        package.Add(file.filename().string(), std::move(*bytes));
    }
    return packing.SavePackage("localization", package);
});

} // namespace

} // namespace drevan
