/*
 * Checks sorting by key, a 32-bit pattern read as float or integer, and a store of texts read as
 * numbers or vectors. Many of the cases are edges: tied keys, an unset value, missing names and a
 * name that both merged stores have.
 */
#include "math/ScoredIndex.h"
#include "math/SFixRange.h"
#include "math/TuningValues.h"
#include "math/VariantValue.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

using namespace drevan;

TEST(ScoredIndex, SortsByItsKeyAlone)
{
    std::vector<ScoredIndex> indexes{{5, 0}, {9999900000000, -1}, {-3, 1}, {5, 2}};
    // The keys ascend as -3, 5, 5, 9999900000000, and the stable sort leaves index 0 before 2 in
    // the tie.
    std::stable_sort(indexes.begin(), indexes.end());
    std::vector<int> order;
    for (const ScoredIndex& entry : indexes)
        order.push_back(entry.Index);
    EXPECT_EQ(order, (std::vector{1, 0, 2, -1}));
}

TEST(VariantValue, ReadsItsBitsAsFloatOrInteger)
{
    VariantValue value;
    EXPECT_EQ(value.ToString(), "NoValue");
    value.SetFloat(1.5f);
    EXPECT_EQ(value.IntValue(), 0x3FC00000u);
    EXPECT_EQ(value.ToString(), "1.5");
    value.SetInt(7);
    EXPECT_EQ(value.ToString(), "7");
}

TEST(TuningValues, ReadsTextsAndFallsBack)
{
    TuningValues values;
    EXPECT_EQ(values.GetSFix("a"), 0);
    EXPECT_EQ(values.GetSFix("a", 2.5f), 2.5f);
    values.SetText("a", "1.5000");
    EXPECT_EQ(values.GetSFix("a", 2.5f), 1.5f);
    values.SetSFix("b", SFix::kHalf);
    EXPECT_EQ(values.GetText("b", ""), "0.5000");

    values.SetText("vector", "1,-2.5");
    // The text has only two components, so z becomes 0.
    EXPECT_EQ(values.GetVector("vector", {}), SVector3(1, -2.5f, 0));
    EXPECT_EQ(values.GetVector("none", SVector3::SV001), SVector3::SV001);

    TuningValues other;
    other.SetText("a", "9");
    other.SetText("c", "3");
    values.MergeMissing(other);
    // The merge keeps the 1.5 that was there, not the 9 of the other store.
    EXPECT_EQ(values.GetSFix("a"), 1.5f);
    EXPECT_EQ(values.GetSFix("c"), 3);
}
