#pragma once

#include "animation/AnimationDatabase.h"
#include "animation/HumanoidRig.h"

#include <optional>
#include <string_view>
#include <vector>

namespace drevan {

namespace engine {
class AssetPackage;
}

/// The asset package that contains the clips and the rig.
struct AnimationPackage {
    static constexpr std::string_view kName = "animations";
    static constexpr std::string_view kClipFolder = "Mobile/Animations/";
    static constexpr std::string_view kRig = "PlayerModel/NodeInfo/strong_Low_New_Info.txt";

    /// Returns all clips. Their names have no folder and no extension.
    static std::vector<AnimationText> ReadClips(const engine::AssetPackage& package);
    /// Returns nothing and logs an error if the rig is missing or invalid.
    static std::optional<HumanoidRig> ReadRig(const engine::AssetPackage& package);
};

} // namespace drevan
