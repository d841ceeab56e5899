#include "engine/Engine.h"
#include "engine/SceneObject.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <vector>

using namespace drevan::engine;

namespace {

struct Idle : Component {};

/// A frame in which many objects are destroyed at once.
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

/// Moves in circles.
struct Walker : Component {
    void OnFrame() override
    {
        const auto time = float(GetEngine().clock.Time());
        Object().transform.SetLocalPosition({std::sin(time), 0, std::cos(time)});
        Object().transform.SetLocalRotation({0, 0, 1, 0});
    }
};

/// A frame in which all objects move, followed by a look at the world matrix of each.
void MoveObjects(benchmark::State& state)
{
    Engine engine;
    std::vector<SceneObject*> all;
    for (int i = 0; i < state.range(0); ++i) {
        all.push_back(&engine.scene.Create("Walker", i % 10 == 0 ? nullptr : all[i / 10 * 10]));
        all.back()->AddComponent<Walker>();
    }
    for (auto _ : state) {
        engine.Frame(0.01);
        for (const SceneObject* object : all)
            benchmark::DoNotOptimize(object->transform.WorldMatrix());
    }
}

} // namespace

BENCHMARK(MoveObjects)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(DestroyObjects)->Arg(10000)->Arg(40000)->Unit(benchmark::kMillisecond);
