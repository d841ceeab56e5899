#pragma once

#include <compare>
#include <cstdint>

namespace drevan {

/// The number of something, as a rule of a player, and the key by which it is sorted, lowest first; sort stably.
struct ScoredIndex {
    int64_t Key = 0;
    int32_t Index = 0;

    friend std::weak_ordering operator<=>(const ScoredIndex& a, const ScoredIndex& b) { return a.Key <=> b.Key; }
};

} // namespace drevan
