/*
 * Holds the fixed point type SFix to exact raw results in arithmetic, conversions, roots, powers,
 * trigonometry and text. 65536 raw units make 1. The tables compare rawValue rather than SFix, so
 * the limits of int64_t can be written down as they are and a mismatch shows the exact number.
 */
#include "math/FixMath.h"
#include "math/Raw.h"

#include <gtest/gtest.h>

#include <limits>
#include <stdexcept>

using namespace drevan;

namespace {

const SFix kOneAndHalf = SFix::kOneAndHalf;
const SFix kPi = SFix::kPi;
const SFix kPiOver2 = SFix::kPiOver2;

} // namespace

TEST(SFix, ArithmeticIsExact)
{
    struct Case {
        const char* what;
        SFix result;
        int64_t raw; ///< 65536 times the number
    };
    // Products round down, even below zero, while quotients are cut towards zero. Division by zero
    // gives 0, and the remainder by zero gives the left side. kMinValue / Raw(-1) is 0 because
    // scaling by 65536 pushes out its only set bit. Division by the integer -1 doesn't scale, so
    // the value wraps back to INT64_MIN. Round takes halves to the even neighbour: 2.5 to 2, 3.5
    // to 4.
    const Case cases[] = {
        {"1.5 * 1.5", kOneAndHalf * kOneAndHalf, 147456},
        {"-1.5 * 1.5", -kOneAndHalf * kOneAndHalf, -147456},
        {"products round down", Raw(-1) * Raw(1), -1},
        {"x * integer isn't shifted", Raw(7) * 3, 21},
        {"integer * x", 3 * Raw(7), 21},
        {"x * float", Raw(10) * 0.5f, 5},
        {"1 / 0", SFix(1) / SFix(0), 0},
        {"1 % 0", SFix(1) % SFix(0), 65536},
        {"7 % -1", SFix(7) % Raw(-1), 0},
        {"min / integer -1", SFix::kMinValue / -1, INT64_MIN},
        {"min / raw -1", SFix::kMinValue / Raw(-1), 0},
        {"max + 1 wraps", SFix::kMaxValue + Raw(1), INT64_MIN},
        {"-min", -SFix::kMinValue, INT64_MIN},
        {"-3 / 2 truncates", Raw(-3) / 2, -1},
        {"ratio", SFix::FromRatio(1, 10000), 6},
        {"ratio to 0", SFix::FromRatio(1, 0), 0},
        {"Lerp", SFix::Lerp(kPi, 25, 100), 51471},
        {"Abs(min)", SFix::Abs(SFix::kMinValue), INT64_MIN},
        {"Floor(-1.5)", SFix::Floor(-kOneAndHalf), -131072},
        {"Round(0.5)", SFix::Round(SFix::kHalf), 0},
        {"Round(-1.5)", SFix::Round(-kOneAndHalf), -131072},
        {"Round(2.5)", SFix::Round(SFix::FromRatio(5, 2)), 131072},
        {"Round(3.5)", SFix::Round(SFix::FromRatio(7, 2)), 262144},
        {"Clamp tests the lower bound first", SFix::Clamp(1, 3, 2), 3 * 65536},
        {"kLutInterval", SFix::kLutInterval, 42681401},
    };
    for (const Case& c : cases)
        EXPECT_EQ(c.result.rawValue, c.raw) << c.what;
}

TEST(SFix, ConvertsToAndFromNumbers)
{
    // ToLong cuts -1.5 to -1, FloorToInt goes down to -2, and ToUInt cuts to -1 and wraps to the
    // largest uint32_t.
    EXPECT_EQ(SFix::ToLong(-kOneAndHalf), -1);
    EXPECT_EQ(SFix::FloorToInt(-kOneAndHalf), -2);
    EXPECT_EQ(SFix::ToUInt(-kOneAndHalf), UINT32_MAX);
    EXPECT_EQ(SFix::FromUInt(UINT32_MAX).rawValue, int64_t{UINT32_MAX} << 16);
    EXPECT_EQ(SFix::ToFloat(-kOneAndHalf), -1.5f);
    EXPECT_EQ(SFix::FromFloat(-0.99999f).rawValue, -65535);
    // Floats beyond the range are held at its ends, and NaN becomes 0.
    EXPECT_EQ(SFix::FromFloat(1e30f), SFix::kMaxValue);
    EXPECT_EQ(SFix::FromFloat(-std::numeric_limits<float>::infinity()), SFix::kMinValue);
    EXPECT_EQ(SFix::FromFloat(std::numeric_limits<float>::quiet_NaN()), 0);
}

TEST(SFix, FunctionsReturnTheExpectedBits)
{
    struct Case {
        const char* what;
        SFix result;
        int64_t raw; ///< 65536 times the number; pi is 205887
    };
    // Some values are those of the algorithm, not of mathematics. Sqrt stops after ten steps, so
    // Sqrt(1000000) is 67753810, about 1033.8, where 1000 would be 65536000. Pow2 doesn't wrap
    // when the result is too large: 31 gives INT64_MAX.
    const Case cases[] = {
        {"Sqrt(4)", SFix::Sqrt(4), 131072},
        {"Sqrt(100)", SFix::Sqrt(100), 655360},
        {"Sqrt(10)", SFix::Sqrt(10), 207243},
        {"Sqrt(raw 1)", SFix::Sqrt(Raw(1)), 0},
        {"Sqrt(raw 2)", SFix::Sqrt(Raw(2)), 364},
        {"Sqrt(200000)", SFix::Sqrt(200000), 29314761},
        {"Sqrt(1000000)", SFix::Sqrt(1000000), 67753810},
        {"Log2(2)", SFix::Log2(2), 65536},
        {"Log2(1/8)", SFix::Log2(SFix::FromRatio(1, 8)), -3 * 65536},
        {"Log2(-5)", SFix::Log2(-5), 65536},
        {"Pow2(1)", SFix::Pow2(1), 131072},
        {"Pow2(-1)", SFix::Pow2(-1), 32768},
        {"Pow2(31)", SFix::Pow2(31), INT64_MAX},
        {"Pow2(-31)", SFix::Pow2(-31), 0},
        {"Pow2(min)", SFix::Pow2(SFix::kMinValue), INT64_MAX},
        {"Pow(2, 0.5)", SFix::Pow(2, SFix::kHalf), SFix::Pow2(SFix::kHalf).rawValue},
        {"Pow(0, 2)", SFix::Pow(0, 2), 0},
        {"Sin(0)", SFix::Sin(0), 0},
        {"Sin(pi/2)", SFix::Sin(kPiOver2), 65536},
        {"Sin(pi)", SFix::Sin(kPi), 0},
        {"Sin(3/2 pi)", SFix::Sin(kPi + kPiOver2), -65536},
        {"Sin(-2 pi)", SFix::Sin(-SFix::kPiTimes2), 0},
        {"Cos(0)", SFix::Cos(0), 65536},
        {"Cos(pi/2)", SFix::Cos(kPiOver2), 0},
        {"Atan2(0, 0)", SFix::Atan2(0, 0), 0},
        {"Atan2(1, 0)", SFix::Atan2(1, 0), 102943},
        {"Atan2(-1, 0)", SFix::Atan2(-1, 0), -102943},
        {"Atan2(0, -1)", SFix::Atan2(0, -1), 205887},
        {"Atan2 close to the y axis", SFix::Atan2(100000, Raw(-1)), 102943},
        {"Atan2 close to the lower y axis", SFix::Atan2(-100000, Raw(1)), -102944},
        {"Acos(0)", SFix::Acos(0), 102943},
        {"Acos(1)", SFix::Acos(1), 0},
        {"Acos(-1)", SFix::Acos(-1), 205887},
        {"Asin(1)", SFix::Asin(1), 102943},
        {"Asin(-1)", SFix::Asin(-1), -102943},
    };
    for (const Case& c : cases)
        EXPECT_EQ(c.result.rawValue, c.raw) << c.what;
    EXPECT_NEAR(SFix::ToFloat(SFix::Atan(1)), 0.785398, 2e-4);
    EXPECT_NEAR(SFix::ToFloat(SFix::Atan(-3)), -1.249046, 2e-4);
    EXPECT_NEAR(SFix::ToFloat(SFix::Pow(3, SFix(5) / 2)), 15.588, 0.01);
}

TEST(SFix, SqrtEqualsItsTenNewtonSteps)
{
    // Newton's method on raw values, starting from half the input. For raw 2 the guesses run 1,
    // 65536, 32769, 16386 and so on, and the tenth step leaves 364 where the root is 362. Raw 0
    // and 1 start at 0, which ends the loop before it divides by zero.
    const auto newtonRoot = [](int64_t raw) {
        const int64_t first = raw >> 1;
        int64_t guess = first;
        for (int i = 0; i < 10 && guess != 0; ++i) {
            guess = ((raw << 16) / guess + guess) >> 1;
            // The start value was already the root, as 2 is for 4, and further steps would repeat
            // it.
            if (guess == first) break;
        }
        return guess;
    };
    // Below 2^46 the shift by 16 in newtonRoot stays within int64_t. The step is 1 up to 100000
    // and then grows with raw, so small values are all covered and large ones sampled.
    for (int64_t raw = 0; raw < int64_t{1} << 46; raw += 1 + raw / 100000)
        ASSERT_EQ(SFix::Sqrt(Raw(raw)).rawValue, newtonRoot(raw)) << raw;
}

TEST(SFix, ReducesAnglesToTheFirstQuadrant)
{
    // The result is the rest within a quarter turn, and the flags tell what was taken off:
    // mirrored stands for pi / 2, after which the sine falls as it rose, and secondHalf for pi,
    // which negates it. So pi / 2 itself gives 0 and mirrored.
    bool mirrored, secondHalf;
    // 2 pi - 10 raw units, less pi and pi / 2.
    EXPECT_EQ(SFix::ClampSinValue(Raw(-10), mirrored, secondHalf).rawValue, 411774 - 10 - 205887 - 102943);
    EXPECT_TRUE(mirrored);
    EXPECT_TRUE(secondHalf);
    EXPECT_EQ(SFix::ClampSinValue(kPiOver2, mirrored, secondHalf), 0);
    EXPECT_TRUE(mirrored);
    EXPECT_FALSE(secondHalf);
}

TEST(SFix, ThrowsWhereThereIsNoResult)
{
    EXPECT_THROW(SFix::Acos(Raw(65537)), std::out_of_range);
    EXPECT_THROW(SFix::Asin(Raw(-65537)), std::out_of_range);
    // This would be 1 / 0. The division operator returns 0 for that, but Pow throws.
    EXPECT_THROW(SFix::Pow(0, -1), std::domain_error);
    // Unlike FixRandom::Range, Random rejects an empty range.
    try {
        SFix::Random(2, 2);
        ADD_FAILURE();
    } catch (const std::out_of_range& error) {
        EXPECT_STREQ(error.what(), "max must be > min!");
    }
}

TEST(SFix, ReadsAndWritesText)
{
    // The sign must survive a whole part of 0, as in -0.5. The rest below one raw unit is dropped:
    // 0.1234567 * 65536 is 8090.9 and gives 8090.
    const std::pair<const char*, int64_t> good[] = {
        {"1.5", 98304}, {"-1.5", -98304},    {"-0.5", -32768}, {".5", 32768},
        {"2.", 131072}, {"0.1234567", 8090}, {" 3\t", 196608}, {"+7", 458752},
    };
    for (const auto& [text, raw] : good) {
        SFix value;
        EXPECT_TRUE(SFix::TryParse(text, value)) << text;
        EXPECT_EQ(value.rawValue, raw) << text;
    }
    for (const char* text : {"", "  ", "1.2.3", "-.5", "-", "x", "1x", "1.x", "+-1", "99999999999999999999"}) {
        // Starts at 1 so that the 0 written on failure shows.
        SFix value = 1;
        EXPECT_FALSE(SFix::TryParse(text, value)) << text;
        EXPECT_EQ(value, 0) << text;
    }

    // Decimals after the fourth are cut off, not rounded: 6553 / 65536 is 0.09999 and prints as
    // 0.0999. The minus sign stays even if the digits are all 0.
    const std::pair<int64_t, const char*> texts[] = {{98304, "1.5000"}, {-98304, "-1.5000"}, {1, "0.0000"},
                                                     {-1, "-0.0000"},   {6553, "0.0999"},    {65536 / 50, "0.0199"}};
    for (const auto& [raw, text] : texts)
        EXPECT_EQ(Raw(raw).ToString(), text);
}
