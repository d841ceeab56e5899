#pragma once

#include "animation/AnimationDatabase.h"
#include "animation/HumanoidRig.h"

#include <memory>
#include <string>

namespace drevan {

/// What bodies need to move: read once, shared by all matches of a process.
struct MatchContent {
    HumanoidRig rig;
    AnimationDatabase animations;

    /// Null, with an error line, when the package isn't whole.
    static std::unique_ptr<const MatchContent> Read(const std::string& packageFile);
};

} // namespace drevan
