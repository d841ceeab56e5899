// Runs into space and into the box, and pressure by the whole team.

#include "data/ConfigTable.h"
#include "data/MatchData.h"
#include "data/PitchAreaMgr.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"
#include "math/ScoredIndex.h"

namespace drevan {

namespace {

bool IsWide(const MatchPlayer& player)
{
    const PlayerRole role = player.GetFormationEntry().role;
    return role == PlayerRole::LM || role == PlayerRole::RM || role == PlayerRole::LWF || role == PlayerRole::RWF;
}

} // namespace

// Both kinds of run depend on this: the team must have the ball, and at most one user slot may be
// in use.
bool TeamAi::CanSendRunners() const
{
    return team.UserSlots().size() <= 1 && match.PossessingSide() == team.TeamIndex();
}

// Forward runs

void TeamAi::ForwardRunStep()
{
    constexpr int32_t kMaxRuns = 3, kRefillMs = 3000, kCooldownMs = 1000;
    state.runRefillTimer -= GameDefines::kLogicFrameTime;
    // The cooldown stops at exactly zero because the test below compares it with zero. The refill
    // timer may go negative, which is what triggers the refill.
    state.runCooldown = std::max(state.runCooldown - GameDefines::kLogicFrameTime, 0);
    if (state.runRefillTimer < 0) {
        state.runRefillTimer = kRefillMs;
        state.runBudget = std::min(state.runBudget + 1, kMaxRuns);
    }
    // The timers above run in each call, with or without the ball, so a team can save up runs
    // while it defends. The decision itself is made once per second of match time.
    if (match.SimTime() % 1000 != 0 || state.runBudget < 1 || state.runCooldown != 0 || !CanSendRunners()) return;

    MatchPlayer* runner = ForwardRunCandidate();
    if (!runner || !IsWorthRunning(*runner)) return;
    StartForwardRun(runner);
    state.runCooldown = kCooldownMs;
    // While the budget is full, the refill timer keeps running without gaining anything.
    // Restarting it here gives the spent run a full wait: with 200 ms left on the timer, the third
    // run would otherwise be back after 200 ms instead of 3000 ms.
    if (state.runBudget == kMaxRuns) state.runRefillTimer = kRefillMs;
    --state.runBudget;
}

// Spends neither budget nor cooldown; ForwardRunStep does that itself. A direct call therefore
// starts a run whatever the limits say, and skips the IsWorthRunning test as well.
void TeamAi::StartForwardRun(MatchPlayer* runner)
{
    if (!runner) runner = ForwardRunCandidate();
    if (!runner) return;
    state.forwardRunner = runner->GetPlayerIndex();
    runner->SetCrossRunUntil(match.SimTime() + 5000); // means a forward run; runs for a cross are "header runs"
    match.events.Dispatch(
        {.trigger = SkillTrigger::BecomeSpecialRole, .player = state.forwardRunner, .role = SpecialRole::ForwardRun});
}

MatchPlayer* TeamAi::ForwardRunCandidate() const
{
    const IntVector3 leader = team.ActivePlayer().Position();
    const int32_t forward = team.AttackSide();
    // Looks for up to four players around a point 26 m ahead of the active player. Only if none of
    // them can go does the search fall back to the nearest one around a point 3 m ahead.
    const PlayerList ahead = AvailableRunners(leader + IntVector3{forward * int64_t{260000}, 0, 0}, 4);
    MatchPlayer* candidate = nullptr;
    for (MatchPlayer* player : ahead) {
        if (player->IsCrossRunning()) continue;
        // The first wide player ends the search. Without one, the last player in the list who
        // isn't running yet is taken, since each further one overwrites the candidate.
        if (IsWide(*player)) return player;
        candidate = player;
    }
    if (candidate) return candidate;
    const PlayerList near = AvailableRunners(leader + IntVector3{forward * int64_t{30000}, 0, 0}, 1);
    return near.empty() ? nullptr : near.front();
}

PlayerList TeamAi::AvailableRunners(IntVector3 point, size_t count) const
{
    // Asks for one player more than needed, because the active player may be among them. He is
    // removed next, and the list is cut to the count if he wasn't in it. It can also be shorter,
    // even empty.
    PlayerList players = AiEvaluator::NearestTeamPlayers(team, point, count + 1, true, 0, PlayerRole::GK);
    erase_if(players, [&](const MatchPlayer* player) { return player == &team.ActivePlayer(); });
    players.resize(std::min(players.size(), count));
    return players;
}

bool TeamAi::IsWorthRunning(const MatchPlayer& runner) const
{
    const IntVector3 place = runner.Position();
    const int64_t distance = IntVector3::Distance(place, team.ActivePlayer().Position());
    // Falls from 1 beside the active player to 0 at 40 m, slowly at first: at 30 m it is the root
    // of 0.25, which is 0.5.
    const SFix nearness = SFix::Sqrt(1 - FixMath::InverseLerpToSFix(distance, 0, 400000));

    // The space is judged at a point 10 m further on, with y drawn a fifth of the way towards the
    // middle of the pitch.
    const IntVector3 ahead = {place.x + team.AttackSide() * int64_t{100000}, place.y * 8000 / 10000, 0};
    SFix space = 1;
    for (const MatchPlayer* opponent : AiEvaluator::NearestTeamPlayers(team.Opponent(), ahead, 4)) {
        // Opponents 15 m or more from that point take no space away; nearer ones take more the
        // closer they are.
        const SFix guard = 1 - FixMath::InverseLerpToSFix(IntVector3::Distance(opponent->Position(), ahead), 0, 150000);
        space -= SFix::Sqrt(FixMath::SineEase(guard, 1)) * 3 / 10;
    }
    // Wide players need only 0.05 instead of 0.5. With no opponent near, a central player
    // qualifies up to 30 m from the active player, a wide one almost up to 40 m.
    return nearness * space >= (IsWide(runner) ? 0.5_fix / 10 : 0.5_fix);
}

// Runs for a cross

void TeamAi::LoadCrossPoints()
{
    if (const auto* row = match.skillConstants.table->GetAIConfigByID(1)) {
        for (const auto& point : {row->CrossPointM1, row->CrossPointM2, row->CrossPointM3}) {
            if (point.size() < 2) break;
            // The points are given in metres, for the pitch length of the area table.
            const int64_t x = point[0] * int64_t{10000} * GameDefines::pitchHalfWL * 2;
            // Multiplies before dividing to keep precision. With a table length of 100 and a half
            // length of 525000, 45 m becomes 450000 * 1050000 / 1000000 = 472500.
            crossPoints.push_back({x / (PitchAreaMgr::FieldWidth() * 10000), point[1] * int64_t{10000}, 0});
        }
    }
    // All three or none: CrossRunStep takes one point per runner and can have three runners, so a
    // shorter list would be indexed past its end.
    if (!crossPoints.IsFull()) {
        GameLog::Error("AIConfig 1 needs three cross points; without them, nobody runs for crosses");
        crossPoints.clear();
    }
    std::stable_sort(crossPoints.begin(), crossPoints.end(), [](auto a, auto b) { return a.y < b.y; });
}

void TeamAi::CrossRunStep()
{
    if (match.SimTime() % 500 != 0 || crossPoints.empty() || !CanSendRunners()) return;
    if (AiEvaluator::ClassifyCrossZone(team) == 0) return;
    auto& runners = state.headerRunners;
    const MatchPlayer* first = runners.empty() ? nullptr : team.PlayerByIndex(runners.front());
    // SelectHeaderRunners gives all runners the same end time, so the first one speaks for the
    // group. No new group is chosen before that time.
    if (first && match.SimTime() < first->HeaderRunUntil()) return;
    runners.clear();
    SelectHeaderRunners();

    // Assigned in order across the pitch, so that the runners' paths don't cross.
    FixedList<ScoredIndex, kMaxPlayers> acrossPitch;
    for (PlayerIndex runner : runners)
        acrossPitch.push_back({team.PlayerByIndex(runner)->Position().y, runner});
    // Runners at y = 12, -5 and 3 m get the third, first and second point, because the points are
    // sorted by y too. The index breaks ties, so equal positions still give a fixed order.
    std::ranges::sort(acrossPitch, {}, [](const ScoredIndex& entry) { return std::pair(entry.Key, entry.Index); });
    for (size_t i = 0; i < acrossPitch.size(); ++i) {
        const IntVector3 point = crossPoints[i];
        team.PlayerByIndex(acrossPitch[i].Index)->SetTeamAiTarget({team.AttackSide() * point.x, point.y, 0});
    }
}

void TeamAi::SelectHeaderRunners()
{
    constexpr size_t kFromTheFront = 2;
    const uint64_t now = match.SimTime();
    // Somebody just sent is no longer free, as his header run now ends in the future. This keeps
    // the search among the forwards below from choosing the same player twice.
    const auto isFree = [&](const MatchPlayer& player) {
        return player.CrossRunUntil() < now && player.HeaderRunUntil() < now && !player.IsGoalkeeper() &&
               &player != &team.ActivePlayer();
    };
    const auto send = [&](MatchPlayer& player) {
        player.SetHeaderRunUntil(now + 4000);
        match.events.Dispatch({.trigger = SkillTrigger::BecomeSpecialRole,
                               .player = player.GetPlayerIndex(),
                               .role = SpecialRole::CrossRun});
        state.headerRunners.push_back(player.GetPlayerIndex());
    };

    const int64_t farEnd = team.AttackSide() * 55; // metres
    // At most two players come from the five nearest to the line and one more from the forwards.
    // That makes three, which is the capacity of headerRunners and the number of cross points.
    for (MatchPlayer* player : AiEvaluator::PlayersNearestToLine(team, farEnd, 5, true)) {
        if (isFree(*player)) send(*player);
        if (state.headerRunners.size() == kFromTheFront) break;
    }
    const PlayerList forwards = team.CollectByRole(PlayerRole::CF);
    const auto forward = std::ranges::find_if(forwards, [&](const MatchPlayer* player) { return isFree(*player); });
    if (forward != forwards.end()) send(**forward);
}

// Pressure

bool TeamAi::ShouldPress() const
{
    if (match.PossessingSide() == team.TeamIndex()) return false;
    if (team.Focus() == TeamFocus::focusTeamPressure) return true;
    if (team.IsLocalTeam()) return false;
    const MatchPlayer& carrier = team.Opponent().ActivePlayer();
    const SFix stamina = team.ActivePlayer().StaminaFactor();
    const int64_t depth = team.OwnGoalSide() * carrier.Position().x; // positive towards the team's own goal
    const bool isCentral = std::abs(carrier.Position().y) < 140000;

    // How long the opponent may keep the ball. A tired team waits longer.
    const int32_t patience = depth <= -100000 ? 3000 : depth < 280000 ? 2000 : 1500;
    // With the carrier on the halfway line and a stamina of 0.5, the limit is 2000 + 1500 = 3500
    // ms, and about 2800 ms if he is central.
    int32_t limit = SFix::ToInt(patience + 3000 * (1 - stamina));
    if (isCentral) limit = SFix::ToInt(limit * 0.8_fix);

    const bool hasLongPossession =
        match.data.State().roundPossessionMs[carrier.TeamIndex()] > GameDefines::kTeamPossesionDuringMS;
    // The second case presses before the limit has passed: the opponents have had the ball for
    // long, the active player is still fresh, and the carrier is more than 5 m inside his own
    // half.
    return carrier.PossessionTime() > limit || (hasLongPossession && stamina >= 0.8_fix && depth < -50000);
}

void TeamAi::RequestTeamPressure()
{
    // Tick checks every 500 ms whether to press, so a continued request renews the time just as it
    // runs out.
    state.teamPressureUntil = match.SimTime() + 500;
    const MatchPlayer& carrier = team.Opponent().BallChaser();
    const IntVector3 target = carrier.PositionIn(240) + team.OwnGoalVector();
    MatchPlayer* presser = AiEvaluator::NearestTeammate(team, target, true, team.Goalkeeper());
    state.teamPressurePlayer = IndexOf(presser);
    if (presser) presser->SetMarkTargetIndex(carrier.GetPlayerIndex());
}

} // namespace drevan
