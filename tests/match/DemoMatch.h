#pragma once

#include "data/DemoScripts.h"
#include "match/Match.h"

#include <functional>

namespace drevan {

namespace engine {
class PackageWriter;
}
struct MatchContent;

/// What all matches of a test program are played with.
const MatchContent& DemoContent();

/// A real match of the two demonstration squads, in which anybody can be put anywhere.
class DemoMatch : public DemoScripts {
public:
    DemoMatch();
    ~DemoMatch();

    /// The ability files, from which each match reads what its players can do.
    engine::PackageWriter& AbilityFiles();

    /// Another one, with squads of its own.
    std::unique_ptr<Match> MakeMatch(
        const std::function<void(MatchConstants&)>& change = [](MatchConstants&) {}, int32_t define = 1);
    std::shared_ptr<TeamData> Squad(const std::string& which);

    static void Run(Match& match, int ticks);
    void Run(int ticks) { Run(*match, ticks); }

    MatchPlayer& Player(PlayerIndex index) { return *match->PlayerByIndex(index); }
    template <class Object>
    static auto& State(Object& object)
    {
        return StateAccess::Of(object);
    }
    /// Puts a player there; he goes on with that velocity as long as nothing else moves him.
    void Pose(PlayerIndex index, IntVector3 position, IntVector3 velocity = {});
    void PoseBall(IntVector3 position, IntVector3 velocity = {});

private:
    std::vector<std::unique_ptr<MatchData>> datas;

public:
    std::unique_ptr<Match> match;
};

} // namespace drevan
