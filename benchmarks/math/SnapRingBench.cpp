#include "math/CircularBuffer.h"
#include "math/RecyclePool.h"
#include "math/SFix.h"
#include "math/SnapRing.h"

#include <benchmark/benchmark.h>

#include <array>

using namespace drevan;

/// One predicted tick of an object with a state of 256 bytes: adds a snapshot and drops the oldest one.
static void SnapRingTick(benchmark::State& state)
{
    std::array<int64_t, 32> object{};
    SnapRing<std::array<int64_t, 32>> snaps;
    for (int i = 0; i < 30; ++i)
        snaps.Push() = object;
    for (auto _ : state) {
        ++object[0];
        snaps.Push() = object;
        snaps.Drop(true);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(SnapRingTick);

static void CircularBufferAdd(benchmark::State& state)
{
    CircularBuffer<SFix> window(600);
    SFix sum;
    for (auto _ : state) {
        if (window.IsFull()) sum -= window.Oldest();
        window.Add(1);
        benchmark::DoNotOptimize(sum += 1);
    }
}
BENCHMARK(CircularBufferAdd);

static void CircularBufferCopy(benchmark::State& state)
{
    CircularBuffer<SFix> window(600), copy(600);
    for (auto _ : state) {
        copy.CopyFrom(window);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CircularBufferCopy);

/// Takes a record and gives it back while a hundred others are in use.
static void RecyclePoolGet(benchmark::State& state)
{
    RecyclePool<IsDirtyClass> pool;
    for (int i = 0; i < 100; ++i)
        pool.Get();
    for (auto _ : state)
        pool.Get().Reset();
}
BENCHMARK(RecyclePoolGet);
