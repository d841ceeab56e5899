/*
 * Pulls the clip texts and the rig's text out of an opened asset package, choosing clips by their
 * folder prefix alone.
 */
#include "animation/AnimationPackage.h"

#include "engine/AssetPackage.h"
#include "math/GameLog.h"

namespace drevan {

std::vector<AnimationText> AnimationPackage::ReadClips(const engine::AssetPackage& package)
{
    std::vector<AnimationText> clips;
    for (const std::string_view asset : package.Names()) {
        if (!asset.starts_with(kClipFolder)) continue;
        const std::string_view file = asset.substr(kClipFolder.size());
        // The name is cut at the last dot: "run.a.txt" becomes "run.a". Without a dot, rfind gives
        // npos and the whole name stays.
        if (auto text = package.Find(asset))
            clips.push_back({std::string(file.substr(0, file.rfind('.'))), std::move(*text)});
    }
    return clips;
}

std::optional<HumanoidRig> AnimationPackage::ReadRig(const engine::AssetPackage& package)
{
    if (const auto text = package.Find(kRig)) return HumanoidRig::Parse(*text);
    GameLog::Error("The rig file {} is missing", kRig);
    return {};
}

} // namespace drevan
