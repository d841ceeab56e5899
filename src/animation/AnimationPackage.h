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

/// The asset package in which the clips and the rig come.
struct AnimationPackage {
    static constexpr std::string_view kName = "animations";
    static constexpr std::string_view kClipFolder = "Mobile/Animations/";
    static constexpr std::string_view kRig = "PlayerModel/NodeInfo/strong_Low_New_Info.txt";

    /// The clips by their names without folder and extension.
    static std::vector<AnimationText> ReadClips(const engine::AssetPackage& package);
    /// Nothing, with an error line, when the package has no sound rig.
    static std::optional<HumanoidRig> ReadRig(const engine::AssetPackage& package);
};

} // namespace drevan
