#include "match/Drill.h"

#include <benchmark/benchmark.h>

using namespace drevan;
using enum PlayerAction;

namespace {

/// One tick of a player who runs on in the same clip.
void BodyTick(benchmark::State& state)
{
    Drill drill;
    drill.Fall(0); // just runs
    SHumanoid& body = drill.Player(Drill::kFirst).Body();
    const SFix playPosition = body.CurrentPlan().timeMs;
    Drill::State(*drill.match).simTime = 100010; // no decision is due
    for (auto _ : state) {
        Drill::State(body).plan.timeMs = playPosition;
        body.Process();
    }
}
BENCHMARK(BodyTick);

/// Makes a body start the same action again in each tick.
void Try(benchmark::State& state, Drill& drill, MatchPlayer& player, const ActionCandidate& candidate)
{
    drill.match->inputs.drill = [&](const MatchPlayerBase&, ActionCandidateList& list) {
        list.push_back(candidate);
        return true;
    };
    SHumanoid& body = player.Body();
    const BodyState before = body.State();
    int64_t started = 0;
    for (auto _ : state) {
        Drill::State(body) = before;
        Drill::State(body).pendingInterruption = InterruptionType::Switch;
        player.GetPlayerData().FatigueFactorInv = 1;
        body.Process();
        started += body.CurrentAction() == candidate.action;
    }
    state.counters["started"] = benchmark::Counter(static_cast<double>(started), benchmark::Counter::kAvgIterations);
}

/// Starting an action with the ball at the player's feet.
void TryCommand(benchmark::State& state)
{
    Drill drill;
    drill.Play(0, 1);
    while (drill.Touches(Drill::kFirst) < 2)
        drill.Step();
    for (int i = 0; i < 16; ++i)
        drill.Step();
    MatchPlayer& player = drill.Player(Drill::kFirst);
    const auto action = static_cast<PlayerAction>(state.range(0));
    const bool isKick = action == ShortPass || action == HighPass || action == Shot;
    Try(state, drill, player,
        isKick ? drill.Kick(action, player, action == Shot ? nullptr : &drill.Player(Drill::kSecond))
               : Drill::MakeCandidate(action, player, IntVector3::AxisX, 5));
}
BENCHMARK(TryCommand)
    ->Arg(int(Movement))
    ->Arg(int(BallControl))
    ->Arg(int(Trap))
    ->Arg(int(ShortPass))
    ->Arg(int(HighPass))
    ->Arg(int(Shot))
    ->Arg(int(Interfere))
    ->Arg(int(Sliding));

/// Starting a save at the moment when the keeper has to dive. The argument is how far beside the middle of the goal the
/// shot comes in, in 0.1 mm. All shots are 0.8 m high and have a speed of 25 m/s.
void TrySave(benchmark::State& state)
{
    Drill drill;
    int ticks = 0;
    // The first shot only shows when that moment comes.
    for (drill.Save(state.range(0), 8000, 25); drill.Player(Drill::kKeeper).CurrentAction() != Deflect; ++ticks)
        drill.Step();
    drill.Save(state.range(0), 8000, 25);
    drill.match->inputs.drill = [](const MatchPlayerBase&, ActionCandidateList&) { return true; };
    for (int i = 0; i < ticks; ++i)
        drill.Step();
    drill.match->AdvanceTimeTarget();
    drill.match->PreTick();
    ActionCandidate save;
    save.action = Deflect;
    Try(state, drill, drill.Player(Drill::kKeeper), save);
}
BENCHMARK(TrySave)->Arg(5000)->Arg(30000);

} // namespace
