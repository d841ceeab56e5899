// Players who have left their position for the ball swap slots, so that the team is back in shape as soon as possible.

#include "match/Match.h"
#include "math/HungarianSolver.h"

namespace drevan {

namespace {

constexpr int32_t kForbidden = 50000; // in units of 0.1 m: more than all players could have to run together

/// Assigns the slots with the least total running, using only distances below the limit. Returns false if it can't.
bool Solve(AssignmentMatrix& matrix, AssignmentMatrix::Rows costs, int32_t count, int32_t limit)
{
    for (auto& row : costs) {
        for (int32_t& cost : row)
            cost = cost < limit ? cost : kForbidden;
    }
    HungarianSolver::Load(matrix, costs, count, count, HungarianSolver::Minimise);
    return HungarianSolver::Solve(matrix) < kForbidden;
}

} // namespace

void TeamAi::ReassignSlots()
{
    PlayerList players = team.CollectActivePlayers();
    const auto keeper = std::ranges::find_if(players, &MatchPlayer::IsGoalkeeper);
    if (keeper != players.end()) players.erase(keeper);
    if (players.size() < 2) return;

    const auto count = static_cast<int32_t>(players.size());
    AssignmentMatrix::Rows costs = {}; // [slot][player], the player's distance in units of 0.1 m
    FixedList<int32_t, AssignmentMatrix::kMaxSize * AssignmentMatrix::kMaxSize> ranking;
    for (int32_t slot = 0; slot < count; ++slot) {
        const IntVector3 target = FormationTarget(*players[slot], false);
        for (int32_t i = 0; i < count; ++i) {
            const IntVector3 predicted = players[i]->PositionIn(500);
            costs[slot][i] = static_cast<int32_t>((IntVector3::Distance(predicted, target) + 500) / 1000);
            ranking.push_back(costs[slot][i]);
        }
    }
    std::ranges::sort(ranking);

    // Nobody should have to run far, so the longest distances are only allowed if there is no solution without them.
    AssignmentMatrix matrix;
    for (size_t allowed = count; !Solve(matrix, costs, count, ranking[allowed]); allowed += 5) {
        if (allowed + 5 < ranking.size()) continue;
        Solve(matrix, costs, count, INT32_MAX);
        break;
    }
    for (int32_t slot = 0; slot < count; ++slot) {
        for (int32_t i = 0; i < count; ++i) {
            if (matrix.marks[slot][i]) players[i]->SetFormationSlot(players[slot]->HomeSlotNumber());
        }
    }
}

} // namespace drevan
