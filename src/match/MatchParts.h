#pragma once

namespace drevan {

class AnimationDatabase;
class HumanoidRig;
class MatchData;

/// What a match is played with; all of it outlives the match.
struct MatchParts {
    MatchData& data;
    const AnimationDatabase& animations;
    const HumanoidRig& rig;
};

} // namespace drevan
