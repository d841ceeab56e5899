#include "match/DemoMatch.h"

#include <benchmark/benchmark.h>

using namespace drevan;

/// The decisions of all players in one tick, in the middle of a match.
static void MindsDecide(benchmark::State& state)
{
    DemoMatch demo;
    demo.Run(2000);
    ActionCandidateList list;
    for (auto _ : state) {
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
            list.clear();
            demo.Player(i).Think(list);
        }
    }
}
BENCHMARK(MindsDecide);

static void MindsCapturePerception(benchmark::State& state)
{
    DemoMatch demo;
    demo.Run(2000);
    for (auto _ : state)
        demo.match->CapturePerception();
}
BENCHMARK(MindsCapturePerception);
