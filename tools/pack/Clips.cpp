/*
 * Packs the rig and the animation clips into one package, under the names that AnimationPackage
 * defines.
 */
#include "Pack.h"

#include "animation/AnimationPackage.h"
#include "engine/PackageWriter.h"

namespace drevan {

namespace {

namespace fs = std::filesystem;

bool PackClips(Packing& packing)
{
    engine::PackageWriter package;
    // `&=` still calls AddFile after a failure, so the remaining clips are tried too, but the
    // package is saved just if all were added.
    bool isGood = AddFile(package, std::string(AnimationPackage::kRig), packing.content / "clips" / "rig.txt");
    for (const fs::path& file : FilesIn(packing.content / "clips" / "set"))
        isGood &= AddFile(package, std::string(AnimationPackage::kClipFolder) + file.filename().string(), file);
    return isGood && packing.SavePackage(std::string(AnimationPackage::kName), package);
}

const ContentKind clips("clips", PackClips);

} // namespace

} // namespace drevan
