/*
 * Checks a ring whose records exist from the start and are filled in place, so a pointer to one
 * stays good. Add writes over the oldest record, while GetValue counts from the oldest one.
 */
#include "math/RecordCircularBuffer.h"
#include "engine/Log.h"

#include <gtest/gtest.h>

using namespace drevan;

namespace {
// Keeps the stamp and ignores the pose, as the stamp is enough to tell which record sits where.
struct Record : IStampedTransformRecord {
    void Set(uint64_t newStamp, engine::Vector3, engine::Quaternion, PlayerEffectRecord*) override { stamp = newStamp; }
    void Clear() override { stamp = 0; }
    uint64_t stamp = 0;
};

void Add(RecordCircularBuffer<Record>& buffer, uint64_t stamp) { buffer.Add(stamp, {}, {}, nullptr); }
} // namespace

TEST(RecordCircularBuffer, OverwritesItsOldestRecordInPlace)
{
    RecordCircularBuffer<Record> buffer(2);
    Record* const first = &buffer.GetValue(0);
    Add(buffer, 1);
    Add(buffer, 2);
    // The buffer counts as full, and the write index starts over, only with the Add that
    // overwrites a record.
    EXPECT_FALSE(buffer.IsFull());
    EXPECT_EQ(buffer.WriteIndex(), 2);
    EXPECT_EQ(buffer.Oldest().stamp, 1u);
    Add(buffer, 3);
    EXPECT_TRUE(buffer.IsFull());
    EXPECT_EQ(buffer.WriteIndex(), 1);
    EXPECT_EQ(buffer.GetValue(0).stamp, 2u);
    // The third stamp went into the first record, which is now the last in order.
    EXPECT_EQ(&buffer.GetValue(1), first);
    Add(buffer, 4);
    EXPECT_EQ(buffer.GetValue(0).stamp, 3u);
    EXPECT_EQ(buffer.GetValue(1).stamp, 4u);

    // The log says twice that the index is out of range, the second time with two spaces.
    engine::LogCapture log;
    EXPECT_EQ(buffer.GetValue(5).stamp, 4u);
    EXPECT_TRUE(log.Contains("CircularBuffer GetValue 数组越界5"));
    EXPECT_TRUE(log.Contains("CircularBuffer GetValue  数组越界5"));

    buffer.ClearOnNextAdd = true;
    Add(buffer, 5);
    EXPECT_FALSE(buffer.IsFull());
    EXPECT_EQ(buffer.WriteIndex(), 1);
    EXPECT_EQ(buffer.GetValue(0).stamp, 5u);
    // The clear reached the second record too, and reading it is no error.
    EXPECT_EQ(buffer.GetValue(1).stamp, 0u);
}
