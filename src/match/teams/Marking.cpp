// Who marks whom.

#include "match/Match.h"
#include "match/teams/ScoredPlayer.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/FixSegment.h"

namespace drevan {

// Takes the threats from the most dangerous down and gives each the mate who scores best among
// those still free, so an early choice isn't undone for a better total. The goalkeeper loses his
// old target too, but gets no new one.
void TeamAi::AssignMarkers()
{
    constexpr size_t kMaxMarked = 3;
    PlayerList mates = team.CollectActivePlayers();
    for (MatchPlayer* mate : mates)
        mate->SetMarkTargetIndex(kNobody);
    erase_if(mates, [](const MatchPlayer* mate) { return mate->IsGoalkeeper(); });

    for (const MatchPlayer* threat : MostDangerous(kMaxMarked)) {
        MatchPlayer** best = nullptr;
        SFix bestScore;
        for (MatchPlayer*& mate : mates) {
            const SFix score = MarkerScore(*mate, *threat);
            // The first mate is taken whatever his score, and on a tie the earlier one in the list
            // stays.
            if (best && score <= bestScore) continue;
            bestScore = score;
            best = &mate;
        }
        if (!best) return;
        (*best)->SetMarkTargetIndex(threat->GetPlayerIndex());
        mates.erase(best);
    }
}

PlayerList TeamAi::MostDangerous(size_t count) const
{
    const MatchTeam& opponent = team.Opponent();
    const int64_t halfLength = GameDefines::pitchHalfWL;
    const IntVector3 goal = {(halfLength - 20000) * team.OwnGoalSide(), 0, 0};
    // Draws the point a fifth of the way from the goal to the ball, so opponents on the ball's
    // side rank higher.
    const IntVector3 danger = goal * 8 / 10 + match.ball.PredictL(100).Flat() * 2 / 10;

    FixedList<ScoredPlayer, kMaxPlayers> ranking;
    for (MatchPlayer* player : opponent.CollectActivePlayers()) {
        const int64_t distance = IntVector3::Distance(player->Position(), danger);
        const SFix score = (1 - FixMath::InverseLerpToSFix(distance, 0, 2 * halfLength)) * 0.95_fix;
        const bool leads = player == &opponent.ActivePlayer();
        // At half the pitch's length from the point, the opponents' active player scores 0.475 +
        // 0.05 = 0.525, another player 0.475.
        ranking.push_back({player, score + (leads ? 0.05_fix : 0)});
    }
    // The index settles equal scores, which the sort alone would leave in no fixed order.
    std::ranges::sort(
        ranking, {}, [](const ScoredPlayer& entry) { return std::pair(-entry.Score, entry.Player->GetPlayerIndex()); });

    PlayerList players;
    for (size_t i = 0; i < std::min(count, ranking.size()); ++i)
        players.push_back(ranking[i].Player);
    return players;
}

SFix TeamAi::MarkerScore(const MatchPlayer& mate, const MatchPlayer& threat) const
{
    const IntVector3 marker = mate.PositionIn(100), marked = threat.PositionIn(100);
    const IntVector3 toGoal = team.OwnGoalVector();
    const IntVector3 goal = {team.OwnGoalSide() * GameDefines::pitchHalfWL, 0, 0};

    // The best marker stands 2 m behind the opponent, on the straight way to the goal. The distance from the opponent
    // to a line across the pitch through the marker tells how close the marker is to that place.
    const int64_t reach = FixMath::Clamp(IntVector3::Distance(goal, marker), 40000, 140000);
    const IntVector3 middle = marker - toGoal / 2;
    // The sign turns the line round when the teams change ends, so one side test serves both. A
    // shorter reach makes the same offset count for more: 1 m sideways gives along = 0.625 at
    // 40000, but about 0.536 at 140000.
    const IntVector3 across = {0, team.OwnGoalSide() * reach, 0};
    const FixSegment line(middle - across, middle + across);
    const bool isGoalSide = line.IsOnLeft(marked);
    SFix along;
    int64_t distance = line.ClosestPoint(marked, along);
    if (isGoalSide) distance = std::abs(distance - 20000);
    const SFix farness = SFix::Sqrt(FixMath::InverseLerpToSFix(distance, 0, 600000));
    const SFix sideways = SFix::Sqrt(SFix::Clamp(SFix::Abs(along * 2 - 1), 0, 1));

    // The marker should also block the opponent's way to the goal.
    const IntVector3 toMarked = (marked - marker).NormalizedOr(IntVector3::AxisZ);
    const int64_t cosine = IntVector3::Dot(toMarked, (goal - marked).Normalized());
    // The cosine is -1 when the marker stands right between opponent and goal, which makes
    // openness 0. Max keeps a rounding error from putting a negative number under the root.
    const SFix openness = SFix::Sqrt(SFix::Max(FixMath::Unscaled(cosine) / 2 + 0.5_fix, 0));

    SFix score = SFix::Clamp(1 - farness / 2 - sideways / 2 - openness / 5, 0, 1);
    if (!isGoalSide) score *= 0.6_fix;
    const int64_t between = IntVector3::Distance(marker, marked);
    const SFix closeness = 1 - FixMath::InverseLerpToSFix(between, 0, 2 * GameDefines::pitchHalfWL);
    // Closeness still ranks markers whose score has been clamped to 0.
    return score * 8 / 10 + closeness * 2 / 10;
}

} // namespace drevan
