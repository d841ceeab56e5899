#include "match/DemoMatch.h"

#include <benchmark/benchmark.h>

using namespace drevan;

namespace {

/// A match in open play, with both sides in formation around the ball.
struct OpenPlay : DemoMatch {
    OpenPlay()
    {
        State(*match).isBallInPlay = true;
        PlaceBall({100000, 50000, 0});
        for (int32_t side : {0, 1}) {
            for (MatchPlayer* player : match->TeamAt(side).Players())
                PlacePlayer(player->GetPlayerIndex(), match->TeamAt(side).GetTeamAi().FormationTarget(*player, false));
        }
        match->CapturePerception();
    }
};

} // namespace

/// One tick of a side, on average over a second.
static void TeamStep(benchmark::State& state)
{
    OpenPlay play;
    for (auto _ : state) {
        play.match->TeamAt(0).Tick();
        OpenPlay::State(*play.match).simTime += 10;
    }
}
BENCHMARK(TeamStep);

/// Reassigning the formation slots, which only some ticks do, for a side that is out of order.
static void TeamReassignSlots(benchmark::State& state)
{
    OpenPlay play;
    for (PlayerIndex i = 1; i < 11; ++i)
        play.PlacePlayer(i, {i * 37 % 11 * 50000 - 250000, i * 53 % 11 * 50000 - 250000, 0});
    for (auto _ : state)
        play.match->TeamAt(0).GetTeamAi().ReassignSlots();
}
BENCHMARK(TeamReassignSlots);

static void TeamAssignMarkers(benchmark::State& state)
{
    OpenPlay play;
    for (auto _ : state)
        play.match->TeamAt(0).GetTeamAi().AssignMarkers();
}
BENCHMARK(TeamAssignMarkers);
