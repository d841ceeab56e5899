/*
 * Compares the addresses of the records that SnapRing hands out, not just their contents. The
 * first test follows a few calls by hand. The second runs 20000 random steps beside a deque that
 * holds the address and value of each live entry. Both need a record to stay where it is for as
 * long as it is held.
 */
#include "math/SnapRing.h"

#include <gtest/gtest.h>

#include <deque>
#include <random>
#include <set>

using drevan::SnapRing;

TEST(SnapRing, ReusesItsRecordsAndGrowsOnlyWhenFull)
{
    SnapRing<int> ring;
    int* const first = &ring.Push();
    int* const second = &ring.Push();
    ring.Drop(true); // the oldest
    int* const third = &ring.Push();
    EXPECT_EQ(&ring.Push(), first);
    EXPECT_EQ(ring.Count(), 3);
    EXPECT_EQ(&ring.GetAt(0), second);
    EXPECT_EQ(&ring.GetAt(1), third);
    EXPECT_EQ(&ring.GetAt(2), first);

    ring.Drop(false); // the newest
    EXPECT_EQ(&ring.Push(), first);
    ring.Clear();
    EXPECT_EQ(ring.Count(), 0);
    EXPECT_EQ(&ring.Push(), first);
}

TEST(SnapRing, KeepsEverySnapshotInPlaceThroughAnySequence)
{
    SnapRing<int> ring;
    std::deque<std::pair<int*, int>> held;
    std::set<int*> records;
    size_t maxCount = 0;
    std::mt19937 random(7);
    for (int step = 0; step < 20000; ++step) {
        const unsigned choice = random() % 100;
        if (choice < 50) {
            int& slot = ring.Push();
            slot = step;
            held.emplace_back(&slot, step);
            records.insert(&slot);
        } else if (choice < 99 && !held.empty()) {
            // Choices 50 to 74 drop the oldest entry and 75 to 98 the newest; with nothing held,
            // the step does nothing.
            ring.Drop(choice < 75);
            choice < 75 ? held.pop_front() : held.pop_back();
        } else if (choice == 99) {
            ring.Clear();
            held.clear();
        }
        maxCount = std::max(maxCount, held.size());

        ASSERT_EQ(ring.Count(), static_cast<int>(held.size()));
        if (held.empty()) continue;
        ASSERT_EQ(&ring.Peek(true), held.front().first);
        ASSERT_EQ(&ring.Peek(false), held.back().first);
        const size_t i = random() % held.size();
        ASSERT_EQ(&ring.GetAt(static_cast<int>(i)), held[i].first);
        // Catches a Push that has written into a record still in use.
        ASSERT_EQ(ring.GetAt(static_cast<int>(i)), held[i].second);
    }
    // The ring may create one record more than the largest count it ever held.
    EXPECT_LE(records.size(), maxCount + 1);
}
