/*
 * Compares fixed-point arithmetic with plain integers and doubles, one operation at a time. The
 * initialiser of registered fills the shared arrays and registers one benchmark per Measure call
 * before main starts. Each benchmark later walks the neighbouring pairs of one array.
 */
#include "math/FixMath.h"
#include "math/IntVector3.h"
#include "math/SVector3.h"

#include <benchmark/benchmark.h>

#include <array>
#include <cmath>

using namespace drevan;

namespace {

/// Applies the operation to neighbouring values and reports the time of a single operation.
template <class T, class Operation>
void Measure(const char* name, const std::array<T, 1025>& values, Operation operation)
{
    // The array is captured by reference and read long after Measure has returned, so it must be a
    // lasting object like the globals below.
    benchmark::RegisterBenchmark(name, [&values, operation](benchmark::State& state) {
        // Points at the last value, not past it, since value[1] is read too: 1025 values make 1024
        // pairs.
        const T* last = &values.back();
        for (auto _ : state) {
            for (const T* value = values.data(); value != last; ++value) {
                auto result = operation(value[0], value[1]);
                benchmark::DoNotOptimize(result);
            }
        }
        const double operations = static_cast<double>(state.iterations()) * (values.size() - 1);
        // The rate divides by the time and the inversion turns that over: 1024 operations in 2048
        // ns show as 2 ns each.
        state.counters["each"] =
            benchmark::Counter(operations, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    });
}

struct Vector {
    double x, y, z;
};

// Needs a vector other than zero, as a length of 0 would make the factor infinite and the result
// NaN.
Vector Normalized(Vector v)
{
    const double factor = 1 / std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
    return {v.x * factor, v.y * factor, v.z * factor};
}

// Entry i of fixes, longs and doubles is the same number in three forms, so that all types work on
// the same input.
std::array<SFix, 1025> fixes;
std::array<SFix, 1025> sines;
std::array<int64_t, 1025> longs;
std::array<double, 1025> doubles;
std::array<double, 1025> doubleSines;
std::array<SVector3, 1025> fixVectors;
std::array<IntVector3, 1025> intVectors;
std::array<Vector, 1025> vectors;

/// Fills the arrays with numbers as they occur in a match: up to 100 m, never 0.
bool FillValues()
{
    FixRandom random(1);
    // A draw of 250000 gives 25 or -25. Starting at 1 instead of 0 keeps the divisions below from
    // dividing by zero.
    const auto draw = [&] { return SFix(random.Range(1, 1000000)) / 10000 * (random.Range(0, 99) < 50 ? -1 : 1); };
    for (size_t i = 0; i < fixes.size(); ++i) {
        fixes[i] = draw();
        longs[i] = fixes[i].rawValue;
        doubles[i] = SFix::ToFloat(fixes[i]);
        // Dividing by 101 rather than 100 leaves a margin: 100 becomes about 0.99, inside the
        // range that acos accepts.
        sines[i] = fixes[i] / 101; // between -1 and 1
        doubleSines[i] = SFix::ToFloat(sines[i]);
        fixVectors[i] = {draw(), draw(), draw()};
        intVectors[i] = IntVector3::FromSVector3(fixVectors[i]);
        const engine::Vector3 v = fixVectors[i].ToVec3();
        vectors[i] = {v.x, v.y, v.z};
    }
    return true;
}

// Only the side effects of the initialiser count; nothing reads the value.
[[maybe_unused]] const bool registered = [] {
    FillValues();
    Measure("add/SFix", fixes, [](SFix a, SFix b) { return a + b; });
    Measure("add/int64", longs, [](int64_t a, int64_t b) { return a + b; });
    Measure("add/double", doubles, [](double a, double b) { return a + b; });
    Measure("multiply/SFix", fixes, [](SFix a, SFix b) { return a * b; });
    Measure("multiply/int64", longs, [](int64_t a, int64_t b) { return a * b; });
    Measure("multiply/double", doubles, [](double a, double b) { return a * b; });
    Measure("compare/SFix", fixes, [](SFix a, SFix b) { return a < b; });
    Measure("compare/int64", longs, [](int64_t a, int64_t b) { return a < b; });
    Measure("compare/double", doubles, [](double a, double b) { return a < b; });
    Measure("divide/SFix", fixes, [](SFix a, SFix b) { return a / b; });
    Measure("divide/int64", longs, [](int64_t a, int64_t b) { return a / b; });
    Measure("divide/double", doubles, [](double a, double b) { return a / b; });

    // Measure passes two values, so operations on a single one ignore the second.
    Measure("sin/SFix", fixes, [](SFix a, SFix) { return SFix::Sin(a); });
    Measure("sin/FixMath", longs, [](int64_t a, int64_t) { return FixMath::SinL(a); });
    Measure("sin/double", doubles, [](double a, double) { return std::sin(a); });
    Measure("cos/SFix", fixes, [](SFix a, SFix) { return SFix::Cos(a); });
    Measure("cos/double", doubles, [](double a, double) { return std::cos(a); });
    Measure("atan2/SFix", fixes, [](SFix a, SFix b) { return SFix::Atan2(a, b); });
    Measure("atan2/FixMath", longs, [](int64_t a, int64_t b) { return FixMath::Atan2L(a, b); });
    Measure("atan2/double", doubles, [](double a, double b) { return std::atan2(a, b); });
    Measure("acos/SFix", sines, [](SFix a, SFix) { return SFix::Acos(a); });
    Measure("acos/double", doubleSines, [](double a, double) { return std::acos(a); });
    // About half of the values are negative, so SFix and double both take the absolute value
    // first, and its cost is part of the result.
    Measure("sqrt/SFix", fixes, [](SFix a, SFix) { return SFix::Sqrt(SFix::Abs(a)); });
    Measure("sqrt/FixMath", longs, [](int64_t a, int64_t) { return FixMath::ISqrt(a * a); });
    Measure("sqrt/double", doubles, [](double a, double) { return std::sqrt(std::abs(a)); });
    Measure("pow/SFix", fixes, [](SFix a, SFix) { return SFix::Pow(SFix::Abs(a), SFix::kDotSeven); });
    // A negative base with the exponent 0.7 would give NaN.
    Measure("pow/double", doubles, [](double a, double) { return std::pow(std::abs(a), 0.7); });

    Measure("normalise/SVector3", fixVectors, [](SVector3 a, SVector3) { return a.GetNormalized(); });
    Measure("normalise/IntVector3", intVectors, [](IntVector3 a, IntVector3) { return a.Normalized(); });
    Measure("normalise/double", vectors, [](Vector a, Vector) { return Normalized(a); });
    return true;
}();

} // namespace
