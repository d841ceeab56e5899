#pragma once

#include <compare>
#include <cstdint>

namespace drevan {

/// An index, usually of a player, with the key by which it is sorted, lowest first. Needs a stable sort.
struct ScoredIndex {
    int64_t Key = 0;
    int32_t Index = 0;

    friend std::weak_ordering operator<=>(const ScoredIndex& a, const ScoredIndex& b) { return a.Key <=> b.Key; }
};

} // namespace drevan
