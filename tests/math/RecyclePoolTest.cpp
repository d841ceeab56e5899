#include "math/RecyclePool.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {
struct Record : IsDirtyClass {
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
    RecyclePool<Record> pool;
    Record& a = pool.Get();
    Record& b = pool.Get();
    Record& c = pool.Get();
    EXPECT_FALSE(c.IsDirty);

    c.Reset();
    b.Reset();
    b.value = 5;
    Record& again = pool.Get();
    EXPECT_EQ(&again, &b);
    EXPECT_EQ(again.value, 0);
    EXPECT_FALSE(again.IsDirty);
    EXPECT_EQ(&pool.Get(), &c);
    EXPECT_NE(&pool.Get(), &a);
}

TEST(RecyclePool, LeavesRecordsInUseGoodWhenCleared)
{
    RecyclePool<Record> pool;
    Record& held = pool.Get();
    held.value = 7;
    pool.Clear();
    pool.Clear();
    EXPECT_NE(&pool.Get(), &held);
    EXPECT_EQ(held.value, 7);
    held.Reset();
    EXPECT_NE(&pool.Get(), &held);
}
