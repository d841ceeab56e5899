#include "math/HungarianSolver.h"

#include <benchmark/benchmark.h>

#include <random>
#include <vector>

using namespace drevan;

/// Assigns players to slots as teams do it: with distances in 0.1 m, and a percentage of the pairs forbidden.
static void Assign(benchmark::State& state)
{
    const auto size = static_cast<int32_t>(state.range(0));
    const auto forbidden = static_cast<uint32_t>(state.range(1));
    std::mt19937 random(1);
    std::vector<std::vector<int32_t>> problems(64, std::vector<int32_t>(size * size));
    for (auto& costs : problems) {
        for (int32_t& cost : costs)
            cost = random() % 100 < forbidden ? 50000 : random() % 800;
    }
    AssignmentMatrix matrix;
    size_t next = 0;
    for (auto _ : state) {
        HungarianSolver::Load(matrix, HungarianSolver::ToRows(problems[next++ % 64], size, size), size, size,
                              HungarianSolver::Minimise);
        benchmark::DoNotOptimize(HungarianSolver::Solve(matrix));
    }
}
BENCHMARK(Assign)->Args({11, 0})->Args({11, 70})->Args({10, 90});
