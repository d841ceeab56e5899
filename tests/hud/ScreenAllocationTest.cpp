/*
 * Counts the allocations in 300 frames of a stopped match, without the match screen and then with
 * it, and expects the same number.
 */
#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "engine/Allocations.h"
#include "hud/MatchPanelView.h"
#include "hud/ScreenPackages.h"

using namespace drevan;

class ScreenAllocationTest : public LaunchedMatch {};

TEST_F(ScreenAllocationTest, AWarmScreenAllocatesNothing)
{
    AddScreenPackages(engine);
    SetLanguage(2);
    MatchSetting::Instance().SetAutoModeFlag(false);
    PrepareMatch(state, "cup");
    Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
    launch.threaded = false;
    launch.InitGame(NewData(), DemoContent(), {.seed = 7});
    launch.GameStart();
    const auto countIn = [this](int frames) {
        const size_t before = allocations;
        for (int i = 0; i < frames; ++i)
            engine.Frame(1 / 30.0);
        return allocations - before;
    };
    countIn(170);
    launch.ProcessNum = 0; // stops the match before the kick-off
    countIn(30);
    // This needn't be zero: the screen just mustn't add to it.
    const size_t without = countIn(300);
    MatchPanelView::Create(engine.scene, launch);
    // These frames aren't compared, so what the screen allocates once at its start doesn't count.
    countIn(300);
    EXPECT_EQ(countIn(300), without);
}
