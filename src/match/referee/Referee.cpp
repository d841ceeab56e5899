/*
 * Decides when play stops and runs each stoppage until the ball is played again. In open play,
 * Tick lets WatchOpenPlay look for a reason; Stop then stores the kind, side and spot of the
 * restart with its times. RunStoppage compares the clock with these times: the teams are placed at
 * `placeTime`, Resume frees the ball at `resumeTime`, and CheckRestartTaken ends the set piece
 * once the ball is played. Many of these moments are tested with ==, so the match's clock has to
 * hit them exactly.
 */
#include "match/referee/Referee.h"

#include "data/MatchData.h"
#include "data/PitchAreaMgr.h"
#include "data/StoryMatchDefine.h"
#include "match/Match.h"
#include "math/FixLiteral.h"
#include "math/FixMath.h"

namespace drevan {

namespace {

// Times in ms
constexpr uint64_t kMaskLead = 400; // how long a mask covers the screen before the players are placed
constexpr uint64_t kShortBreak = 1000;
constexpr uint64_t kGoalBreak = 3000;
constexpr uint64_t kPhaseBreak = 1500;
constexpr uint64_t kKickOffWait = 3200;
constexpr uint64_t kAutoKickDelay = 10000, kKeeperDelay = 3000, kAutoKickWindow = 600;
constexpr uint64_t kAbsentDelay = 2000; // for the set piece of an absent user
constexpr uint64_t kMaxAddedTime = 20000;

constexpr int64_t kLineWidth = 600; // of the touchline; the ball is out once it is beyond
constexpr int64_t kGoalLineWidth = 1200;

} // namespace

void Referee::Tick()
{
    if (state.isMatchOver) return;
    // If the recorder stops leading while it is still awaited, nobody has placed the teams, since
    // PlaceTeams left that to it.
    if (match.IsBallInPlay())
        state.waitsForRecorder = false;
    else if (state.waitsForRecorder && !match.inputs.recorderLeads) // the recording has ended instead
        match.constants.isTraining ? ContinueTraining() : PlaceTeams();
    if (match.IsOpenPlay()) {
        WatchOpenPlay();
    } else if (match.IsBallInPlay()) {
        const uint64_t now = match.SimTime();
        // Users can't hand their team to the computer until the first kick-off has been taken, or is as late as this.
        if (state.autoKickTime != 0 && now >= state.autoKickTime && now <= state.autoKickTime + 200)
            match.SetAllowChangeControl(true);
    } else if (state.active) {
        RunStoppage();
    }
    // A prediction that isn't allowed may neither end the set piece nor run down the grace time.
    if (match.IsPredicting() && !match.PredictionAllowed()) return;
    if (match.IsSetPieceRunning()) CheckRestartTaken();
    // WatchOpenPlay tests for exactly 0, so the 400 ms that EndSetPiece sets must be a multiple of
    // the frame time.
    if (state.throwInGraceMs > 0) state.throwInGraceMs -= GameDefines::kLogicFrameTime;
}

/// Looks for a reason to stop play. The first one counts, and the others are skipped.
void Referee::WatchOpenPlay()
{
    state.lastBallPosition = match.ball.CurrentPos();
    const bool isTimeUp = IsPhaseTimeUp();
    state.addedMs = isTimeUp ? state.addedMs + GameDefines::kLogicFrameTime : 0;
    if (isTimeUp && (!IsAttackNearGoal() || IsAddedTimeUp())) {
        // If a prediction is given up here, the tick ends before anything is decided. The line
        // checks below do the same.
        if (match.GiveUpPrediction()) return;
        state.foul.advantage = false;
        // A foul whistled here puts the end of the phase off: time is still up when open play
        // returns, so the same test is made again then.
        if (!WhistlePendingFoul()) NextPhase(false);
        return;
    }
    CheckGoalLine();
    // Stop takes the ball out of play, so each check is skipped once an earlier one has stopped
    // it.
    if (match.IsBallInPlay() && state.throwInGraceMs == 0) CheckTouchLine();
    if (match.IsBallInPlay()) WhistlePendingFoul();
}

void Referee::RunStoppage()
{
    if (match.GiveUpPrediction()) return;
    const uint64_t now = match.SimTime();
    const bool isKickOff = state.setPieceType == SetPieceType::KickOff;
    if (now == state.stopTime + 300 && !state.startsPhase && !isKickOff) match.outbox.Send(PlaySound{}); // whistle
    ShowPendingCards();
    if (state.maskTime != 0 && now == state.maskTime) ShowRestartMask(true, true, false);
    if (now == state.placeTime) {
        if (state.startsPhase && !StartPhase()) return;
        if (match.constants.isTraining) return ContinueTraining();
        PlaceTeams();
        if (isKickOff) OnKickOffPlaced();
    }
    if (now == state.placeTime + 50) match.outbox.Send(StrategyNoticesAllowed{});
    if (now >= state.placeTime + 2300 && !state.crowdKickOffDone) {
        state.crowdKickOffDone = true;
        match.outbox.Send(CrowdPhase{CrowdAudioPhase::KickOff});
    }
    // `phaseStartPending` lasts until Resume, so a free kick or a corner gets no such
    // announcement. Without a taker, as when the recorder sets up the restart, there is none
    // either.
    if (now + 1500 == state.resumeTime && state.phaseStartPending && state.taker != kNobody) {
        const bool own = Taker()->TeamIndex() == match.UserSide();
        if (match.Period() == MatchPhase::FirstHalf) match.outbox.Send(Announcement{"Game1", 2, 0, own});
        if (match.Period() == MatchPhase::SecondHalf) match.outbox.Send(Announcement{"Game2", 2, 0, own});
    }
    if (now == state.resumeTime) Resume();
}

/// Returns false if the match is over instead.
bool Referee::StartPhase()
{
    const bool isLevel = match.GoalCount(0) == match.GoalCount(1);
    const bool isForced = GameDefines::kForceEndTime != 0 && match.ShownClock() >= GameDefines::kForceEndTime;
    // Lets a story open in extra time even if overtime isn't a rule or the score isn't level.
    const bool isStoryStart = match.constants.story && match.PlayingTime() == state.stopTime;
    // NextPhase has already set the coming period, so FirstExtraTime here means that the second
    // half has just ended, and Penalties that extra time has. With no shoot-out to play, the
    // latter ends the match.
    switch (match.Period()) {
    case MatchPhase::PreMatch: match.SetPeriod(MatchPhase::FirstHalf); break;
    case MatchPhase::FirstExtraTime:
        if (isStoryStart) break;
        if (!match.constants.Has(MatchRule::Overtime)) return EndMatch(true), false;
        if (!isLevel) return EndMatch(false), false;
        break;
    case MatchPhase::Penalties: return EndMatch(true), false;
    default: break;
    }
    if (isForced) return EndMatch(true), false;
    state.startsPhase = false;
    return true;
}

void Referee::EndMatch(bool tellScripts)
{
    // Tick returns at once from now on, so no later stoppage or restart can begin from there.
    state.isMatchOver = true;
    if (tellScripts) match.NotifyScripts(ScriptEvent::kMatchOver);
    match.outbox.Send(MatchEnded{MatchEndType::MatchEnd});
}

/// Continues a training session, in which play resumes without a set piece.
void Referee::ContinueTraining()
{
    const bool isLed = match.inputs.recorderLeads;
    // At clock 0 PlaceTeams places them even if the recorder leads; later on the recorder does it.
    if (!isLed || match.ShownClock() == 0) PlaceTeams();
    EndSetPiece();
    match.SetKickedOff(true);
    // Set after PlaceTeams, which writes this flag too.
    state.waitsForRecorder = isLed;
    if (isLed)
        match.outbox.Send(RecorderCalled{RecorderCalled::For::Training});
    else
        match.SetBallInPlay();
}

void Referee::PlaceTeams()
{
    // In a recorded match the recorder sets up the restarts once the clock has left 0, and nothing
    // is placed here.
    state.waitsForRecorder = match.constants.isRecorded && match.inputs.recorderLeads && match.ShownClock() != 0;
    if (state.waitsForRecorder) {
        match.outbox.Send(RecorderCalled{RecorderCalled::For::SetPiece});
        return;
    }
    state.offsideCandidates = {};
    match.ResetSituation(state.position);
    for (int32_t side = 0; side < 2; ++side)
        match.TeamAt(side).GetTeamAi().PlaceForSetPiece(state.setPieceType, state.side);
    state.taker = IndexOf(match.TeamAt(state.side).GetTeamAi().SetPieceTaker());
    ShowRestart();
}

void Referee::ShowRestart()
{
    if (state.side == match.UserSide())
        match.outbox.Send(CameraRestart{state.setPieceType, state.side, state.position});
}

void Referee::OnKickOffPlaced()
{
    if (state.afterGoal) {
        state.afterGoal = false;
        // Stamina for the goalkeeper who conceded. `state.side` may be the other team if the goal ended a half.
        match.TeamAt(1 - match.ScoringTeamIndex()).AddKeeperCapacity();
        match.events.Dispatch({.trigger = SkillTrigger::CenterKickOff});
        // The crowd only reacts to the first KickOff of a match, and to no other phase.
        match.outbox.Send(CrowdPhase{state.side != 0 ? CrowdAudioPhase::KickOff : CrowdAudioPhase::AwayGoal});
    }
    match.outbox.Send(PhaseShown{match.Period()});
    if (state.phaseStartPending) match.outbox.Send(TeamLogosShown{true});
}

void Referee::Resume()
{
    if (state.phaseStartPending) {
        // Cleared only now, since RunStoppage and OnKickOffPlaced still needed it for their
        // announcements.
        state.phaseStartPending = false;
        match.outbox.Send(PlaySound{});
    }
    match.SetBallInPlay();
    match.SetKickedOff(true);
    state.autoKickTime = state.resumeTime + kAutoKickDelay;
    match.BeginSetPiece(state.setPieceType);
}

/// Ends the set piece once the taker, or anybody else, has played the ball.
void Referee::CheckRestartTaken()
{
    const MatchPlayer* taker = Taker();
    const MatchPlayer* toucher = match.LastTouchTeamIndex() < 0 ? nullptr : match.LastToucher();
    const bool isKickOff = state.setPieceType == SetPieceType::KickOff;
    // At a kick-off the taker has to be the last toucher. In other set pieces his animation must
    // have ball contact, and its touch must no longer be pending, so the run-up doesn't end the
    // set piece.
    const bool byTaker =
        taker && (isKickOff ? taker == toucher : taker->Humanoid().HasBallContact() && !taker->IsAnimTouchPending());
    // Running into the ball takes the set piece, too: nobody could play a ball that has then rolled off the pitch.
    constexpr int64_t kRolling = 2500; // 0.25 m/s: a slower ball stops within 6 cm
    // A ball that a player holds moves along with him, so its movement counts only without a
    // forced owner.
    const bool isRolling = !match.ForcedBallOwner() && match.ball.GetMovementL().Flat().Length() > kRolling;
    if (byTaker || isRolling || (toucher && toucher != taker)) EndSetPiece();
}

void Referee::EndSetPiece()
{
    state.active = false;
    match.EndSetPiece();
    match.AllowPrediction();
    for (int32_t side = 0; side < 2; ++side)
        match.TeamAt(side).GetTeamAi().PlaceForSetPiece(SetPieceType::None, -1);
    // For this long CheckTouchLine isn't called, as a throw-in starts on the very line that it
    // watches.
    state.throwInGraceMs = 400;
    // Unlike DropFoul, this keeps no card: a foul that led to this set piece had its card shown
    // with the whistle.
    state.foul.offender = kNobody;
    state.foul.level = FoulRecord::None;
    // A match that got here without StartPhase would otherwise stay in PreMatch, which has no end
    // time of its own.
    if (match.Period() == MatchPhase::PreMatch) match.SetPeriod(MatchPhase::FirstHalf);
    match.SetAllowChangeControl(true);
    match.outbox.Send(TeamLogosShown{false});
    match.outbox.Send(CameraRestart{});
}

bool Referee::IsPhaseTimeUp() const
{
    const uint64_t clock = match.ShownClock();
    const auto endOf = [](MatchPhase phase) {
        switch (phase) {
        case MatchPhase::FirstHalf: return GameDefines::kFirstHalfTime;
        case MatchPhase::SecondHalf: return GameDefines::kSecondHalfTime;
        case MatchPhase::FirstExtraTime: return GameDefines::kFirstExtraTime;
        case MatchPhase::SecondExtraTime: return GameDefines::kSecondExtraTime;
        default: return UINT64_MAX;
        }
    };
    return clock > endOf(match.Period()) || (GameDefines::kForceEndTime != 0 && clock > GameDefines::kForceEndTime);
}

/// Returns whether the ball is near a goal and its defenders don't clearly have it. No phase ends during such an
/// attack.
bool Referee::IsAttackNearGoal() const
{
    constexpr SFix kClear = 1.4_fix;
    const int64_t x = state.lastBallPosition.x;
    if (std::abs(x) <= GameDefines::CriticalWidthL) return false;
    const int32_t end = x > 0 ? 1 : -1;
    // With the ball at x > 0, `end` is 1 and the defenders are the team whose own goal is at 1.
    const MatchTeam& defending = match.TeamAt(match.TeamAt(0).OwnGoalSide() == end ? 0 : 1);
    return !(defending.HasSoleBallReach() && defending.Momentum() >= kClear);
}

/// Returns whether added time has run out. Without this limit, a team could keep the ball near a goal for ever.
bool Referee::IsAddedTimeUp() const
{
    constexpr uint64_t kPenaltyMs = 3000;
    const bool isPenaltyOpen =
        state.setPieceType == SetPieceType::Penalty && match.SimTime() < match.LastRestartTime() + kPenaltyMs;
    // `setPieceType` keeps its value after the set piece, so the time limit is what tells a fresh
    // penalty from an old one. It gets 3000 ms to be decided even if added time is over.
    return state.addedMs > kMaxAddedTime && !isPenaltyOpen;
}

// Only sets the schedule, which RunStoppage carries out. With 1000 and 1000, the mask comes at 600
// ms, the teams are placed at 1000 and the ball is free at 2000. A `placeMs` below 400 puts the
// mask before the stop, so none is shown.
void Referee::Stop(SetPieceType kind, int32_t side, IntVector3 position, uint64_t placeMs, uint64_t resumeMs)
{
    match.ClearBallInPlay();
    state.active = true;
    state.waitsForRecorder = false;
    state.setPieceType = kind;
    state.side = side;
    state.position = position;
    state.taker = kNobody;
    state.stopTime = match.SimTime();
    state.placeTime = state.stopTime + placeMs;
    state.maskTime = state.placeTime - kMaskLead;
    state.resumeTime = state.placeTime + resumeMs;
}

void Referee::Announce(std::string_view text) { match.outbox.Send(Announcement{text, 2, 1}); }

void Referee::CheckGoalLine()
{
    const bool isGoal = match.IsGoalScored();
    const IntVector3 ball = state.lastBallPosition;
    if (!isGoal && std::abs(ball.x) <= GameDefines::pitchHalfWL + kGoalLineWidth) return;
    if (match.GiveUpPrediction()) return;
    state.foul.advantage = false;
    if (isGoal) {
        // The goal counts instead of the foul, but a card for it is kept, and ShowPendingCards
        // deals with it in this stoppage.
        DropFoul();
        const int32_t scoring = match.ScoringTeamIndex();
        Stop(SetPieceType::KickOff, 1 - scoring, {}, kGoalBreak, kKickOffWait);
        state.afterGoal = true;
        match.outbox.Send(CrowdPhase{scoring != 0 ? CrowdAudioPhase::AwayGoal : CrowdAudioPhase::HomeGoal});
        match.UpdateSaveCredit(nullptr, SetPieceType::KickOff);
        return;
    }
    if (WhistlePendingFoul()) return;

    const MatchTeam& last = match.LastTouchTeam();
    const int64_t ownGoal = last.OwnGoalSide();
    const int32_t side = 1 - last.TeamIndex();
    // Positive if the ball went out at the own end of the team that touched it last, as with x =
    // -530000 and an own goal at -1. The other team then gets a corner, and otherwise a goal kick.
    if (ball.x * ownGoal > 0) {
        const int64_t corner = ball.y < 1 ? -GameDefines::pitchHalfHL : GameDefines::pitchHalfHL;
        Stop(SetPieceType::Corner, side, {ownGoal * GameDefines::pitchHalfWL, corner, 0}, kShortBreak, kShortBreak);
        match.data.AddCorners(side);
        Announce("Game8");
    } else {
        if (match.ball.GetBallTouchType() == PlayerAction::Shot) PlayMissedShotSounds(last.TeamIndex());
        // At the far end from the last team's goal, 92% of the way from the centre to the goal
        // line.
        const IntVector3 spot{GameDefines::pitchHalfWL * 92 / 100 * -ownGoal, 0, 0};
        Stop(SetPieceType::GoalKick, side, spot, kShortBreak, kShortBreak);
        Announce("Game9");
    }
    match.UpdateSaveCredit(nullptr, state.setPieceType);
}

/// Plays the crowd's disappointment at a missed shot, and another sound if it was a hard one. The first sound takes the
/// user's team for the home team, the second one side 0.
void Referee::PlayMissedShotSounds(int32_t side)
{
    constexpr int64_t kHard = 120000;
    const auto cry = [this](bool home) {
        match.outbox.Send(PlaySound{home ? MatchSound::HomeAttackFailed : MatchSound::AwayAttackFailed});
    };
    cry(side == match.UserSide());
    if (match.ball.GetMovementL().Length() >= kHard) cry(side == 0);
}

/// Returns the team that wastes time: its goalkeeper keeps holding the ball, or it keeps the ball in its own half. If a
/// limit is 0, it doesn't apply.
std::optional<int32_t> Referee::DelayingTeam() const
{
    const auto [keeperLimit, halfLimit] = GameDefines::DelayingTriggerms;
    for (int32_t side = 0; side < 2; ++side) {
        const MatchTeam& team = match.TeamAt(side);
        if (keeperLimit > 0 && team.KeeperHoldMs() > keeperLimit) return side;
        if (halfLimit > 0 && team.OwnHalfHoldMs() > halfLimit) return side;
    }
    return std::nullopt;
}

void Referee::CheckTouchLine()
{
    constexpr int64_t kFromCorner = 6000;
    const std::optional<int32_t> delaying = DelayingTeam();
    const IntVector3 ball = state.lastBallPosition;
    // Delaying ends play even with the ball on the pitch. The opponents then get a throw-in at the
    // touchline on the ball's side.
    if (!delaying && std::abs(ball.y) <= GameDefines::pitchHalfHL + kLineWidth) return;
    if (match.GiveUpPrediction()) return;
    state.foul.advantage = false;
    if (WhistlePendingFoul()) return;

    const int64_t most = GameDefines::pitchHalfWL - kFromCorner;
    const IntVector3 spot{FixMath::Clamp(ball.x, -most, most),
                          ball.y < 1 ? -GameDefines::pitchHalfHL : GameDefines::pitchHalfHL, 0};
    const int32_t side = 1 - delaying.value_or(match.LastTouchTeam().TeamIndex());
    Stop(SetPieceType::ThrowIn, side, spot, kShortBreak, kShortBreak);
    if (delaying)
        match.outbox.Send(Announcement{"matchinfo7", 5, 2});
    else
        Announce("Game10");
}

void Referee::NextPhase(bool quick)
{
    const MatchPhase ended = match.Period();
    const bool isFirst = ended == MatchPhase::FirstHalf || ended == MatchPhase::FirstExtraTime;
    match.outbox.Send(PlaySound{MatchSound::ThreeWhistles});
    // Each waiting card adds 1000 ms before the teams are placed: two cards give 3500 ms, or 2000
    // if `quick`. Side 1 kicks off the second phase of a pair, side 0 the first.
    Stop(SetPieceType::KickOff, isFirst ? 1 : 0, {}, 1000 * state.pendingCards.size() + (quick ? 0 : kPhaseBreak),
         kKickOffWait);
    state.startsPhase = state.phaseStartPending = true;

    const bool hasNext = ended != MatchPhase::PreMatch && ended != MatchPhase::Penalties;
    // Relies on the phases being numbered in the order of play.
    const MatchPhase next = hasNext ? static_cast<MatchPhase>(static_cast<int>(ended) + 1) : MatchPhase::PreMatch;
    match.SetPeriod(next);
    match.events.Dispatch({.trigger = SkillTrigger::MatchPhaseChange, .phase = next});
    match.outbox.Send(PhaseShown{next, true});
}

void Referee::ShowRestartMask(bool allowTimeout, bool skipTimeoutAfterGoal, bool afterReplay)
{
    const bool isLevel = match.GoalCount(0) == match.GoalCount(1);
    const MatchPhase phase = match.Period();
    const bool mayBeginTimeout = allowTimeout && phase != MatchPhase::Penalties &&
                                 (isLevel || phase != MatchPhase::FirstExtraTime) &&
                                 (!skipTimeoutAfterGoal || !match.IsGoalScored());
    if (mayBeginTimeout && match.TryPauseAtHalfTime()) {
        state.maskTime = 0;
        return;
    }
    // Repeats the conditions under which StartPhase ends the match, so no mask announces a restart
    // that doesn't come. The two must be changed together.
    const bool isEnd = state.startsPhase &&
                       (phase == MatchPhase::Penalties || (phase == MatchPhase::FirstExtraTime &&
                                                           (!match.constants.Has(MatchRule::Overtime) || !isLevel)));
    if (isEnd || match.inputs.recorderLeads) return;
    match.outbox.Send(RestartMask{state.setPieceType, afterReplay});
}

ButtonFunction Referee::ForcedRestartButton(int32_t side, bool isAbsent, uint64_t& keeperHoldsSince) const
{
    // After each delay there is a short window in which the button is pressed.
    const auto isOpen = [](uint64_t since, uint64_t delay) { return since % (delay + kAutoKickWindow) >= delay; };
    const uint64_t now = match.SimTime();
    const MatchPlayer* owner = match.BallOwner();
    // `e_ButtonFunction_Size` stands for no button here. `keeperHoldsSince` isn't touched on this
    // way out.
    if (!owner || owner->TeamIndex() != side || match.inputs.waitsForUser) return e_ButtonFunction_Size;
    // With a delay of 10000 the button is pressed from 10000 to 10599 ms after the resume, and
    // next from 20600, since the pattern repeats every 10600 ms.
    const uint64_t delay = isAbsent ? kAbsentDelay : kAutoKickDelay;
    // Tutorials wait for the user for as long as it takes.
    const bool isLate = isOpen(now - state.resumeTime, delay) && !match.inputs.recorderLeads;
    if (match.IsBallInPlay() && match.IsSetPieceRunning() && isLate)
        return state.setPieceType == SetPieceType::Penalty ? e_ButtonFunction_Shot : e_ButtonFunction_ShortPass;

    const MatchPlayer* holder = match.ForcedBallOwner();
    // The caller keeps this time between calls, and 0 means that no goalkeeper holds the ball. The
    // first call with a keeper starts it, and the button follows 3000 ms later.
    if (!holder || !holder->IsGoalkeeper()) {
        keeperHoldsSince = 0;
    } else if (keeperHoldsSince == 0) {
        keeperHoldsSince = now;
    } else if (isOpen(now - keeperHoldsSince, kKeeperDelay)) {
        return e_ButtonFunction_ShortPass;
    } else if (holder->Controller().State().action.mode == ButtonAction::Mode::Attacking) {
        keeperHoldsSince = now; // the goalkeeper is about to kick it
    }
    return e_ButtonFunction_Size;
}

bool Referee::IsOverdue(int32_t side) const
{
    // `autoKickTime` is already 10000 ms after the resume, so a set piece is overdue 20000 ms
    // after it. A value of 0 means that no Resume has set it.
    return match.IsSetPieceRunning() && state.side == side && state.autoKickTime != 0 &&
           match.SimTime() >= state.autoKickTime + kAutoKickDelay;
}

MatchPlayer* Referee::Taker() const { return match.PlayerByIndex(state.taker); }

void Referee::StartStoryMatch(const StoryMatchDefine& story)
{
    constexpr uint64_t kStoryWait = 3500;
    const uint64_t time = match.JumpToMinute(story.StartMinute);
    const int32_t minute = story.StartMinute;
    // As a side, true is 1: minute 60 falls in a second period, so side 1 kicks off, and minute
    // 100 gives side 0, as in NextPhase.
    const bool secondPeriod = (minute >= 45 && minute < 90) || (minute >= 105 && minute < 120);
    const int32_t user = match.UserSide();
    // Drops everything from before, so the fields below must be set after it.
    state = {};
    // -1 stands for the side that kicks off this half.
    state.side = story.StartSide == -1 ? secondPeriod : story.StartSide != 0 ? 1 - user : user;
    // StartPhase knows a story start by this `stopTime`.
    state.stopTime = state.placeTime = time;
    state.resumeTime = time + kStoryWait;

    // Stories give spots in metres, on the pitch of the area table.
    const int64_t userGoal = match.UserTeam().OwnGoalSide();
    const int64_t attackedEnd = match.TeamAt(state.side).AttackSide();
    const auto spot = [&](int32_t along, int32_t across) {
        // Doubled because the table gives the whole width and `pitchHalfWL` is half of the pitch.
        // With a width of 100, 25 lies halfway from the centre to the goal that the user attacks.
        const SFix x = SFix::FromRatio(2 * along, PitchAreaMgr::FieldWidth()) * GameDefines::pitchHalfWL * -userGoal;
        const SFix y = SFix::FromRatio(2 * across, PitchAreaMgr::FieldHeight()) * GameDefines::pitchHalfHL;
        return IntVector3{SFix::ToLong(x), SFix::ToLong(y), 0};
    };
    const SetPieceType first = FirstRestart(story);
    // Without a first restart the kind keeps its default, and so does the position below.
    if (first != SetPieceType::None) state.setPieceType = first;
    switch (first) {
    case SetPieceType::ThrowIn: state.position = {spot(12, 0).x, -GameDefines::pitchHalfHL, 0}; break;
    case SetPieceType::Corner:
        state.position = {attackedEnd * GameDefines::pitchHalfWL, GameDefines::pitchHalfHL, 0};
        break;
    case SetPieceType::Penalty:
        state.position = {attackedEnd * (GameDefines::pitchHalfWL - GameDefines::penaltyMark), 0, 0};
        break;
    case SetPieceType::FreeKick:
        if (story.FreeKickSpot.size() == 2) state.position = spot(story.FreeKickSpot[0], story.FreeKickSpot[1]);
        break;
    case SetPieceType::GoalKick: state.position = {GameDefines::pitchHalfWL * 92 / 100 * -attackedEnd, 0, 0}; break;
    default: break;
    }
}

SetPieceType Referee::FirstRestart(const StoryMatchDefine& story)
{
    using enum SetPieceType;
    constexpr SetPieceType kByCode[] = {None, KickOff, ThrowIn, Corner, Penalty, FreeKick, GoalKick};
    // A negative code becomes a huge number here, so the one test below rejects it too.
    const auto code = static_cast<size_t>(story.StartSetPiece);
    return code < std::size(kByCode) ? kByCode[code] : None;
}

void Referee::PlaceForTutorial(TutorialPlacement placement)
{
    IntVector3 spot{30000, 0, 0};
    if (placement == TutorialPlacement::Shoot) spot.x = 350000;
    if (placement == TutorialPlacement::Position) spot.x = 0;
    const ScopedRandom random = match.UseOwnRandom();
    match.ResetSituation(spot);
    match.TeamAt(0).GetTeamAi().PlaceForSetPiece(SetPieceType::Tutorial, 0);
    state.taker = IndexOf(match.TeamAt(state.side).GetTeamAi().SetPieceTaker());
}

void Referee::StartRecordedSituation(const RecordedSituation& situation)
{
    const ScopedRandom random = match.UseOwnRandom();
    // A negative side leaves the controls as they are. Otherwise both teams are released before
    // the device is attached, so that no earlier user keeps one.
    if (situation.userSide >= 0) {
        for (int32_t side = 0; side < 2; ++side)
            match.TeamAt(side).ReleaseUserControl(true);
        match.AttachInputDevice(situation.userSide, situation.device);
        match.SetUserSide(situation.userSide);
        if (situation.isCoached) match.TeamAt(situation.userSide).ReleaseUserControl(false);
    }
    const int32_t side = match.ResetForRecording(situation.ball, situation.time, situation.owner);
    TeamAi& ownersAi = match.TeamAt(side).GetTeamAi();
    // Has to come before the placing, which needs to know the taker.
    ownersAi.SetSetPieceTakerById(situation.owner);
    const bool isRestart = situation.restart != SetPieceType::None;
    const SetPieceType kind = isRestart ? situation.restart : SetPieceType::Recording;
    for (int32_t each = 0; each < 2; ++each)
        match.TeamAt(each).GetTeamAi().PlaceForSetPiece(kind, side);
    // Also drops fouls, waiting cards and offside places from before.
    state = {};
    state.active = isRestart;
    state.setPieceType = situation.restart;
    state.side = side;
    state.resumeTime = match.SimTime();
    state.position = situation.ball.Flat();
    state.startsPhase = state.phaseStartPending = false;
    match.SetBallInPlay();
    match.SetKickedOff(true);
    // Without a restart the ball is already live, and no set piece has to be begun.
    if (!isRestart) return;
    state.taker = IndexOf(ownersAi.SetPieceTaker());
    ShowRestart();
    Resume();
}

} // namespace drevan
