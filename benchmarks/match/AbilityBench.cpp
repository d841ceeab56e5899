/*
 * Times the abilities of both teams apart from the rest of the match: a plain tick, a tick with
 * three skill starts, and a snapshot of all abilities. AbilitiesAtPlay runs a match into open play
 * and then ticks only events, skills, techniques, effects and routines, so it has to advance the
 * clock of the match itself.
 */
#include "match/DemoMatch.h"

#include <benchmark/benchmark.h>

using namespace drevan;

namespace {

/// A match in open play, with one user.
struct AbilitiesAtPlay : DemoMatch {
    AbilitiesAtPlay()
    {
        match->AttachUserInputs();
        Run(600);
    }

    void Tick()
    {
        match->events.Tick();
        match->events.Dispatch({.trigger = SkillTrigger::BallOwnerInDistance, .player = match->State().ballOwner});
        // Read once before tickCount grows, so the effects of all players tick together, at counts
        // such as 600 and 603 but not 601.
        const bool isThird = match->State().tickCount % 3 == 0;
        for (const int32_t side : {0, 1}) {
            for (MatchPlayer* player : match->TeamAt(side).Players()) {
                for (PlayerSkill& skill : player->Skills())
                    skill.Tick();
                for (PlayerTechnique& technique : player->Techniques())
                    technique.Tick();
                if (isThird) player->Effects().Tick();
            }
            match->TeamAt(side).Routines().Tick();
        }
        auto& state = State(*match);
        state.playingTime += 10, state.simTime += 10, ++state.tickCount;
        // Empties the outbox every 1000 ticks, so that messages don't pile up over a long run.
        if (state.tickCount % 1000 == 0) match->outbox.Take(match->outbox.Mark(), [](const auto&) {});
    }

    // The objects have different types, so visit must accept each of them, as a lambda with auto&
    // does.
    template <class Visit>
    void ForEachAbility(Visit&& visit)
    {
        for (PlayerIndex i = 0; i < kMaxPlayers; ++i) {
            for (PlayerSkill& skill : Player(i).Skills())
                visit(skill);
            for (PlayerTechnique& technique : Player(i).Techniques())
                visit(technique);
            visit(Player(i).Effects());
        }
        for (const int32_t side : {0, 1}) {
            visit(match->TeamAt(side).Routines());
            for (TeamStrategySkill& strategy : match->TeamAt(side).Routines().Strategies())
                visit(strategy);
        }
    }
};

} // namespace

/// One tick of all abilities, buffs and routines of both sides.
static void AbilitiesTick(benchmark::State& state)
{
    AbilitiesAtPlay play;
    for (auto _ : state)
        play.Tick();
}
BENCHMARK(AbilitiesTick);

/// One tick of all abilities in which three skills start.
static void AbilitiesFire(benchmark::State& state)
{
    AbilitiesAtPlay play;
    for (auto _ : state) {
        for (const PlayerIndex player : {2, 9, 13}) {
            // front() needs a skill in the list, so each of these three players must have at least
            // one.
            PlayerSkill& skill = play.Player(player).Skills().front();
            skill.ResetForRecording();
            skill.OnActive();
        }
        play.Tick();
    }
}
BENCHMARK(AbilitiesFire);

static void AbilitiesSnap(benchmark::State& state)
{
    AbilitiesAtPlay play;
    for (auto _ : state) {
        play.ForEachAbility([](auto& object) { object.TakeSnap(); });
        // All snapshots are taken before the first is discarded, and each is discarded before the
        // next iteration.
        play.ForEachAbility([](auto& object) { object.DiscardSnap(true); });
    }
}
BENCHMARK(AbilitiesSnap);
