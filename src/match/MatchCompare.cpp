// Compares and hashes matches, field by field. In a file of its own because it's slow to compile.

#include "data/MatchData.h"
#include "match/Match.h"
#include "match/StateWalk.h"

namespace drevan {

namespace {

// The part of each object that a rollback restores
template <class S>
const S& StateOf(const Rollback<S>& object)
{
    return object.State();
}
const PlayerMatchCounters& StateOf(const PlayerData& data) { return data; }
const TeamDataLists& StateOf(const TeamData& data) { return data; }

} // namespace

uint64_t Match::CheckValue() const
{
    walk::Digest digest;
    ForEachState([&](std::string_view, const auto& object) { digest(StateOf(object)); }, *this);
    return digest.value;
}

std::string Match::Difference(const Match& other) const
{
    std::string result;
    int player = -1;
    ForEachState(
        [&](std::string_view name, const auto& a, const auto& b) {
            if (name == "player") ++player;
            if (!result.empty()) return;
            result = walk::Difference(StateOf(a), StateOf(b));
            if (!result.empty()) result = std::string(name) + (player < 0 ? "" : " " + std::to_string(player)) + result;
        },
        *this, other);
    return result;
}

} // namespace drevan
