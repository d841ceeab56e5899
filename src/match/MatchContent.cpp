#include "match/MatchContent.h"

#include "animation/AnimationPackage.h"
#include "animation/AnimationQuery.h"
#include "engine/AssetPackage.h"
#include "math/GameLog.h"

namespace drevan {

namespace {

/// Checks for a standing clip, without or with the ball in the hands. Bodies fall back on it if no other clip fits.
bool CanStand(const AnimationDatabase& animations, std::string_view heldWith)
{
    std::vector<int> found;
    animations.Query(found, StandingQuery(heldWith));
    return !found.empty();
}

} // namespace

std::unique_ptr<const MatchContent> MatchContent::Read(const std::string& packageFile)
{
    const auto package = engine::AssetPackage::Open(packageFile);
    auto rig = package ? AnimationPackage::ReadRig(*package) : std::nullopt;
    if (!rig) return nullptr;
    auto content = std::make_unique<MatchContent>();
    content->rig = std::move(*rig);
    content->animations.Load(AnimationPackage::ReadClips(*package), content->rig);
    for (const char* const held : {"", "right_elbow"}) {
        if (CanStand(content->animations, held)) continue;
        GameLog::Error("{} has no standing clip{}", packageFile, *held ? " with the ball" : "");
        return nullptr;
    }
    return content;
}

} // namespace drevan
