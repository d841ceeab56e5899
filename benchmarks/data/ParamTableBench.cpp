/*
 * Times copying a table of sixteen entries and reading one of them by name.
 */
#include "data/ParamTable.h"

#include <benchmark/benchmark.h>

using namespace drevan;

static ParamTable SixteenTactics()
{
    ParamTable table;
    // Runs from 'a' to 'p', as 'q' is excluded: sixteen names that differ only in the last letter.
    for (char c = 'a'; c < 'q'; ++c)
        table.SetFix(std::string("DribbleOffensiveness") + c, 1);
    return table;
}

static void ParamTableCopy(benchmark::State& state)
{
    const ParamTable table = SixteenTactics();
    ParamTable copy;
    for (auto _ : state) {
        copy = table;
        benchmark::ClobberMemory();
    }
}
BENCHMARK(ParamTableCopy);

static void ParamTableGetFix(benchmark::State& state)
{
    const ParamTable table = SixteenTactics();
    for (auto _ : state)
        benchmark::DoNotOptimize(table.GetFix("DribbleOffensivenessp"));
}
BENCHMARK(ParamTableGetFix);
