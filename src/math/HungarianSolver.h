#pragma once

#include "math/LazySingleton.h"

#include <array>
#include <cstdint>
#include <span>

namespace drevan {

/// A square matrix of costs, and the pairs that HungarianSolver has chosen in it.
struct AssignmentMatrix {
    static constexpr int32_t kMaxSize = 11;
    using Rows = std::array<std::array<int32_t, kMaxSize>, kMaxSize>;

    static AssignmentMatrix& Instance() { return LazySingleton<AssignmentMatrix>::Instance(); }
    static void Release() { LazySingleton<AssignmentMatrix>::Reset(); }

    int32_t rowCount = kMaxSize;
    int32_t columnCount = kMaxSize;
    Rows costs{};
    Rows marks{}; // 1 for a chosen pair, otherwise 0
};

/// Assigns each row to one column so that the total cost is as low as possible. If several solutions are equally good,
/// all devices in a match must find the same one, so don't change which one is found.
class HungarianSolver {
public:
    enum Mode : int32_t { Minimise = 0, Maximise = 1 };

    /// Copies a list of values, row after row, into a table that the next call overwrites.
    static const AssignmentMatrix::Rows& ToRows(std::span<const int32_t> values, int32_t rows, int32_t columns);

    /// Fills the matrix, padding it to a square with costs of 0, and returns its size.
    static int32_t Load(AssignmentMatrix& matrix, const AssignmentMatrix::Rows& input, int32_t rows, int32_t columns,
                        Mode mode);

    /// Marks the chosen pairs and returns their total cost. Replaces the costs in the matrix with the reduced ones.
    static int32_t Solve(AssignmentMatrix& matrix);

    /// Frees the static data that a match has left behind.
    static void ReleaseStatics();
};

} // namespace drevan
