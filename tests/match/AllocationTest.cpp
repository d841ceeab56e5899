#include "match/PosedMatch.h"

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
            match->outbox.Take(match->outbox.Mark(), [](const auto&) {});
            if (!match->IsGoalScored()) count += allocations - before; // goals are written down in words
        }
        return count;
    };
    play(6000);
    EXPECT_EQ(play(6000), 0);
}

} // namespace
