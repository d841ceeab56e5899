#pragma once

namespace drevan {

class AnimationDatabase;
class HumanoidRig;
class MatchData;

/// The data that a match works with. All of it has to outlive the match.
struct MatchParts {
    MatchData& data;
    const AnimationDatabase& animations;
    const HumanoidRig& rig;
};

} // namespace drevan
