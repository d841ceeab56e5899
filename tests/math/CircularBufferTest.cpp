/*
 * Checks that a buffer of fixed capacity drops its oldest value when full and reads back oldest
 * first. Values() copies the contents into a vector through Size() and GetValue(), so whole states
 * can be compared after each change.
 */
#include "math/CircularBuffer.h"

#include <gtest/gtest.h>

using drevan::CircularBuffer;

namespace {
std::vector<int> Values(const CircularBuffer<int>& buffer)
{
    std::vector<int> values;
    for (int i = 0; i < buffer.Size(); ++i)
        values.push_back(buffer.GetValue(i));
    return values;
}
} // namespace

TEST(CircularBuffer, KeepsTheLatestValues)
{
    CircularBuffer<int> buffer(3);
    const std::vector<int> expected[] = {{1}, {1, 2}, {1, 2, 3}, {2, 3, 4}, {3, 4, 5}, {4, 5, 6}, {5, 6, 7}};
    for (int i = 0; i < 7; ++i) {
        buffer.Add(i + 1);
        EXPECT_EQ(Values(buffer), expected[i]);
        EXPECT_EQ(buffer.IsFull(), i >= 2);
    }
    EXPECT_THROW(buffer.GetValue(3), std::out_of_range);
    EXPECT_THROW(buffer.GetValue(-1), std::out_of_range);

    buffer.ClearOnNextAdd = true;
    // The pending clear applies to this Add only: 8 replaces 5, 6, 7, and 9 then joins it. Index 2
    // throws although the capacity is 3, as only two values are stored.
    buffer.Add(8);
    buffer.Add(9);
    EXPECT_EQ(Values(buffer), (std::vector{8, 9}));
    EXPECT_THROW(buffer.GetValue(2), std::out_of_range);
}

TEST(CircularBuffer, CopiesAllButTheClearFlag)
{
    CircularBuffer<int> source(2), target(2);
    for (int i = 0; i < 3; ++i)
        source.Add(i);
    target.Add(9);
    target.ClearOnNextAdd = true;
    EXPECT_NE(target, source);
    target.CopyFrom(source);
    EXPECT_EQ(target, source);
    EXPECT_EQ(Values(target), (std::vector{1, 2}));
    EXPECT_TRUE(target.IsFull());
    // CopyFrom left the flag set, so this Add empties the buffer first. The two compared equal
    // above all the same, so equality ignores the flag.
    target.Add(5);
    EXPECT_EQ(Values(target), std::vector{5});

    CircularBuffer<int> other(2);
    other.Add(5);
    EXPECT_EQ(target, other) << "earlier contents don't count";
}
