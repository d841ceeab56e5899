/*
 * Checks that a match which has already run for 6000 ticks gets through 6000 more without
 * allocating memory, ticks with a goal aside.
 */
#include "engine/Allocations.h"
#include "match/PosedMatch.h"

using namespace drevan;

namespace {

class AllocationTest : public PosedMatch {};

TEST_F(AllocationTest, AWarmTickAllocatesNothing)
{
    const auto play = [this](int ticks) {
        size_t count = 0;
        for (int i = 0; i < ticks; ++i) {
            const size_t before = allocations;
            match->TakeSnap();
            Run(1);
            match->DiscardSnap(true);
            // Empties the outbox after each tick, so that messages don't pile up.
            match->outbox.Take(match->outbox.Mark(), [](const auto&) {});
            if (!match->IsGoalScored()) count += allocations - before; // a goal is recorded with texts, which allocate
        }
        return count;
    };
    // Warms the match up; this count is ignored.
    play(6000);
    EXPECT_EQ(play(6000), 0);
}

} // namespace
