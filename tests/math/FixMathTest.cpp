/*
 * Compares lookup tables, integer trigonometry, interpolation and random draws with fixed results.
 * Angles and ratios passed as int64_t count 10000 to the unit, while rawValue counts 65536. The
 * tables of cases are filled by calling the functions, and a loop then compares the entries. The
 * random tests depend on the order of calls, because each draw moves the generator's state on.
 */
#include "math/FixMath.h"

#include "engine/Log.h"
#include "math/FixMathTables.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace drevan;

/// SinLut holds 65536 times the sine for 1023 steps of a quarter turn. The other tables hold 10000 times their function
/// for each tenth of a degree.
TEST(FixMath, TablesHaveTheExpectedValues)
{
    struct Row {
        int64_t entry;
        int64_t value;
    };
    // The sines are cut off, not rounded: one step of SinLut is about 100.6 and gives 100.
    // Tangent[900] belongs to 90 degrees, where the tangent has no finite value, so it holds the
    // largest int64_t.
    const Row rows[] = {
        {FixMathTables::SinLut[0], 0},          {FixMathTables::SinLut[1], 100},
        {FixMathTables::SinLut[2], 201},        {FixMathTables::SinLut[341], 32767},
        {FixMathTables::SinLut[511], 46305},    {FixMathTables::SinLut[512], 46376},
        {FixMathTables::SinLut[1021], 65535},   {FixMathTables::SinLut[1022], 65535},
        {FixMathTables::SinLut[1023], 65536},   {FixMathTables::Sine[0], 0},
        {FixMathTables::Sine[1], 17},           {FixMathTables::Sine[2], 34},
        {FixMathTables::Sine[3], 52},           {FixMathTables::Sine[300], 5000},
        {FixMathTables::Sine[450], 7071},       {FixMathTables::Sine[899], 9999},
        {FixMathTables::Sine[900], 10000},      {FixMathTables::Tangent[0], 0},
        {FixMathTables::Tangent[1], 17},        {FixMathTables::Tangent[450], 10000},
        {FixMathTables::Tangent[899], 5729669}, {FixMathTables::Tangent[900], INT64_MAX},
    };
    for (const Row& row : rows)
        EXPECT_EQ(row.entry, row.value) << &row - rows;
}

TEST(FixMath, FunctionsReturnTheExpectedValues)
{
    struct Case {
        const char* what;
        int64_t result;
        int64_t expected;
    };
    // Some expected values are those of an approximation: pi / 4 is 7854, yet Atan2L gives 7896
    // and AtanL 7849. Wrap can return both bounds: in 0 to 10, 20 becomes 10 and -10 becomes 0. In
    // an empty range Wrap returns the value unchanged and InverseLerpL returns 0.
    const Case cases[] = {
        {"SinL(pi/2)", FixMath::SinL(15708), 10000},
        {"SinL(pi)", FixMath::SinL(31416), 0},
        {"SinL(3/2 pi)", FixMath::SinL(47124), -10000},
        {"SinL(-2 pi)", FixMath::SinL(-62832), 0},
        {"CosL(0)", FixMath::CosL(0), 10000},
        {"CosL(pi)", FixMath::CosL(31416), -10000},
        {"Atan2L(1, 1)", FixMath::Atan2L(10000, 10000), 7896},
        {"Atan2L(0, -1)", FixMath::Atan2L(0, -10000), 31416},
        {"Atan2L just below the x axis", FixMath::Atan2L(-1, -10000), -31415},
        {"Atan2L(-1, 0)", FixMath::Atan2L(-5, 0), -15708},
        {"Atan2L close to the y axis", FixMath::Atan2L(1000000000, -1), 15708},
        {"Atan2L close to the lower y axis", FixMath::Atan2L(-1000000000, 1), -15708},
        {"AtanL(1)", FixMath::AtanL(10000), 7849},
        {"AsinL(1)", FixMath::AsinL(10000), 15708},
        {"AsinL(-1)", FixMath::AsinL(-10000), -15708},
        {"AcosL(0)", FixMath::AcosL(0), 15708},
        {"AcosL(1)", FixMath::AcosL(10000), 0},
        {"AcosL(-1)", FixMath::AcosL(-10000), 31416},
        {"ISqrt", FixMath::ISqrt(2500000000), 50000},
        {"ISqrt rounds down", FixMath::ISqrt(99), 9},
        {"Wrap -3", FixMath::Wrap(0, 10, -3), 7},
        {"Wrap -10", FixMath::Wrap(0, 10, -10), 0},
        {"Wrap 13", FixMath::Wrap(0, 10, 13), 3},
        {"Wrap 20", FixMath::Wrap(0, 10, 20), 10},
        {"Wrap 10", FixMath::Wrap(0, 10, 10), 10},
        {"Wrap just over pi", FixMath::Wrap(-31416, 31416, 31417), -31415},
        {"Wrap into an empty range", FixMath::Wrap(4, 4, 9), 9},
        {"InverseLerpL", FixMath::InverseLerpL(15, 10, 20), 5000},
        {"InverseLerpL above", FixMath::InverseLerpL(25, 10, 20), 10000},
        {"InverseLerpL in an empty range", FixMath::InverseLerpL(25, 10, 10), 0},
        {"InverseLerpToSFix", FixMath::InverseLerpToSFix(15, 10, 20).rawValue, 32768},
        {"InverseLerp", FixMath::InverseLerp(12, 10, 20).rawValue, 13107},
        {"EaseInOut", FixMath::EaseInOut(SFix::kOneFourth).rawValue, 6553},
        {"SineEase", FixMath::SineEase(1, 1).rawValue, 65536},
        {"BitSign set", FixMath::BitSign(4, 34), 1},
        {"BitSign clear", FixMath::BitSign(4, 1), -1},
        {"SignNonZeroL", FixMath::SignNonZeroL(0), 1},
    };
    for (const Case& c : cases)
        EXPECT_EQ(c.result, c.expected) << c.what;
    EXPECT_NEAR(FixMath::SineEaseFloat(0.25f, 0.5f), 0.198223f, 1e-5);
}

TEST(FixMath, ISqrtOfANegativeValueIsAnError)
{
    // The capture has to exist before the call to catch its line. ISqrt reports the error there
    // and returns 0 instead of throwing.
    engine::LogCapture log;
    EXPECT_EQ(FixMath::ISqrt(-1), 0);
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_EQ(log.Lines()[0].text, "Sqrt ArgumentOutOfRange");
}

TEST(FixRandom, DrawsTheSameNumbersOnEveryMachine)
{
    const std::pair<uint32_t, std::vector<uint32_t>> sequences[] = {
        {0, {1739749167, 1640446612, 2645431204}},
        {1697321, {1570375990, 1652531270, 3591956679}},
    };
    for (const auto& [seed, states] : sequences) {
        FixRandom random(seed);
        for (uint32_t state : states) {
            // Called for its effect on the state alone.
            random.NextUInt(1);
            EXPECT_EQ(random.GetState(), state);
        }
    }

    FixRandom random(1697321);
    // Range scales the draw to the width and takes no remainder: 1570375990 / 2^32 is about 0.366,
    // which gives 3 out of 10.
    for (int expected : {3, 3, 8})
        EXPECT_EQ(random.Range(0, 10), expected);
    random.SetState(0);
    // An empty range still uses up a draw, so the state moves on from 0.
    EXPECT_EQ(random.Range(5, 5), 5);
    EXPECT_EQ(random.GetState(), 1739749167u);
}

TEST(FixRandom, SharedDrawsAdvanceOneGenerator)
{
    FixMath::SetRandomSeed(0);
    // Two draws, the high word first: in a range of 2^62, 0x67B2772F61C73A94 keeps its low 62 bits.
    EXPECT_EQ(FixMath::RandomLong(5, (int64_t{1} << 62) + 5), 0x27B2772F61C73A94 + 5);
    EXPECT_EQ(FixMath::SharedRandom().GetState(), 1640446612u);
    // The third draw of seed 0, 2645431204, is about 0.6159 of 2^32. It is cut to four decimals
    // before the conversion to 65536ths.
    EXPECT_EQ(FixMath::RandomRangeInt(0, 1).rawValue, 6159 * 65536 / 10000);
    // The width of this range, 2^64 - 1, doesn't fit in int64_t.
    EXPECT_THROW(FixMath::RandomLong(INT64_MIN, INT64_MAX), std::out_of_range);
    // The shared generator outlives this test, so it is left with a fixed seed rather than in
    // mid-sequence.
    FixMath::SetRandomSeed(1697321);
}
