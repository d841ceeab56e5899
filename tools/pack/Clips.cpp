#include "Pack.h"

#include "animation/AnimationPackage.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/PackageWriter.h"

#include <set>

namespace drevan {

namespace {

namespace fs = std::filesystem;

bool PackClips(Packing& packing)
{
    std::map<std::string, fs::path> assets; // in order, so that the package is always the same
    for (const fs::directory_entry& entry : fs::directory_iterator(packing.content / "clips" / "set"))
        assets[std::string(AnimationPackage::kClipFolder) + entry.path().filename().string()] = entry.path();
    assets[std::string(AnimationPackage::kRig)] = packing.content / "clips" / "rig.txt";

    engine::PackageWriter package;
    for (const auto& [name, file] : assets) {
        std::optional<std::string> text = engine::ReadFile(file);
        if (!text) {
            engine::Log::Error("{} can't be read", file.string());
            return false;
        }
        package.Add(name, std::move(*text));
    }
    return packing.SavePackage(std::string(AnimationPackage::kName), package);
}

const ContentKind clips("clips", PackClips);

} // namespace

} // namespace drevan
