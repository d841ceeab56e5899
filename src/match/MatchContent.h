#pragma once

#include "animation/AnimationDatabase.h"
#include "animation/HumanoidRig.h"

#include <memory>
#include <string>

namespace drevan {

/// The skeleton and the animations of the players. Read once and shared by all matches of the process.
struct MatchContent {
    HumanoidRig rig;
    AnimationDatabase animations;

    /// Returns null and logs an error if the package is incomplete.
    static std::unique_ptr<const MatchContent> Read(const std::string& packageFile);
};

} // namespace drevan
