/*
 * Solves small assignment problems and compares the total cost and the chosen pairs. ToRows cuts a
 * flat list into rows, Load fills the matrix from them and returns its size, and Solve returns the
 * total and leaves its choice in the marks, where Pairs reads it. The calls need this order.
 */
#include "math/HungarianSolver.h"

#include <gtest/gtest.h>

#include <vector>

using namespace drevan;

namespace {
/// Returns the marked column of each row.
std::vector<int> Pairs(const AssignmentMatrix& matrix)
{
    std::vector<int> columns;
    for (int row = 0; row < matrix.rowCount; ++row) {
        for (int column = 0; column < matrix.columnCount; ++column) {
            if (matrix.marks[row][column]) columns.push_back(column);
        }
    }
    return columns;
}
} // namespace

TEST(HungarianSolver, FindsTheCheapestPairsDeterministically)
{
    // In {4, 1, 2, 3} the rows are 4 1 and 2 3: the pairs {1, 0} cost 1 + 2 = 3, the other way 4 +
    // 3 = 7.
    struct {
        int total;
        std::vector<int> pairs; ///< the column for each row
        std::vector<int> costs; ///< row by row
    } const cases[] = {
        {7, {0}, {7}},
        {3, {1, 0}, {4, 1, 2, 3}},
        {10, {2, 1, 0}, {1, 2, 3, 2, 4, 6, 3, 6, 9}},
        {33, {0, 2, 1}, {10, 19, 8, 10, 18, 7, 13, 16, 9}},
        // From here on several solutions have the same cost.
        {15, {0, 1, 2}, {5, 5, 5, 5, 5, 5, 5, 5, 5}},
        {8, {0, 4, 3, 2, 1}, {1, 3, 3, 2, 2, 2, 3, 2, 3, 3, 2, 3, 2, 1, 3, 1, 3, 1, 2, 2, 3, 2, 2, 3, 3}},
        {7, {4, 2, 0, 3, 1}, {2, 1, 2, 1, 2, 2, 3, 2, 2, 2, 1, 1, 3, 3, 3, 1, 2, 3, 1, 3, 2, 1, 2, 1, 3}},
        {6, {3, 2, 0, 1, 4}, {3, 3, 2, 1, 2, 2, 1, 1, 1, 1, 1, 1, 1, 2, 1, 3, 1, 3, 3, 2, 2, 1, 2, 1, 2}},
    };
    // One matrix serves cases of different sizes, so Load must leave nothing behind from the case
    // before.
    AssignmentMatrix matrix;
    for (const auto& c : cases) {
        const int size = static_cast<int>(c.pairs.size());
        const auto& rows = HungarianSolver::ToRows(c.costs, size, size);
        EXPECT_EQ(HungarianSolver::Load(matrix, rows, size, size, HungarianSolver::Minimise), size);
        EXPECT_EQ(HungarianSolver::Solve(matrix), c.total);
        EXPECT_EQ(Pairs(matrix), c.pairs);
    }
}

TEST(HungarianSolver, PadsAndMaximises)
{
    AssignmentMatrix matrix;
    // The third row is added at no cost: 1 + 2 is the whole total, and the added row takes column
    // 2, which is left over.
    const std::vector<int> wide{5, 1, 9, 2, 1, 9};
    EXPECT_EQ(HungarianSolver::Load(matrix, HungarianSolver::ToRows(wide, 2, 3), 2, 3, HungarianSolver::Minimise), 3);
    EXPECT_EQ(HungarianSolver::Solve(matrix), 3);
    EXPECT_EQ(Pairs(matrix), (std::vector{1, 0, 2}));

    const std::vector<int> gains{1, 9, 9, 1};
    HungarianSolver::Load(matrix, HungarianSolver::ToRows(gains, 2, 2), 2, 2, HungarianSolver::Maximise);
    EXPECT_EQ(HungarianSolver::Solve(matrix), 0); // a cost is the highest gain minus its own
    EXPECT_EQ(Pairs(matrix), (std::vector{1, 0}));
}
