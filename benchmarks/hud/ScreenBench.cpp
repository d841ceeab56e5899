#include "data/MatchData.h"
#include "data/MatchSetting.h"
#include "driver/Launch.h"
#include "engine/Allocations.h"
#include "hud/MatchPanelView.h"
#include "hud/ScreenPackages.h"
#include "match/DemoMatch.h"
#include "presentation/MatchView.h"

#include <benchmark/benchmark.h>

using namespace drevan;

/// A frame of a paused match, without and with its screen. The difference is what the screen costs while all 22 players
/// have a stamina bar.
static void Frame(benchmark::State& state)
{
    DemoMatch demo;
    AddScreenPackages(demo.engine);
    SetLanguage(2); // English
    PrepareMatch(demo.state, "friendly");
    MatchSetting::Instance().SetCursorModeEx(true);
    MatchData data(demo.Squad("Home"), demo.Squad("Away"));
    Launch& launch = demo.engine.scene.Create("Launch").AddComponent<Launch>();
    launch.threaded = false;
    launch.InitGame(data, DemoContent(), {.seed = 7});
    MatchView& view = MatchView::Create(demo.engine.scene, launch);
    if (state.range(0)) MatchPanelView::Create(demo.engine.scene, launch, &view);
    launch.GameStart();
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i)
            demo.engine.Frame(1 / 30.0);
    };
    run(200);
    launch.ProcessNum = 0;  // pauses the match
    const auto tire = [&] { // gives everybody a stamina bar for a second and a half
        launch.Do([](Match& match) {
            for (PlayerIndex player = 0; player < kMaxPlayers; ++player)
                match.outbox.Send(StaminaChanged{player, FloatingTextStyle::Yellow, 1});
        });
        run(3);
    };
    tire();
    run(60);
    size_t count = 0, allocated = 0;
    for (auto _ : state) {
        if (count++ % 40 == 0) {
            state.PauseTiming();
            tire();
            state.ResumeTiming();
        }
        const size_t before = allocations;
        demo.engine.Frame(1 / 30.0);
        allocated += allocations - before;
    }
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocated), benchmark::Counter::kAvgIterations);
    launch.Object().Destroy();
    demo.engine.Frame(0);
}
BENCHMARK(Frame)->ArgName("screen")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
