#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <benchmark/benchmark.h>

using namespace drevan::engine;

namespace {

struct Idle : Component {};

/// A frame in which many objects go at once.
void DestroyObjects(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        Engine engine;
        for (int i = 0; i < state.range(0); ++i) {
            SceneObject& effect = engine.scene.Create("Effect");
            effect.AddComponent<Idle>();
            effect.Destroy();
        }
        state.ResumeTiming();
        engine.Frame(0);
    }
}

} // namespace

BENCHMARK(DestroyObjects)->Arg(10000)->Arg(40000)->Unit(benchmark::kMillisecond);
