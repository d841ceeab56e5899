#pragma once

#include "data/DemoScripts.h"
#include "match/Match.h"

#include <functional>

namespace drevan {

namespace engine {
class PackageWriter;
}

/// The rig and animations for all matches of a test program.
const MatchContent& DemoContent();

/// A real match of the two demonstration squads, in which tests can put the ball and players anywhere.
class DemoMatch : public DemoScripts {
public:
    DemoMatch();
    ~DemoMatch();

    /// The package with the ability files, which each match reads.
    engine::PackageWriter& AbilityFiles();

    /// Creates another match, with its own squads. `define` is its row in MatchDefine.
    std::unique_ptr<Match> MakeMatch(
        const std::function<void(MatchConstants&)>& change = [](MatchConstants&) {}, int32_t define = 1);
    /// Returns a fresh copy of a demonstration squad, "Home" or "Away".
    std::shared_ptr<TeamData> Squad(const std::string& which);

    static void Run(Match& match, int ticks);
    void Run(int ticks) { Run(*match, ticks); }

    MatchPlayer& Player(PlayerIndex index) { return *match->PlayerByIndex(index); }
    /// Gives write access to the state of the match, or of a player, team or other part of it.
    template <class Object>
    static auto& State(Object& object)
    {
        return StateAccess::Of(object);
    }
    /// Places a player. He keeps the given velocity until something else moves him.
    void PlacePlayer(PlayerIndex index, IntVector3 position, IntVector3 velocity = {});
    void PlaceBall(IntVector3 position, IntVector3 velocity = {});

private:
    std::vector<std::unique_ptr<MatchData>> datas;

public:
    std::unique_ptr<Match> match;
};

} // namespace drevan
