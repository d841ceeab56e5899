#include "math/HungarianSolver.h"

#include <algorithm>
#include <limits>

namespace drevan {

namespace {

constexpr int32_t kNone = -1;
constexpr int32_t kFar = std::numeric_limits<int32_t>::max();

AssignmentMatrix::Rows inputRows;

/// The working state for solving one matrix. The potentials keep every reduced cost at 0 or more, and only pairs with a
/// reduced cost of 0 are matched. Each stage grows a forest of alternating paths from the unmatched rows until it
/// reaches an unmatched column, which matches one more row.
class Assignment {
public:
    explicit Assignment(AssignmentMatrix& matrix) : costs(matrix.costs), size(matrix.rowCount) {}

    /// Subtracts from each column its lowest cost, and returns the sum of these costs.
    int32_t ReduceColumns()
    {
        int32_t subtracted = 0;
        for (int32_t c = 0; c < size; ++c) {
            int32_t least = costs[0][c];
            for (int32_t r = 1; r < size; ++r)
                least = std::min(least, costs[r][c]);
            for (int32_t r = 0; r < size; ++r)
                costs[r][c] -= least;
            subtracted += least;
        }
        return subtracted;
    }

    void MatchGreedily()
    {
        rowColumn.fill(kNone);
        columnRow.fill(kNone);
        for (int32_t r = 0; r < size; ++r) {
            rowPotential[r] = *std::min_element(costs[r].begin(), costs[r].begin() + size);
            for (int32_t c = 0; c < size && rowColumn[r] == kNone; ++c) {
                if (costs[r][c] == rowPotential[r] && columnRow[c] == kNone) Match(r, c);
            }
        }
    }

    void MatchTheRest()
    {
        while (PlantForest())
            GrowForest();
    }

    bool IsOptimal() const
    {
        for (int32_t r = 0; r < size; ++r) {
            if (rowColumn[r] == kNone || ReducedCost(r, rowColumn[r]) != 0) return false;
            for (int32_t c = 0; c < size; ++c) {
                if (ReducedCost(r, c) < 0) return false;
            }
        }
        return true;
    }

    /// Marks the chosen pairs and replaces all costs with the reduced ones. Returns by how much this lowered the total
    /// cost of the chosen pairs.
    int32_t Finish(AssignmentMatrix::Rows& marks)
    {
        int32_t subtracted = 0;
        for (int32_t r = 0; r < size; ++r) {
            marks[r][rowColumn[r]] = 1;
            for (int32_t c = 0; c < size; ++c)
                costs[r][c] = ReducedCost(r, c);
            subtracted += rowPotential[r] - columnPotential[r];
        }
        return subtracted;
    }

private:
    using Line = AssignmentMatrix::Rows::value_type;

    int32_t ReducedCost(int32_t r, int32_t c) const { return costs[r][c] - rowPotential[r] + columnPotential[c]; }

    void Match(int32_t r, int32_t c)
    {
        rowColumn[r] = c;
        columnRow[c] = r;
    }

    /// Starts a stage from the unmatched rows. Returns false if there are none.
    bool PlantForest()
    {
        columnSlack.fill(kFar);
        openCount = 0;
        for (int32_t r = 0; r < size; ++r) {
            if (rowColumn[r] == kNone) openRows[openCount++] = r;
        }
        return openCount > 0;
    }

    void GrowForest()
    {
        for (int32_t explored = 0;;) {
            while (explored < openCount) {
                if (ExploreRow(openRows[explored++])) return;
            }
            if (ShiftPotentials()) return;
        }
    }

    /// Returns true if the row reaches an unmatched column.
    bool ExploreRow(int32_t r)
    {
        for (int32_t c = 0; c < size; ++c) {
            if (columnSlack[c] == 0) continue;
            const int32_t cost = ReducedCost(r, c);
            if (cost >= columnSlack[c]) continue;
            columnSlack[c] = cost;
            columnParent[c] = r;
            if (cost == 0 && Reach(c)) return true;
        }
        return false;
    }

    /// Reduces the cheapest edge that leads out of the forest to 0. Returns true if it reaches an unmatched column.
    bool ShiftPotentials()
    {
        int32_t step = kFar;
        for (int32_t c = 0; c < size; ++c) {
            if (columnSlack[c] != 0) step = std::min(step, columnSlack[c]);
        }
        for (int32_t i = 0; i < openCount; ++i)
            rowPotential[openRows[i]] += step;
        for (int32_t c = 0; c < size; ++c) {
            if (columnSlack[c] == 0) columnPotential[c] += step;
        }
        for (int32_t c = 0; c < size; ++c) {
            if (columnSlack[c] == 0) continue;
            columnSlack[c] -= step;
            if (columnSlack[c] == 0 && Reach(c)) return true;
        }
        return false;
    }

    /// Adds the column and its row to the forest. If the column is unmatched, completes the stage and returns true.
    bool Reach(int32_t c)
    {
        if (columnRow[c] == kNone) {
            MatchAlongPath(c);
            return true;
        }
        openRows[openCount++] = columnRow[c];
        return false;
    }

    /// Matches the column to its parent, that row's former column to its own parent, and so on to the path's root.
    void MatchAlongPath(int32_t c)
    {
        while (c != kNone) {
            const int32_t r = columnParent[c];
            const int32_t former = rowColumn[r];
            Match(r, c);
            c = former;
        }
    }

    AssignmentMatrix::Rows& costs;
    const int32_t size;

    Line rowColumn;         // the column matched to the row, or kNone
    Line columnRow;         // the row matched to the column, or kNone
    Line rowPotential;      // subtracted from every cost of the row
    Line columnPotential{}; // added to every cost of the column
    Line columnSlack;       // lowest reduced cost from the forest to the column; 0 once it is in the forest
    Line columnParent;      // the forest's row that has this lowest cost
    Line openRows;          // the forest's rows, in the order in which they are explored
    int32_t openCount = 0;
};

} // namespace

const AssignmentMatrix::Rows& HungarianSolver::ToRows(std::span<const int32_t> values, int32_t rows, int32_t columns)
{
    for (int32_t r = 0; r < rows; ++r) {
        for (int32_t c = 0; c < columns; ++c)
            inputRows[r][c] = values[r * columns + c];
    }
    return inputRows;
}

int32_t HungarianSolver::Load(AssignmentMatrix& matrix, const AssignmentMatrix::Rows& input, int32_t rows,
                              int32_t columns, Mode mode)
{
    const int32_t size = std::max(rows, columns);
    matrix.rowCount = matrix.columnCount = size;
    int32_t largest = 0;
    for (int32_t r = 0; r < size; ++r) {
        for (int32_t c = 0; c < size; ++c) {
            matrix.costs[r][c] = r < rows && c < columns ? input[r][c] : 0;
            matrix.marks[r][c] = 0;
            largest = std::max(largest, matrix.costs[r][c]);
        }
    }
    if (mode == Maximise) {
        for (int32_t r = 0; r < size; ++r) {
            for (int32_t c = 0; c < size; ++c)
                matrix.costs[r][c] = largest - matrix.costs[r][c];
        }
    }
    return size;
}

int32_t HungarianSolver::Solve(AssignmentMatrix& matrix)
{
    for (auto& row : matrix.marks)
        row.fill(0);
    Assignment assignment(matrix);
    const int32_t subtracted = assignment.ReduceColumns();
    assignment.MatchGreedily();
    assignment.MatchTheRest();
    if (!assignment.IsOptimal()) return 0;
    return subtracted + assignment.Finish(matrix.marks);
}

void HungarianSolver::ReleaseStatics()
{
    AssignmentMatrix::Release();
    inputRows = {};
}

} // namespace drevan
