#pragma once

#include "math/LazySingleton.h"

#include <array>
#include <cstdint>
#include <span>

namespace drevan {

/// A square table of costs and the pairs that HungarianSolver chose in it.
struct AssignmentMatrix {
    static constexpr int32_t kMaxSize = 11;
    using Rows = std::array<std::array<int32_t, kMaxSize>, kMaxSize>;

    static AssignmentMatrix& Instance() { return LazySingleton<AssignmentMatrix>::Instance(); }
    static void Release() { LazySingleton<AssignmentMatrix>::Reset(); }

    int32_t rowCount = kMaxSize;
    int32_t columnCount = kMaxSize;
    Rows costs{};
    Rows marks{}; // 1 for a chosen pair, else 0
};

/// Pairs each row with one column so that the sum of their costs is least. Which of several equally good answers it
/// finds is part of the game: all players of a match must see the same one.
class HungarianSolver {
public:
    enum Mode : int32_t { Minimise = 0, Maximise = 1 };

    /// Lays out row after row in a table that the next call overwrites.
    static const AssignmentMatrix::Rows& ToRows(std::span<const int32_t> values, int32_t rows, int32_t columns);

    /// Fills the matrix, made square with costs of 0, and returns its size.
    static int32_t Load(AssignmentMatrix& matrix, const AssignmentMatrix::Rows& input, int32_t rows, int32_t columns,
                        Mode mode);

    /// Marks the chosen pairs and returns the sum of their costs. The costs are left reduced by it.
    static int32_t Solve(AssignmentMatrix& matrix);

    /// Forgets what a match has left behind.
    static void ReleaseStatics();
};

} // namespace drevan
