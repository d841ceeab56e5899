#include "match/MatchContent.h"

#include "animation/AnimationPackage.h"
#include "engine/AssetPackage.h"

namespace drevan {

std::unique_ptr<const MatchContent> MatchContent::Read(const std::string& packageFile)
{
    const auto package = engine::AssetPackage::Open(packageFile);
    auto rig = package ? AnimationPackage::ReadRig(*package) : std::nullopt;
    if (!rig) return nullptr;
    auto content = std::make_unique<MatchContent>();
    content->rig = std::move(*rig);
    content->animations.Load(AnimationPackage::ReadClips(*package), content->rig);
    return content;
}

} // namespace drevan
