// Where a team's players stand at a set piece, and who takes it.

#include "data/MatchData.h"
#include "data/StoryMatchDefine.h"
#include "match/Match.h"
#include "match/teams/SetPieceBlocks.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

// Normalized vectors are 10000 long, which is 1 m in pitch units. Multiplying one by a number of
// metres therefore gives a distance that can be added to a position.
constexpr SFix kWallDistance = 9.15_fix; // metres

/// Places the players of one team. Placements draw random numbers, so their order affects the match.
class Placement {
public:
    Placement(MatchTeam& team, const Restart& restart) : match(team.GetMatch()), team(team), restart(restart) {}

    void PlaceKeepers();
    void PlaceOutfield();
    void BuildWall();
    void PlaceTaker(MatchPlayer& taker);
    /// Moves players away who are too close to the ball.
    void ClearBall(const MatchPlayer* taker);

private:
    /// Places a player on the pitch, where no team-mate stands yet. Only the taker may stand outside.
    void Place(MatchPlayer& man, IntVector3 point);
    bool IsTaken(const MatchPlayer& man, IntVector3 point) const;

    IntVector3 PointFor(const MatchPlayer& man) const;
    IntVector3 KickOffPoint(const MatchPlayer& man) const;
    IntVector3 FreeKickPoint(IntVector3 point) const;
    IntVector3 PenaltyPoint(IntVector3 point) const;
    IntVector3 TakerPoint(const MatchPlayer& taker) const;

    Match& match;
    MatchTeam& team;
    const Restart restart;
    // The two members initialised from restart must stay below it, because members are initialised
    // in the order of their declaration.
    const IntVector3 ball = restart.ball;
    const int32_t ownEnd = restart.ownGoalSide;
    const int64_t halfLength = GameDefines::pitchHalfWL, halfWidth = GameDefines::pitchHalfHL;
    // Those who already have their place. Only they can block a point, so whoever is placed first
    // keeps it.
    PlayerList placed;
};

void Placement::Place(MatchPlayer& man, IntVector3 point)
{
    point.x = FixMath::Clamp(point.x, -halfLength, halfLength);
    point.y = FixMath::Clamp(point.y, -halfWidth, halfWidth);
    // Looks for a free point in steps of 1 m along y, at first away from the ball. At the
    // touchline the direction turns, and the search goes back past the taken points to the other
    // side.
    int64_t step = FixMath::SignNonZeroL(point.y - ball.y) * 10000;
    while (IsTaken(man, point)) {
        if (std::abs(point.y + step) > halfWidth) step = -step;
        point.y += step;
    }
    man.PlaceAt(point, ball);
    // A player can be placed more than once, for example first in the formation and then in the
    // wall, but is listed once.
    if (!placed.Contains(&man)) placed.push_back(&man);
}

bool Placement::IsTaken(const MatchPlayer& man, IntVector3 point) const
{
    // Only exactly the same point counts as taken. The player himself is left out, so he can be
    // placed again where he stands.
    return std::ranges::any_of(placed,
                               [&](const MatchPlayer* mate) { return mate != &man && mate->Position() == point; });
}

void Placement::PlaceKeepers()
{
    // Just in front of the goal line, at 98% of the half length.
    const int64_t x = halfLength * ownEnd * 98 / 100;
    for (MatchPlayer* keeper : team.CollectByRole(PlayerRole::GK)) {
        Place(*keeper, {x, 0, 0});
        // The wall covers the side of the goal that is nearer to the ball, and the goalkeeper the other one.
        if (restart.kind == SetPieceType::FreeKick && !restart.isOurs)
            Place(*keeper, {x, -FixMath::SignNonZeroL(ball.y) * 10000, 0});
    }
}

void Placement::PlaceOutfield()
{
    if (restart.kind == SetPieceType::KickOff || restart.kind == SetPieceType::Tutorial)
        match.outbox.Send(CameraReset{});
    for (MatchPlayer* man : team.CollectActivePlayers()) {
        if (!man->IsGoalkeeper()) Place(*man, PointFor(*man));
    }
}

IntVector3 Placement::PointFor(const MatchPlayer& man) const
{
    // These kinds have no block, so they must be dealt with before the formation is mapped.
    switch (restart.kind) {
    case SetPieceType::KickOff:
    case SetPieceType::Tutorial: return KickOffPoint(man);
    case SetPieceType::Recording: return man.Position();
    default: break;
    }
    const IntVector3 point = AiEvaluator::MapFormationSlot(man, restart.BlockFor(man.GetFormationEntry().role));
    switch (restart.kind) {
    case SetPieceType::FreeKick: return FreeKickPoint(point);
    case SetPieceType::Penalty: return PenaltyPoint(point);
    default: return point;
    }
}

IntVector3 Placement::KickOffPoint(const MatchPlayer& man) const
{
    // The team that kicks off spreads over 90% of the width, the other one over 60%.
    const int32_t breadth = restart.isOurs ? 9 : 6;
    IntVector3 point = IntVector3::FromSVector3(man.GetFormationEntry().position) *
                       IntVector3{-ownEnd * halfLength * 5 / 10, -ownEnd * halfWidth * breadth / 10, 0};
    // One number is drawn for each player, before the corrections below, so the number of draws
    // doesn't depend on where he ends up.
    const SFix jitter = FixMath::RandomRangeInt(-2, 2);
    point.y += FixMath::Scaled(jitter);
    // In the team's own half, and outside the centre circle.
    point.x = point.x / 2 + halfLength / 5 * ownEnd;
    // At least 0.5 m inside the own half.
    if (point.x * ownEnd < 5000) point.x = 5000 * ownEnd;
    constexpr int64_t kCircle = 98000;
    // He is pushed out along the line from the centre spot. That keeps the sign of x, so he stays
    // in his own half.
    if (point.Length() < kCircle) point = point.NormalizedOr({10000 * ownEnd, 0, 0}) * 9.8_fix;
    return point;
}

IntVector3 Placement::FreeKickPoint(IntVector3 point) const
{
    // Team-mates of the taker closer than 8.8 m are put at 8.5 m, opponents closer than 9.15 m at
    // exactly that distance.
    if (IntVector3::Distance(point, ball) >= (restart.isOurs ? 88000 : 91500)) return point;
    IntVector3 away = (point - ball).Normalized() * (restart.isOurs ? 8.5_fix : kWallDistance);
    // If the point is off the pitch, or offside in front of the goal, the player goes to the inner side of the ball.
    const int64_t room = restart.isOurs ? halfLength - 65000 : halfLength;
    // Only the sign of a component changes, so the distance from the ball stays the same. With the
    // ball near the goal line at positive x, an away.x of 30000 becomes -30000.
    if (std::abs(ball.x + away.x) > room) away.x = -FixMath::SignNonZeroL(ball.x) * std::abs(away.x);
    if (std::abs(ball.y + away.y) > halfWidth) away.y = -FixMath::SignNonZeroL(ball.y) * std::abs(away.y);
    return ball + away;
}

IntVector3 Placement::PenaltyPoint(IntVector3 point) const
{
    // Out of the penalty area and the arc. Players behind the arc also keep away from the middle.
    const int32_t end = FixMath::SignNonZeroL(ball.x);
    if (point.x * end > halfLength - 160000) point.x = (halfLength - 165000) * end;
    // This has to follow the line above: a player moved to 16.5 m from the goal line can still be
    // too close to the ball.
    if (IntVector3::Distance(point, ball) < 96500) point = ball + (point - ball).Normalized() * 9.65_fix;
    // More than 20 m from the goal line, players move 5 m further to their side; those at y = 0 go
    // to the negative one.
    if (point.x * end < halfLength - 200000) point.y += point.y > 0 ? 50000 : -50000;
    return point;
}

void Placement::BuildWall()
{
    const IntVector3 goal = {ownEnd * halfLength, 0, 0};
    const int64_t distance = IntVector3::Distance(ball, goal);
    if (distance >= 400000) return;
    const bool isAtGoalLine = std::abs(ball.x) > halfLength - 160000;
    // For example, the wall has five men at 20 m, four at 25 m and three at 30 m. Within 16 m of
    // the goal line it has three at any distance.
    const int32_t size = isAtGoalLine || distance > 280000 ? 3 : distance > 220000 ? 4 : 5;

    // The men stand 0.64 m apart, along y. A wall of three covers the near post.
    const IntVector3 toGoal = (goal - ball).NormalizedOr({});
    // The first man's offset, which goes down by one for each man. Three men get 2, 1, 0 if the
    // ball's y is positive or 0, and 0, -1, -2 if it is negative.
    int64_t step = 1 + FixMath::SignNonZeroL(ball.y);
    for (MatchPlayer* man : AiEvaluator::NearestTeamPlayers(team, ball, size)) {
        const IntVector3 direction = (toGoal + IntVector3{0, step-- * 700, 0}).Normalized();
        // The offset has already been counted down, so a goalkeeper among the nearest players
        // leaves his gap in the wall and makes it one man smaller.
        if (man->IsGoalkeeper()) continue;
        Place(*man, ball + direction * kWallDistance);
        match.ball.SetFreeKick(true);
    }
}

void Placement::PlaceTaker(MatchPlayer& taker)
{
    // This bypasses Place, which would clamp the point to the pitch; at corners and throw-ins the
    // taker stands outside. He is still added to the list, so that nobody is put on his point
    // later.
    taker.PlaceAt(TakerPoint(taker), ball);
    if (!placed.Contains(&taker)) placed.push_back(&taker);
    if (restart.kind == SetPieceType::ThrowIn) taker.StartIdleAnim();
    if (restart.kind != SetPieceType::KickOff && restart.kind != SetPieceType::Tutorial) return;
    // At a kick-off, a second player comes into the centre circle.
    for (MatchPlayer* man : AiEvaluator::NearestTeamPlayers(team, ball, 2, false, 0, PlayerRole::GK)) {
        // Two players were asked for because the taker is probably one of them. The first other
        // one is moved, and the loop ends.
        if (man == &taker) continue;
        Place(*man, {12000 * ownEnd, 89300 * ownEnd, 0});
        break;
    }
}

IntVector3 Placement::TakerPoint(const MatchPlayer& taker) const
{
    // Points from the centre spot through the ball, and so off the pitch when the ball is at its
    // edge. At a kick-off the ball has no direction from the centre, which is what the fallback is
    // for.
    const IntVector3 outward = ball.NormalizedOr({0, -10000 * ownEnd, 0});
    switch (restart.kind) {
    case SetPieceType::GoalKick:
    case SetPieceType::Corner: return ball + outward * 23 / 10;
    case SetPieceType::ThrowIn: return ball + outward * 5 / 10;
    case SetPieceType::FreeKick: {
        // From the middle of the opponents' goal to the ball. Continued by 3 m and turned a
        // little, it puts the taker behind the ball and to one side.
        const IntVector3 fromGoal = (ball - IntVector3{-ownEnd * halfLength, 0, 0}).Normalized();
        return ball + fromGoal.RotatedXY(-0.5_fix) * SFix(3);
    }
    // 4 m back towards the own end, and 2 m to the side.
    case SetPieceType::Penalty: return ball + IntVector3{40000 * ownEnd, 20000, 0};
    case SetPieceType::Recording: return taker.Position();
    default: return ball - IntVector3{0, 3000 * ownEnd, 0};
    }
}

void Placement::ClearBall(const MatchPlayer* taker)
{
    const int64_t distance = restart.isOurs ? 20000 : 50000;
    for (MatchPlayer* man : team.CollectActivePlayers()) {
        const IntVector3 away = man->Position() - ball;
        if (man == taker || man->IsGoalkeeper() || away.Length() >= distance) continue;
        // He moves by the full distance, not just up to it: an opponent 3 m from the ball ends up
        // 8 m away, unless the edge of the pitch stops him. A player exactly on the ball has no
        // direction and isn't moved.
        Place(*man, man->Position() + away.NormalizedOr({}) * distance / 10000);
    }
}

} // namespace

// Lines up one team, so it has to be called for both. Each step builds on the ones before: the
// wall takes the players nearest to the ball once the formation stands, and the ball is cleared
// last, from the positions they then have.
void TeamAi::PlaceForSetPiece(SetPieceType kind, int32_t side)
{
    state.setPieceKind = kind;
    if (kind == SetPieceType::None) return;
    const bool isOurs = side == team.TeamIndex();
    Placement placement(team, {kind, isOurs, match.ball.CurrentPos().Flat(), team.OwnGoalSide()});
    placement.PlaceKeepers();
    // Both values lie beyond the thresholds of TeamTacticRoutines::UpdateAttackState, 1.25 and
    // 0.75, so they are clear enough to switch the attack state even right after a touch.
    team.SetMomentum(isOurs ? 1.5_fix : 0.5_fix);
    placement.PlaceOutfield();
    if (kind == SetPieceType::FreeKick && !isOurs) placement.BuildWall();

    // The taker of a recorded situation has been set before.
    MatchPlayer* taker = nullptr;
    // For a recording, the taker is read from the state, so this must come before the state is
    // overwritten below. The team without the restart has no taker.
    if (isOurs) taker = kind == SetPieceType::Recording ? SetPieceTaker() : team.ChooseSetPieceTaker(kind);
    state.setPieceTaker = IndexOf(taker);
    if (taker) {
        placement.PlaceTaker(*taker);
        match.data.AddFreeKickOrCorner(taker->TeamIndex(), taker->GetPlayerData());
    } else if (isOurs) {
        GameLog::Error("{} has nobody to take the restart", team.GetTeamData().Name);
    }
    placement.ClearBall(taker);
}

MatchPlayer* TeamAi::SetPieceTaker() const { return team.PlayerByIndex(state.setPieceTaker); }

// Sets the taker whom PlaceForSetPiece reads for a recording, so it has to be called before that.
void TeamAi::SetSetPieceTakerById(int32_t databaseId)
{
    for (MatchPlayer* man : team.CollectActivePlayers()) {
        if (man->GetPlayerData().DatabaseID != databaseId) continue;
        state.setPieceTaker = man->GetPlayerIndex();
        team.SetActivePlayer(*man);
    }
    if (state.setPieceTaker == kNobody) GameLog::Log("在队伍中没找到球员  {0}", databaseId);
}

// Prefers the named player if he is active, and otherwise falls back to the team-mate nearest to
// the ball. An id of 0 means that nobody is named.
MatchPlayer* MatchTeam::ChooseSetPieceTaker(SetPieceType kind) const
{
    const IntVector3 ball = match.ball.CurrentPos().Flat();
    const int32_t id = NamedTaker(kind, ball);
    if (id != 0) {
        for (MatchPlayer* player : players) {
            if (player->IsActive() && player->GetPlayerData().DatabaseID == id) return player;
        }
        GameLog::Log("没有找到{0} 的罚球球员{1}", kind, id);
    }
    return AiEvaluator::NearestTeammate(*this, ball, false);
}

int32_t MatchTeam::NamedTaker(SetPieceType kind, IntVector3 ball) const
{
    // A story may name the player who opens its match.
    const StoryMatchDefine* story = match.constants.story.get();
    if (story && story->StartBallHolder > 0 && kind == Referee::FirstRestart(*story)) {
        // If the lineup number leads to no player, the usual choice below applies.
        if (const MatchPlayer* holder = PlayerAtLineupNumber(story->StartBallHolder))
            return holder->GetPlayerData().DatabaseID;
    }
    switch (kind) {
    case SetPieceType::Penalty: return data.PenaltyPlayerDatabaseID;
    // The specialist only takes free kicks more than 10 m inside the half that the team attacks.
    // Elsewhere the nearest player does.
    case SetPieceType::FreeKick: return ball.x * AttackSide() > 100000 ? data.FreeKickPlayerDatabaseID : 0;
    case SetPieceType::Corner:
        // Multiplying by the side makes left and right hold for both directions of play: attacking
        // towards positive x, negative y is on the right.
        return ball.y * AttackSide() < 0 ? data.RightCornerPlayerDatabaseID : data.LeftCornerPlayerDatabaseID;
    default: return 0;
    }
}

MatchPlayer* MatchTeam::PlayerAtLineupNumber(int32_t number) const
{
    constexpr int32_t kHero = 99;
    if (number == kHero) return PlayerByDatabaseId(StoryMatchDefine::kHeroId);
    // Lineup numbers start at 1. Those above kPlayerNum start over, so kPlayerNum + 1 is the same
    // player as 1.
    return number < 1 ? nullptr : PlayerByIndex(FirstIndex() + (number - 1) % GameDefines::kPlayerNum);
}

} // namespace drevan
