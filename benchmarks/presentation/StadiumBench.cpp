/*
 * Times how long it takes to advance and draw a stadium with 25 player models, ten particle
 * effects and a screen full of widgets. DrawMatch builds the scene once before the timed loop, and
 * an iteration then runs one engine frame and takes one picture. The registration at the end runs
 * it twice, with 0 and 4 as the anti-aliasing setting.
 */
#include "presentation/Stadium.h"

#include "engine/Engine.h"
#include "engine/SceneObject.h"
#include "Folders.h"
#include "stage/Camera.h"
#include "stage/effects/Particles.h"
#include "stage/Graphics.h"
#include "stage/Label.h"
#include "stage/Prefab.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/Widget.h"

#include <benchmark/benchmark.h>

using namespace drevan;

/// Adds ten effects on the pitch, and a screen with 120 pictures and 600 letters in front of it.
static void AddEffectsAndScreen(engine::Scene& scene)
{
    for (int i = 0; i < 10; ++i) {
        engine::SceneObject& effect = scene.Create("Effect");
        effect.transform.SetLocalPosition({float(i * 5 - 20), 1, float(i * 3 - 15)});
        effect.AddComponent<stage::Particles>().rate = 50;
    }
    engine::SceneObject& screen = scene.Create("Screen");
    screen.AddComponent<stage::Canvas>();
    const auto add = [&](int place, engine::Vector2 size) -> engine::SceneObject& {
        engine::SceneObject& widget = scene.Create("Widget", &screen);
        // Places count along rows of 30, and the integer division picks the row: place 31 is
        // column 1 of row 1, at x = 42 - 610 = -568 and y = 60 - 330 = -270.
        widget.transform.SetLocalPosition({float(place % 30 * 42 - 610), float(place / 30 * 60 - 330), 0});
        widget.AddComponent<stage::Widget>(size);
        return widget;
    };
    for (int i = 0; i < 120; ++i)
        add(i, {32, 32}).AddComponent<stage::Image>().colour = {1, 0.8f, 0.2f, 0.8f};
    // Labels start at place 150, in row 5, below or above the pictures' rows 0 to 3 but never
    // among them. A step of 5 places is 210 units, which leaves room for a width of 200.
    for (int i = 0; i < 30; ++i)
        add(i * 5 + 150, {200, 40}).AddComponent<stage::Label>().text = "Twenty letters, here";
}

/// Draws a match as its main camera sees it, without and with anti-aliasing.
static void DrawMatch(benchmark::State& state)
{
    engine::Engine engine;
    engine.resources.AddFolder(DREVAN_BUILD_DIR "/game/resources");
    engine.quality.antiAliasing = int(state.range(0));
    CreateStadium(engine.scene);
    auto& camera = engine.scene.Create("Camera").AddComponent<stage::Camera>();
    camera.fieldOfView = 26;
    camera.Object().transform.SetLocalPosition({15.3f, 23.2f, -46.2f});
    // The position plus this direction gives (17, 0, 4), a point at height 0 between the players.
    camera.Object().transform.SetLocalRotation(engine::Quaternion::LookRotation({1.7f, -23.2f, 50.2f}));
    const auto player = engine.resources.Load<stage::Prefab>("PlayerModel/Player");
    for (int i = 0; i < 25; ++i)
        player->Instantiate().transform.SetLocalPosition({float(i * 37 % 30), 0, float(i * 23 % 50) - 25});
    AddEffectsAndScreen(engine.scene);
    auto& graphics = engine.Get<stage::Graphics>();
    // Draws once before the loop, so that work needed just for the first picture isn't timed.
    graphics.TakePicture(1280, 720);
    for (auto _ : state) {
        engine.Frame(1 / 30.0);
        graphics.TakePicture(1280, 720);
    }
    state.counters["calls"] = graphics.DrawCalls();
}
// Wall time decides how many iterations run, while the CPU time reported covers all threads of the
// process.
BENCHMARK(DrawMatch)->Arg(0)->Arg(4)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
