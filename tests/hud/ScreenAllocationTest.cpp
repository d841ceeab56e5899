#include "data/MatchSetting.h"
#include "driver/LaunchedMatch.h"
#include "hud/MatchPanelView.h"
#include "hud/ScreenPackages.h"

#include <cstdlib>
#include <new>

namespace {

size_t allocations = 0; // of the whole program

} // namespace

#ifndef __SANITIZE_ADDRESS__ // it has an allocator of its own
void* operator new(size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif

using namespace drevan;

class ScreenAllocationTest : public LaunchedMatch {};

TEST_F(ScreenAllocationTest, AWarmScreenAllocatesNothing)
{
    AddScreenPackages(engine);
    Speak(2);
    MatchSetting::Instance().SetAutoModeFlag(false);
    PrepareMatch(state, "cup");
    Launch& launch = engine.scene.Create("Launch").AddComponent<Launch>();
    launch.threaded = false;
    launch.InitGame(NewParts(), {.seed = 7});
    launch.GameStart();
    const auto countIn = [this](int frames) {
        const size_t before = allocations;
        for (int i = 0; i < frames; ++i)
            engine.Frame(1 / 30.0);
        return allocations - before;
    };
    countIn(170);
    launch.ProcessNum = 0; // before the first kick
    countIn(30);
    const size_t without = countIn(300);
    MatchPanelView::Create(engine.scene, launch);
    countIn(300);
    EXPECT_EQ(countIn(300), without);
}
