#include "presentation/Stadium.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "stage/Camera.h"
#include "stage/Graphics.h"
#include "stage/Prefab.h"

#include <benchmark/benchmark.h>

using namespace drevan;

/// A match as its main camera sees it, without smoothed edges and with them.
static void DrawMatch(benchmark::State& state)
{
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    engine.quality.antiAliasing = int(state.range(0));
    CreateStadium(engine.scene);
    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    camera.fieldOfView = 26;
    camera.Object().transform.SetLocalPosition({15.3f, 23.2f, -46.2f});
    camera.Object().transform.SetLocalRotation(engine::Quaternion::LookRotation({1.7f, -23.2f, 50.2f}));
    const auto player = engine.resources.Load<stage::Prefab>("PlayerModel/Player");
    for (int i = 0; i < 25; ++i)
        player->Instantiate().transform.SetLocalPosition({float(i * 37 % 30), 0, float(i * 23 % 50) - 25});
    auto& graphics = engine.Get<stage::Graphics>();
    graphics.TakePicture(1280, 720);
    for (auto _ : state) {
        engine.Frame(1 / 30.0);
        graphics.TakePicture(1280, 720);
    }
    state.counters["calls"] = graphics.DrawCalls();
}
BENCHMARK(DrawMatch)->Arg(0)->Arg(4)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
