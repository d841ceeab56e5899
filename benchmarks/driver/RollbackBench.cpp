/*
 * Times a snapshot of a match and a rollback with replay. Client plays a lockstep match up to a
 * simulated time of 9000, where each Step adds inputs, reconciles and then predicts three ticks
 * ahead.
 */
#include "driver/Lockstep.h"
#include "engine/Allocations.h"
#include "match/DemoMatch.h"

#include <benchmark/benchmark.h>

using namespace drevan;

namespace {

/// A client of an online match, in the middle of play.
struct Client : DemoMatch {
    Client()
    {
        match = MakeMatch([](MatchConstants& constants) { constants.isLockstep = true; });
        match->AttachUserInputs();
        // The lockstep is bound to the match object, so it is created only after MakeMatch has
        // replaced that.
        lockstep.emplace(*match);
        lockstep->Begin({true, true});
        while (match->SimTime() < 9000)
            Step({});
    }
    void Step(const Lockstep::Inputs& inputs)
    {
        lockstep->Add(inputs);
        lockstep->Reconcile();
        Predict();
    }
    void Predict()
    {
        for (int i = 0; i < 3; ++i)
            lockstep->RunTick();
    }

    std::optional<Lockstep> lockstep;
};

void Snapshot(benchmark::State& state)
{
    Client client;
    for (auto _ : state) {
        client.match->TakeSnap();
        client.match->DiscardSnap(true);
    }
}
BENCHMARK(Snapshot);

/// Rolls back three predicted steps, of which the first was wrong, and simulates them again.
void RollBackAndReplay(benchmark::State& state)
{
    Client client;
    Lockstep::Inputs inputs;
    size_t inSecondHalf = 0; // allocations; by then all buffers have their final size
    for (int round = 0; auto _ : state) {
        state.PauseTiming();
        // Messages and check values pile up as the simulation goes on, so they are taken out off
        // the clock.
        client.match->outbox.Take(client.match->ConfirmedOutboxMark(), [](const auto&) {});
        while (client.lockstep->TakeCheckValue()) {
        }
        for (int i = 0; i < 3; ++i)
            client.Predict();
        // Flips sprint in each round, so the inputs added below differ from those of the round
        // before.
        inputs[0].buttons ^= 1u << e_ButtonFunction_Sprint;
        for (int i = 0; i < 3; ++i)
            client.lockstep->Add(inputs);
        const size_t before = allocations;
        state.ResumeTiming();
        client.lockstep->Reconcile();
        for (int i = 0; i < 3; ++i)
            client.Predict();
        // Counts rounds 101 to 200, which relies on the fixed 200 iterations below.
        if (++round > 100) inSecondHalf += allocations - before;
    }
    state.counters["allocations"] = static_cast<double>(inSecondHalf);
}
BENCHMARK(RollBackAndReplay)->Unit(benchmark::kMillisecond)->Iterations(200);

} // namespace
