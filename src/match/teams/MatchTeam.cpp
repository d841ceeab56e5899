/*
 * Builds a team's players from the line-up, takes them through each tick and answers who is on the
 * pitch and around the ball. The team's own rollback data sits in state, which names players by
 * index; PlayerByIndex turns an index back into a pointer into playerStore. UpdateBallReach rates
 * the race for the ball late in a tick, and the next Tick turns that rating into the attacking
 * flag before the players act. Touches, departures and restarts write to the same state. Players
 * who leave stay in the list, so loops that concern only the pitch have to check IsActive.
 */
#include "match/teams/MatchTeam.h"

#include "data/ConfigTable.h"
#include "data/MatchData.h"
#include "match/Match.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

constexpr int32_t kFarOff = 100000; // ms, for a team without players

} // namespace

// Numbers count from 1, slots from 0. The range is checked before the formation is asked for the
// slot. The constructor and UseSmallSidedPositions follow pointers from TeamData without a check
// of their own, relying on this one.
bool MatchTeam::CanField(const TeamData& data, int32_t number)
{
    const int32_t slot = number - 1;
    return slot >= 0 && slot < std::min(GameDefines::kPlayerNum, data.GetPlayerNum()) && data.GetFormationEntry(slot);
}

bool MatchTeam::CanPlay(const TeamData& data, const std::vector<int32_t>& lineup)
{
    return std::ranges::any_of(lineup, [&](int32_t number) { return CanField(data, number); });
}

MatchTeam::MatchTeam(Match& match, int32_t index, TeamData& data)
    : match(match), index(index), data(data), teamAi(*this), routines(*this)
{
    for (int32_t number : match.constants.lineups[index]) {
        const int32_t slot = number - 1;
        // CanField has to come first, because bySlot may be indexed only with a slot in range. A
        // number that appears twice in the line-up is skipped the second time, as its slot is
        // already filled.
        if (!CanField(data, number) || bySlot[slot]) {
            GameLog::Error("{} can't field number {} of its line-up", data.Name, number);
            continue;
        }
        // A deque doesn't move its elements when one is added at the end, so the pointers in
        // bySlot and players stay valid.
        bySlot[slot] = &playerStore.emplace_back(*this, FirstIndex() + slot, *data.GetPlayerData(slot));
        players.push_back(bySlot[slot]);
    }
    // Needs at least one fielded player, which CanPlay can tell beforehand. From here on,
    // activePlayer must name a fielded player, because ActivePlayer() dereferences the result
    // without a check.
    state.activePlayer = players.front()->GetPlayerIndex();
    const int32_t ground = match.constants.groundType;
    if (index == 0 && (ground == 3 || ground == 4)) UseSmallSidedPositions();
}

void MatchTeam::UseSmallSidedPositions()
{
    constexpr struct {
        int32_t slot;
        PlayerRole role;
        SFix x, y;
    } kPlaces[] = {
        {2, PlayerRole::CB, -0.98f, 0},
        {5, PlayerRole::DM, -0.15f, 0.65f},
        {7, PlayerRole::AM, -0.15f, -0.65f},
        {8, PlayerRole::CF, 0.6f, 0},
    };
    for (const auto& place : kPlaces) {
        if (!bySlot[place.slot]) continue;
        // Works on a copy, so the formation in TeamData stays as it is. Only role and position are
        // replaced; roleDefine still comes from the formation. FormationSlot prefers the copy.
        FormationEntry& entry = ownSlots[place.slot].emplace(*data.GetFormationEntry(place.slot));
        entry.role = place.role;
        entry.position = {place.x, place.y, 0};
        const bool isAlone = place.role == PlayerRole::DM && match.constants.groundType == 3;
        if (isAlone) entry.position.y = 0;
    }
}

MatchTeam& MatchTeam::Opponent() const { return match.TeamAt(1 - index); }

bool MatchTeam::IsLocalTeam() const { return match.IsLockstep() || index == match.UserSide(); }

int32_t MatchTeam::OwnGoalSide() const
{
    const bool changedEnds = match.Period() == MatchPhase::SecondHalf || match.Period() == MatchPhase::SecondExtraTime;
    // Team 0 starts with its goal at negative x. For team 1 in the second half, false != true
    // holds, so its goal is then at -1.
    return (index == 0) != changedEnds ? -1 : 1;
}

// The steps of a tick

void MatchTeam::Tick()
{
    // Comes before the pause check, so a time-out that falls due is answered in a paused match
    // too.
    TakeDueTimeout();
    if (match.IsPaused()) return;
    AssignIdleUserSlots();
    if (match.IsOpenPlay()) {
        teamAi.Tick();
        // In different ticks for the two decisions and for the two teams, to spread the work.
        const uint64_t time = match.SimTime() + index * 200;
        // Team 0 reassigns slots at 0, 400, 800 and markers at 300, 700; team 1 reassigns slots at
        // 200, 600 and markers at 100, 500. The exact comparisons need SimTime to land on
        // multiples of 100.
        if (time % 400 == 0) teamAi.ReassignSlots();
        if (time % 400 == 300) teamAi.AssignMarkers();
    }
    FindLastDefender();
    UpdateAttackingFlag();
    routines.Tick();
    CountHeldTime();
}

void MatchTeam::TakeDueTimeout()
{
    if (data.TakeDueTimeout(match.SimTime())) AnswerTimeoutRequest(data.PauseApplyType);
}

/// The answer 1 grants the time-out; TimeoutAnswered explains the others.
void MatchTeam::AnswerTimeoutRequest(int32_t answer)
{
    match.outbox.Send(TimeoutAnswered{.side = index, .answer = answer});
    if (answer == 1) data.SetPauseApplyCount(1);
}

void MatchTeam::GrantTimeout()
{
    // Any other result is dropped without a message, whereas RequestPause reports it.
    if (data.GetPauseApplyType(false) == 1) AnswerTimeoutRequest(1);
}

void MatchTeam::FindLastDefender()
{
    const MatchPlayer* defender = AiEvaluator::LastDefender(*this, match.ball);
    // Stored before the null check, so that a former defender doesn't linger when there is none
    // now. The event below goes out on each tick with a last defender, not just when he changes.
    state.lastDefender = IndexOf(defender);
    if (!defender) return;
    match.events.Dispatch({.trigger = SkillTrigger::BecomeSpecialRole,
                           .player = state.lastDefender,
                           .role = SpecialRole::LastOneOfDefense});
}

void MatchTeam::UpdateAttackingFlag()
{
    constexpr int64_t kHighBall = 15000;
    // The bar is 0.9 for a team that has touched the ball just now and 1 for one without a recent
    // touch; a recency of 0.5 gives 0.95.
    const SFix enough = (1 - LastTouchRecency(1200, true)) / 10 + 0.9_fix;
    const bool isStrong = state.momentum >= enough || match.ball.CurrentPos().z >= kHighBall;
    // Even a strong team doesn't count as attacking while only the opponents have the ball in
    // reach, unless it is still the side in possession.
    state.isAttacking = isStrong && (!Opponent().HasSoleBallReach() || match.PossessingSide() == index);
}

void MatchTeam::CountHeldTime()
{
    const MatchPlayer* owner = match.BallOwner();
    const bool holdsInOwnHalf =
        match.IsBallInPlay() && owner && &owner->GetTeam() == this && match.ball.CurrentPos().x * OwnGoalSide() > 0;
    const MatchPlayer* holder = match.ForcedBallOwner();
    const bool isKeepers = holder && holder->GetFormationEntry().roleDefine == PlayerRoleDefine::GK;
    // Both counters start again from 0 as soon as their condition fails for one tick. A ball
    // exactly on the halfway line has x = 0 and so belongs to neither half. In a paused match,
    // Tick returns earlier and the counts stand still.
    state.ownHalfHoldMs = holdsInOwnHalf ? state.ownHalfHoldMs + GameDefines::kLogicFrameTime : 0;
    state.keeperHoldMs = holdsInOwnHalf && isKeepers ? state.keeperHoldMs + GameDefines::kLogicFrameTime : 0;
}

void MatchTeam::ResetPlayerFrameFlags()
{
    for (MatchPlayer* player : players)
        player->SetDecisionRequested(false);
}

void MatchTeam::ProcessPlayers()
{
    for (MatchPlayer* player : players) {
        if (player->IsActive()) player->Tick();
    }
}

void MatchTeam::UpdateBallReach()
{
    for (MatchPlayer* player : players) {
        if (player->IsActive()) player->UpdateBallReach();
    }
    state.hasBallInReach = false;
    // The minimum needs a high start. If no player is active, the value remains and the team
    // counts as very late.
    state.bestBallReachTime = state.bestArrivalTime = kFarOff;
    for (const MatchPlayer* player : players) {
        if (!player->IsActive()) continue;
        state.hasBallInReach |= player->HasBallInReach();
        state.bestBallReachTime = std::min(state.bestBallReachTime, static_cast<int32_t>(player->BallReachTime()));
        state.bestArrivalTime = std::min(state.bestArrivalTime, static_cast<int32_t>(player->ArrivalTime()));
    }

    // Above 1, this team gets to the ball first.
    constexpr int32_t kReaction = 1500;
    // The reaction time damps the ratio when both times are short and keeps the divisor above 0
    // for a time of 0. With 500 ms against the opponents' 1000 ms, the ratio is 2500 / 2000 = 1.25
    // instead of 2.
    state.ballReachRatio = SFix(Opponent().state.bestBallReachTime + kReaction) / (state.bestBallReachTime + kReaction);
    constexpr SFix kMaxStep = 0.005_fix;
    // Moves the momentum 0.5% of the way to the clamped ratio: from 1 with a ratio of 1.5, it
    // becomes 1.0025. As both lie between 0.5 and 1.5, the momentum can't leave that range.
    const SFix target = state.momentum * 995 / 1000 + SFix::Clamp(state.ballReachRatio, 0.5_fix, 1.5_fix) * 5 / 1000;
    state.momentum += SFix::Clamp(target - state.momentum, -kMaxStep, kMaxStep);

    // At a set piece nobody races for the ball.
    const MatchPlayer* holder = match.ForcedBallOwner();
    if (match.IsOpenPlay() && !holder) return;
    // A forced owner decides whose ball it is, even in open play; without one, the side in
    // possession does. Ratio and momentum then jump to the end of the range, past the smoothing
    // above.
    const bool isOurs = (holder ? holder->TeamIndex() : match.PossessingSide()) == index;
    state.ballReachRatio = state.momentum = isOurs ? 1.5_fix : 0.5_fix;
}

void MatchTeam::SetMomentum(SFix value) { state.momentum = SFix::Clamp(value, 0.5_fix, 1.5_fix); }

// Touches

void MatchTeam::RegisterBallTouch(MatchPlayer& player, const AnimationPlan* plan, TouchIntent kind)
{
    match.RecordPossessionChange(player);
    player.RegisterTouch(plan, kind);
    // Has to be read before this touch is entered below, so that it still names the toucher
    // before. A player's second touch in a row leaves the assist candidate as it was.
    if (const MatchPlayer* previous = match.LastToucher(); previous != &player) match.SetAssistCandidate(previous);

    state.lastToucher = player.GetPlayerIndex();
    state.lastTouchKind = kind;
    state.lastTouchAction = plan ? plan->action : PlayerAction::None;

    match.RegisterTouch(index, kind);
    match.UpdateSaveCredit(&player, SetPieceType::None);
    match.outbox.Send(BallTouched{player.GetPlayerIndex()}); // before the player's abilities add anything to the ball
    match.events.Dispatch({.trigger = SkillTrigger::TouchBall, .player = player.GetPlayerIndex()});
    if (kind == TouchIntent::IntentionalKicked || kind == TouchIntent::IntentionalNonkicked) {
        for (int32_t side : {0, 1})
            match.TeamAt(side).DamageToKeeper().OnIntendedTouch();
    }
}

MatchPlayer* MatchTeam::LastToucher() const { return PlayerByIndex(state.lastToucher); }

SFix MatchTeam::LastTouchRecency(int32_t windowMs, bool useControlTime, uint64_t at) const
{
    const MatchPlayer* toucher = LastToucher();
    return toucher ? toucher->TouchRecency(windowMs, useControlTime, at) : 0;
}

MatchPlayer* MatchTeam::ShortPassTarget() const { return PlayerByIndex(state.shortPassTarget); }

void MatchTeam::SetShortPassTarget(MatchPlayer* player)
{
    // The flag in the player and the index in the state must agree, so change the target only
    // through this method. The old flag is cleared first; in the other order, setting the same
    // player again would leave him without it.
    if (MatchPlayer* previous = ShortPassTarget()) previous->SetPassTarget(false);
    if (player) player->SetPassTarget(true);
    state.shortPassTarget = IndexOf(player);
}

void MatchTeam::SetPassReceiver(const MatchPlayer* player) { state.passReceiver = IndexOf(player); }

// Players

MatchPlayer* MatchTeam::PlayerByDatabaseId(int32_t id) const
{
    const auto idOf = [](const MatchPlayer* player) { return player->GetPlayerData().DatabaseID; };
    const auto found = std::ranges::find(players, id, idOf);
    return found == players.end() ? nullptr : *found;
}

MatchPlayer* MatchTeam::Goalkeeper() const
{
    const auto found = std::ranges::find_if(
        players, [](const MatchPlayer* player) { return player->IsActive() && player->IsGoalkeeper(); });
    return found == players.end() ? nullptr : *found;
}

// Keeps the order of the line-up, on which ties in AssignMarkers depend. As a template defined
// here, it can only be used in this source file.
PlayerList MatchTeam::CollectIf(auto&& fits) const
{
    PlayerList found;
    for (MatchPlayer* player : players) {
        if (player->IsActive() && fits(*player)) found.push_back(player);
    }
    return found;
}

PlayerList MatchTeam::CollectActivePlayers() const
{
    return CollectIf([](const MatchPlayer&) { return true; });
}

PlayerList MatchTeam::CollectByRole(PlayerRole role) const
{
    return CollectIf([role](const MatchPlayer& player) { return player.GetFormationEntry().role == role; });
}

PlayerList MatchTeam::CollectByRoleDefine(PlayerRoleDefine line) const
{
    return CollectIf([line](const MatchPlayer& player) { return player.GetFormationEntry().roleDefine == line; });
}

PlayerList MatchTeam::CollectByLeague(int32_t league) const
{
    return CollectIf([league](const MatchPlayer& player) { return player.GetPlayerData().GetLeagueID() == league; });
}

// Includes players who have left the pitch. The ids are added to what the set already holds, so
// one set can serve both teams.
void MatchTeam::CollectSkillIds(std::set<int32_t>& ids) const
{
    for (const MatchPlayer* player : players) {
        if (const int32_t id = player->GetPlayerData().SkillID) ids.insert(id);
    }
}

void MatchTeam::CollectTechniqueIds(std::set<int32_t>& ids) const
{
    for (const MatchPlayer* player : players) {
        for (int32_t id : player->TechniqueIds()) {
            if (id != 0) ids.insert(id);
        }
    }
}

const FormationEntry& MatchTeam::FormationSlot(int32_t slot) const
{
    // The slot must have an entry in one of the two places, as CanField makes sure for fielded
    // players.
    return ownSlots[slot] ? *ownSlots[slot] : *data.GetFormationEntry(slot);
}

MatchPlayer& MatchTeam::ActivePlayer() const { return *PlayerByIndex(state.activePlayer); }

MatchPlayer& MatchTeam::BallChaser() const
{
    if (MatchPlayer* receiver = PlayerByIndex(state.passReceiver)) return *receiver;
    // On equal arrival times the player earlier in the line-up wins. ActivePlayer is the way out
    // when nobody is active, so the result is a valid player even then.
    MatchPlayer* first = nullptr;
    for (MatchPlayer* player : players) {
        if (player->IsActive() && (!first || player->ArrivalTime() < first->ArrivalTime())) first = player;
    }
    return first ? *first : ActivePlayer();
}

MatchPlayer* MatchTeam::BallPartner(const MatchPlayer* player) const
{
    MatchPlayer* receiver = PlayerByIndex(state.passReceiver);
    if (!player) return receiver;
    // The owner goes before the receiver. He may be an opponent or the player himself, hence the
    // checks.
    for (MatchPlayer* partner : {match.BallOwner(), receiver}) {
        if (partner && partner != player && &partner->GetTeam() == &player->GetTeam()) return partner;
    }
    return nullptr;
}

void MatchTeam::OnPlayerLeft(MatchPlayer& player)
{
    PassUserControlAway(player);
    const PlayerIndex left = player.GetPlayerIndex();
    // Goes through the setter, because the player's own flag has to be cleared along with the
    // index.
    if (state.shortPassTarget == left) SetShortPassTarget(nullptr);
    for (PlayerIndex* mention : {&state.passReceiver, &state.switchCandidate, &state.coachSelectedPlayer}) {
        if (*mention == left) *mention = kNobody;
    }
    // Must follow the loop above: BallChaser prefers the pass receiver and would otherwise return
    // the very player who left. He also has to be inactive by now, or he could be chosen as the
    // first to arrive.
    if (state.activePlayer == left) state.activePlayer = BallChaser().GetPlayerIndex();
    teamAi.OnPlayerLeft(left);
}

// Resets and stamina

void MatchTeam::ResetState(IntVector3 point)
{
    // Must come before state is replaced, since afterwards the old target couldn't be found and
    // would keep his flag.
    SetShortPassTarget(nullptr);
    // The fields of TeamState that aren't listed below fall back to their defaults, so momentum
    // returns to 1 and the last toucher is forgotten. A new field that has to survive a restart
    // must be added to the list, in the order of its declaration.
    const auto first = std::ranges::find_if(players, &MatchPlayer::IsActive);
    // Keeps what belongs to the users, the coach and the referee.
    state = {
        .activePlayer = (first == players.end() ? players.front() : *first)->GetPlayerIndex(),
        .highBallFlag = state.highBallFlag,
        .hasUserControl = state.hasUserControl,
        .userSlotQueue = state.userSlotQueue,
        .focusTime = state.focusTime,
        .tacticStyle = state.tacticStyle,
        .tacticStyleTime = state.tacticStyleTime,
        .coachSelectedPlayer = state.coachSelectedPlayer,
        .keeperDamage = {},
        .goalCount = state.goalCount,
        .keeperHoldMs = state.keeperHoldMs,
        .ownHalfHoldMs = state.ownHalfHoldMs,
    };
    for (MatchPlayer* player : players) {
        if (player->IsActive()) player->ResetSituation(point);
    }
    routines.ResetState();
    teamAi.Reset();
}

void MatchTeam::ResetForRecording()
{
    for (MatchPlayer* player : players) {
        if (player->IsActive()) player->ResetForRecording();
    }
    routines.ResetForRecording();
    SetActivePlayer(ActivePlayer());
    state.keeperDamage = {};
}

void MatchTeam::RecoverStaminaAtHalfTime(SFix ratio)
{
    for (MatchPlayer* player : players) {
        if (!player->IsActive()) continue;
        const PlayerData& stats = player->GetPlayerData();
        // With a ratio of 0.5, 40 points missing, a multiplier of 0.1 and a fixed bonus of 3, the
        // change is 0.5 * 40 * 1.1 + 3 = 25. The fixed bonus is added even if nothing is missing.
        player->ChangeStamina(ratio * (player->MaxStamina() - player->Stamina()) *
                                  (1 + stats.GetGreenStat(StatKind::HealMulti, false)) +
                              stats.GetGreenStat(StatKind::HealEXValue, false));
    }
}

void MatchTeam::AddKeeperCapacity()
{
    const Config::Variables& variables = match.skillConstants.table->Variables;
    const SFix capacityShare = SFix::FromRatio(variables.GoalKeeperCapacityFactor, 10000);
    const SFix powerShare = SFix::FromRatio(variables.GoalKeeperScoreFactor, 10000);
    for (MatchPlayer* player : players) {
        if (!player->IsActive() || !player->IsGoalkeeper()) continue;
        const PlayerData& stats = player->GetPlayerData();
        // The factors are in ten-thousandths, so 100 stands for 0.01. Power counts from 70: with
        // that share, 90 adds 0.2 and 60 takes 0.1 away.
        const SFix amount = stats.FatigueFactorInvMaxEx * capacityShare + SFix(stats.Power - 70) * powerShare;
        player->QueueStaminaRecovery(amount * (1 + stats.GetGreenStat(StatKind::CapacityAtk, false)));
    }
}

void MatchTeam::RequestPause(bool forced)
{
    // Only kind 1 is a grant; other values go out as the answer. Neither way of granting calls
    // SetPauseApplyCount here, which is left to AnswerTimeoutRequest.
    const int32_t kind = data.GetPauseApplyType(forced);
    if (kind != 1)
        match.outbox.Send(TimeoutAnswered{.side = index, .answer = kind});
    else if (!match.constants.isOnline)
        match.outbox.Send(TimeoutGranted{.side = index, .time = match.SimTime() + 40});
    else if (index == match.UserSide()) // the rival's client requests the rival's time-outs
        match.outbox.Send(ScriptCall{.function = "MatchPauseRequest"});
}

// Orders of the user and the coach

void MatchTeam::SetFocus(TeamFocus focus, int32_t level)
{
    state.focus = focus;
    // A level of 130 becomes 100, and a negative one becomes 0.
    state.focusLevel = std::clamp(level, 0, 100);
    state.focusTime = match.ShownClock();
}

void MatchTeam::ClearFocus()
{
    state.focus = TeamFocus::focusNone;
    state.focusLevel = 0;
}

void MatchTeam::SetTacticStyle(TeamTacticFocus style)
{
    state.tacticStyle = style;
    state.tacticStyleTime = match.ShownClock();
}

MatchPlayer* MatchTeam::CoachSelectedPlayer() const { return PlayerByIndex(state.coachSelectedPlayer); }

void MatchTeam::SetCoachSelectedPlayer(const MatchPlayer* player) { state.coachSelectedPlayer = IndexOf(player); }

} // namespace drevan
