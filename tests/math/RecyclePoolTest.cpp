/*
 * Checks a pool that lends out records by reference and gets them back when the borrower calls
 * Reset, which marks a record as free.
 */
#include "math/RecyclePool.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {
struct Reused : IsDirtyClass {
    void Reset() override
    {
        IsDirtyClass::Reset();
        value = 0;
    }
    int value = 0;
};
} // namespace

TEST(RecyclePool, HandsOutTheFirstFreeRecordCleared)
{
    RecyclePool<Reused> pool;
    Reused& a = pool.Get();
    Reused& b = pool.Get();
    Reused& c = pool.Get();
    EXPECT_FALSE(c.IsDirty);

    c.Reset();
    b.Reset();
    b.value = 5;
    // c was freed first, yet b comes first, so the pool goes by its own order. The 5 written after
    // b.Reset() is gone because Get clears the record again.
    Reused& again = pool.Get();
    EXPECT_EQ(&again, &b);
    EXPECT_EQ(again.value, 0);
    EXPECT_FALSE(again.IsDirty);
    EXPECT_EQ(&pool.Get(), &c);
    EXPECT_NE(&pool.Get(), &a);
}

TEST(RecyclePool, KeepsRecordsInUseWhenCleared)
{
    RecyclePool<Reused> pool;
    Reused& held = pool.Get();
    held.value = 7;
    pool.Clear();
    // A record in use survives both calls but no longer belongs to the pool, so freeing it later
    // doesn't bring it back.
    pool.Clear();
    EXPECT_NE(&pool.Get(), &held);
    EXPECT_EQ(held.value, 7);
    held.Reset();
    EXPECT_NE(&pool.Get(), &held);
}
