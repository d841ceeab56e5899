#pragma once

#include "math/SFix.h"

#include <compare>

namespace drevan {

class MatchPlayer;

/// A player and how dangerous he is. The most dangerous players sort first; equal scores need a stable sort.
struct ScoredPlayer {
    MatchPlayer* Player = nullptr;
    SFix Score;

    friend std::weak_ordering operator<=>(const ScoredPlayer& a, const ScoredPlayer& b) { return b.Score <=> a.Score; }
};

} // namespace drevan
