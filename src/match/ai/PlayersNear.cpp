/*
 * Picks players of one team by their place on the pitch, and derives the offside line and the best
 * player to switch to from such places. The ranked queries share one helper, which sorts by a key
 * that each query supplies; the switch target is then chosen from the ranked list around a
 * computed point. Nothing is stored between calls. Most queries use true positions; only the
 * offside line uses a perception frame.
 */
#include "match/ai/PlayersNear.h"

#include "data/PitchAreaMgr.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/ScoredIndex.h"

namespace drevan {

namespace AiEvaluator {

namespace {

/// Returns the players with the lowest keys, the lowest first. Leaves out players for whom `keyOf` returns no key.
/// Players with equal keys stay in the team's order.
template <class KeyOf>
PlayerList Lowest(const MatchTeam& team, size_t maxCount, KeyOf keyOf)
{
    FixedList<ScoredIndex, kMaxPlayers> ranking;
    const auto& players = team.Players();
    for (size_t i = 0; i < players.size(); ++i) {
        if (!players[i]->IsActive()) continue;
        // Keeps the place in the team's list rather than the player, as the sort needs it to break
        // ties.
        if (const std::optional<int64_t> key = keyOf(*players[i])) ranking.push_back({*key, static_cast<int32_t>(i)});
    }
    // This sort may reorder equal elements, so the index is part of the key; that keeps the team's
    // order among equals.
    std::ranges::sort(ranking, {}, [](const ScoredIndex& entry) { return std::pair(entry.Key, entry.Index); });
    PlayerList result;
    // There may be fewer players than were asked for.
    for (size_t i = 0; i < std::min(maxCount, ranking.size()); ++i)
        result.push_back(players[ranking[i].Index]);
    return result;
}

} // namespace

PlayerList PlayersWithin(const MatchTeam& team, IntVector3 point, int64_t radius)
{
    // A radius of 15 becomes 150000, and 150000 stays as it is. Zero stays zero and lets every
    // active player through below.
    const int64_t reach = radius < 1000 ? radius * 10000 : radius;
    PlayerList result;
    for (MatchPlayer* player : team.Players()) {
        if (!player->IsActive()) continue;
        // Squares are compared to avoid a root. A player exactly on the radius counts.
        if (reach == 0 || (player->Position() - point).SqrLength() <= reach * reach) result.push_back(player);
    }
    return result;
}

MatchPlayer* NearestTeammate(const MatchTeam& team, IntVector3 point, bool skipUserControlled,
                             const MatchPlayer* except)
{
    MatchPlayer* nearest = nullptr;
    int64_t least = INT64_MAX;
    for (MatchPlayer* player : team.Players()) {
        if (!player->IsActive() || player == except) continue;
        if (skipUserControlled && team.IsUserControlled(player->GetPlayerIndex())) continue;
        const int64_t distance = (player->Position() - point).SqrLength();
        // With equal distances, the first in the team's order stays. If everybody is skipped, the
        // result is null.
        if (distance >= least) continue;
        least = distance;
        nearest = player;
    }
    return nearest;
}

PlayerList NearestTeamPlayers(const MatchTeam& team, IntVector3 point, size_t maxCount, bool skipUserControlled,
                              int64_t maxDistance, PlayerRole except)
{
    return Lowest(team, maxCount, [&](const MatchPlayer& player) -> std::optional<int64_t> {
        if (skipUserControlled && team.IsUserControlled(player.GetPlayerIndex())) return {};
        // Looks at the role of the home slot. PlayerRole::Count excludes nobody.
        if (except != PlayerRole::Count && player.GetFormationEntry().role == except) return {};
        const int64_t distance = (player.Position() - point).SqrLength();
        // Unlike in PlayersWithin(), a player exactly at the limit is left out.
        if (maxDistance != 0 && distance >= maxDistance * maxDistance) return {};
        return distance;
    });
}

PlayerList PlayersNearestToLine(const MatchTeam& team, int64_t xInMetres, size_t maxCount, bool skipUserControlled)
{
    return Lowest(team, maxCount, [&](const MatchPlayer& player) -> std::optional<int64_t> {
        if (skipUserControlled && team.IsUserControlled(player.GetPlayerIndex())) return {};
        // The difference is signed: for a line at 50 m, players at x = 30, 40 and 52 m get 20, 10
        // and -2 m, so the one beyond the line comes first. The line's own term is the same for
        // everybody and doesn't change the order.
        return (xInMetres * 10000 - player.Position().x) * FixMath::SignNonZeroL(xInMetres);
    });
}

bool IsInAreas(const MatchPlayer& player, int32_t areaSet)
{
    return PitchAreaMgr::IsAreaInSet(player.PitchArea(), player.GetTeam().OwnGoalSide(), areaSet);
}

int64_t OffsideLine(const Match& match, const PerceptionFrame& frame, int32_t defendingTeam, int32_t lookAheadMs)
{
    // Depths are measured towards the defended goal.
    const int64_t end = match.TeamAt(defendingTeam).OwnGoalSide();
    int64_t last = INT64_MIN, line = 0;
    for (const PlayerImage& image : frame.TeamImages(defendingTeam)) {
        const int64_t depth = end * image.PositionIn(lookAheadMs).x;
        // Has to run before `last` is updated, so that `line` becomes the second-deepest value.
        // Depths of 30, 45 and 40 m give a line of 0, then 30, then 40, with `last` at 45. The
        // starting value 0 is the halfway line.
        line = std::max(line, std::min(depth, last));
        last = std::max(last, depth);
    }
    // A ball deeper than the second-last defender moves the line with it. Without a viewer, no
    // feint distorts it.
    line = std::max(line, end * frame.PredictedBall(0, nullptr).x);
    // Multiplying by the side again turns the depth back into an x of the pitch.
    return end * std::min(line, GameDefines::pitchHalfWL);
}

MatchPlayer* LastDefender(const MatchTeam& team, const Ball& ball)
{
    if (team.IsAttacking()) return nullptr;
    const int64_t end = team.OwnGoalSide();
    MatchPlayer* last = nullptr;
    for (MatchPlayer* player : team.Players()) {
        if (!player->IsActive() || player->IsGoalkeeper()) continue;
        if (end * player->Position().x <= end * ball.CurrentPos().x) continue;
        // A second player behind the ball means that nobody is the last one.
        if (last) return nullptr;
        last = player;
    }
    return last;
}

MatchPlayer* SwitchTargetDefender(const MatchTeam& team, bool skipUserControlled)
{
    const Match& match = team.GetMatch();
    const MatchPlayer* owner = match.BallOwner();
    const IntVector3 ballSoon = match.ball.PredictL(100).Flat();
    // With an owner, play is taken to be midway between him and the ball.
    const IntVector3 play = owner ? owner->Position() / 2 + ballSoon / 2 : ballSoon;

    // The stronger the team is at the ball, the further forward it looks for a player.
    const IntVector3 centre = {play.x, play.y * 8 / 10, 0};
    const IntVector3 eightMetresBack = team.OwnGoalVector() * 8;
    // Leans 40% towards the active player, so that a cautious switch stays near him.
    const IntVector3 behind = (centre + eightMetresBack) * 0.6_fix + team.ActivePlayer().Position() * 0.4_fix;
    const IntVector3 ahead = centre - eightMetresBack;
    // A momentum of 1 and a reach ratio of 1 give 0.1 + 0.4 = 0.5. `forward` is then 0.5 as well
    // and the share about 0.35, so the search point lies about a third of the way from `behind` to
    // `ahead`. At a ratio of 0.5 or less, the same momentum gives a share of 0.
    const SFix strength =
        (team.Momentum() - 0.5_fix) / 5 + SFix::Clamp(team.BallReachRatio() - 0.5_fix, 0, 1) * 0.8_fix;
    const SFix forward = SFix::Clamp((strength - 0.5_fix) * 2 + 0.5_fix, 0, 1);
    const SFix share = SFix::Clamp(SFix::Pow(forward, 1.5_fix), 0, 1);

    PlayerList candidates = NearestTeamPlayers(team, behind * (1 - share) + ahead * share, 2, skipUserControlled);
    // Goalkeepers are removed after the two nearest have been picked, so there may be only one
    // candidate left.
    erase_if(candidates, [](const MatchPlayer* player) { return player->IsGoalkeeper(); });
    if (candidates.empty()) return nullptr;

    // If an opponent has the ball, prefer a player who can get between him and the goal.
    if (owner && &owner->GetTeam() != &team) {
        const IntVector3 goal = {team.OwnGoalSide() * GameDefines::pitchHalfWL, 0, 0};
        const auto toGoalSoon = [&](const MatchPlayer& player) {
            return IntVector3::Distance(goal, player.PositionIn(500));
        };
        const int64_t ownersDistance = toGoalSoon(*owner);
        // Allows 10% more than the owner's distance, at most 3 m, plus 1 m. An owner 20 m from
        // goal gives 23 m, one at 40 m gives 44 m.
        const int64_t enough = ownersDistance + std::clamp<int64_t>(ownersDistance / 10, 0, 30000) + 10000;
        for (MatchPlayer* player : candidates) {
            if (toGoalSoon(*player) <= enough) return player;
        }
    }
    // If nobody can get goal-side, the candidate nearest to the search point is taken.
    return candidates.front();
}

} // namespace AiEvaluator

} // namespace drevan
