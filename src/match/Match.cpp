/*
 * Runs a football match in fixed ticks, from building the teams to telling scripts what happened.
 * AdvanceTimeTarget moves targetTime ahead of state.simTime, which makes a tick due; PreTick then
 * settles ball contacts, goals and rules and ticks the teams, and Tick steps the players, updates
 * possession and advances the clocks until simTime has caught up. A pause stops this cycle until
 * EndReplay. The snapshot methods save and rewind everything that ForEachState visits, together
 * with the position in the outbox, so a tick must keep its lasting results in those objects.
 */
#include "match/Match.h"

#include "data/ConfigTable.h"
#include "data/MatchData.h"
#include "data/StoryMatchDefine.h"
#include "match/ball/BallContacts.h"
#include "match/StoryMatchDirector.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

constexpr uint64_t kReplayAfterMs = 3000; ///< time from a goal to its replay

} // namespace

// The parameter has its own name so that the body reads the member and not the moved-from
// argument. Members are initialized in the order of their declaration, so constants is ready when
// skillConstants reads it.
Match::Match(MatchConstants theConstants, MatchData& data, const MatchContent& content)
    : constants(std::move(theConstants)), data(data), content(content), skillConstants(constants, data), ball(*this),
      referee(*this), bodyContests(*this), teamData{data.GetTeamData(0), data.GetTeamData(1)}, perception(512),
      userSide(constants.userSide), isLockstep(constants.isLockstep)
{
    data.SaveTeams();
    // The seed has to be in place before UseOwnRandom, because the teams built below may already
    // draw random numbers.
    state.randomState = constants.seed;
    state.difficulty = state.baseDifficulty = constants.difficulty;
    const ScopedRandom random = UseOwnRandom();
    // While side 1 is being built, teams[1] is still null, which PlayerByIndex allows for.
    for (int32_t side = 0; side < 2; ++side)
        teams[side] = std::make_unique<MatchTeam>(*this, side, *teamData[side]);
    officials = std::make_unique<MatchOfficials>(*this);
    if (constants.skipsKickOff) referee.SkipKickOff();
    if (constants.story) {
        referee.StartStoryMatch(*constants.story);
        CreditEarlierGoals();
        if (constants.hasTasks) storyDirector = std::make_unique<StoryMatchDirector>(*this);
    }
    // Init runs only now, when both teams and the officials exist, so that a player can look up
    // anybody in the match.
    for (const auto& team : teams) {
        for (MatchPlayer* player : team->Players())
            player->Init();
    }
    officials->Place();
    state.ballOwner = teams[0]->Players().front()->GetPlayerIndex();
}

// Defined here because the header only declares StoryMatchDirector, and unique_ptr needs the
// complete type to delete it.
Match::~Match() = default;

// A tick that is already due isn't added to, so repeated calls don't pile up time. With a factor
// of 0.5 and simTime 100, the target becomes 105 and a tick runs to 110; the next call gives 110,
// which isn't due, and the one after gives 115. That makes one tick for every two calls. A paused
// match reports true so that Tick still serves the story director.
bool Match::AdvanceTimeTarget()
{
    if (state.isPaused) return true;
    if (!IsTickDue()) targetTime += state.slowMotionFactor * GameDefines::kLogicFrameTime;
    return IsTickDue();
}

void Match::PreTick()
{
    if (state.isGameOver) state.isBallInPlay = false;
    if (state.isPaused || !IsTickDue()) return;
    const ScopedRandom random = UseOwnRandom();

    if (state.isBallInPlay) ResolveBallContacts(*this);
    CheckGoal();
    UpdateSaveCredit(nullptr, SetPieceType::None);
    referee.Tick();
    if (isPredicting && IsSomebodyLeaving()) predictionAllowed = false; // only confirmed ticks may remove players
    // Checked after the steps above because each of them may have withdrawn the permission through
    // GiveUpPrediction.
    if (isPredicting && !predictionAllowed) return;                     // the tick is given up

    // Stored before the ball moves, so that the rest of the tick can still compare with where it
    // began.
    state.ballPosition = ball.CurrentPos();
    ball.Process();
    // Captured before the teams tick, so that a player without any delay sees this tick and not
    // the last one.
    CapturePerception();
    for (const auto& team : teams)
        team->UpdateUserControl();
    for (const auto& team : teams)
        team->Tick();
    UpdateAttackingSide();
}

void Match::Tick()
{
    const ScopedRandom random = UseOwnRandom();
    if (!state.isPaused) {
        // Leaves the whole method, while a pause skips only this block: the story director and the
        // difficulty are still updated then.
        if (!IsTickDue()) return;
        StepPlayers();
        UpdateBallReach();
        UpdatePossessingSide();
        UpdateBallOwner();
        bodyContests.Resolve();
        UpdatePressureMeter();
        AdvanceClocks();
        UpdateTerritory();
        ++state.tickCount;
        // Needs the timeSinceGoal that AdvanceClocks has just updated.
        if (IsReplayDue()) StartReplay();
        // A requested pause waits until here so that the tick is completed first.
        if (std::exchange(state.isPauseDue, false)) state.isPaused = true;
    }
    if (storyDirector) storyDirector->Tick();
    UpdateAdaptiveDifficulty();
}

bool Match::IsReplayDue() const
{
    // Equality makes this true in a single tick: the time grows in steps of 10 ms and reaches 3000
    // after 300 ticks. It stands still during the replay and goes on to 3010 afterwards, so no
    // second replay starts.
    if (state.timeSinceGoal != kReplayAfterMs || constants.isTraining || inputs.IsRecorderPlaying()) return false;
    // Once the time of a half is up, the end of a replay also ends the half. A match that only the computer plays has
    // no replay then, because it must come out the same with and without replays.
    return !(constants.isWatched && referee.IsPhaseTimeUp());
}

void Match::StartReplay()
{
    state.isPaused = true;
    outbox.Send(ReplayRequested{});
}

void Match::EndReplay()
{
    if (!state.isPaused) return;
    const ScopedRandom random = UseOwnRandom();
    state.isPaused = false;
    if (state.isGoalScored && referee.IsPhaseTimeUp()) referee.NextPhase(true); // after a time-out, the phase continues
    referee.ShowRestartMask(true, false, state.isGoalScored);
    // Without this, a pause requested by the referee's calls above would wait for the end of the
    // next tick.
    state.isPaused = std::exchange(state.isPauseDue, false); // true if a time-out follows at once
}

void Match::StepPlayers()
{
    // Both teams are reset before anything else runs; resetting inside the loop below would wipe
    // flags that the first team had set on its opponents.
    for (const auto& team : teams)
        team->ResetPlayerFrameFlags();
    events.Tick();
    for (const auto& team : teams)
        team->ProcessPlayers();
    officials->Tick();
}

void Match::UpdateBallReach()
{
    // Both sides' reach is up to date before either team picks its active player, so neither
    // choice rests on the rival's old values.
    for (const auto& team : teams)
        team->UpdateBallReach();
    for (const auto& team : teams)
        team->UpdateActivePlayer();
}

bool Match::IsSomebodyLeaving() const
{
    return std::ranges::any_of(CollectActivePlayers(), &MatchPlayer::IsDueToLeave);
}

// The counter never wraps, only the slot does: record 512 goes to slot 0. The counter is part of
// the state but the ring isn't, so after a rollback the repeated ticks simply overwrite their old
// slots.
void Match::CapturePerception() { perception[state.perceptionCount++ % perception.size()].Capture(*this); }

PerceptionFrame Match::PerceptionFrameAt(int32_t delayMs) const
{
    constexpr int32_t kMaxFrames = 30;
    // Nobody sees anything from before the last restart.
    const uint64_t age = std::min<uint64_t>(delayMs, state.simTime - state.lastRestartTime);
    // A delay of 250 ms gives 25 frames. With 600 records taken and at least 30 since the restart,
    // that is record 599 - 25 = 574, in slot 62.
    const int32_t frames = SFix::ToInt(SFix::Round(SFix::FromULong(age) / GameDefines::kLogicFrameTime));
    const int32_t known = state.perceptionCount - state.perceptionsDropped;
    // The inner clamp keeps at least one record, since std::clamp needs an upper bound that isn't
    // below the lower one. The oldest view is 29 frames back, or 290 ms.
    const int32_t index = std::clamp(frames, 0, std::clamp(known, 1, kMaxFrames) - 1);
    const size_t number = std::max(state.perceptionCount, 1) - 1 - index;
    return {*this, perception[number % perception.size()], index * GameDefines::kLogicFrameTime};
}

void Match::AdvanceClocks()
{
    const bool runs = IsOpenPlay() && inputs.isClockRunning;
    if (runs) {
        state.shownClock += GameDefines::kLogicFrameTime;
        state.playingTime += GameDefines::kLogicFrameTime;
        // Without a ball owner, the time is booked for side 0.
        const int32_t side = BallOwner() ? BallOwner()->TeamIndex() : 0;
        data.AddPossessionTime_10ms(side, side == state.lastTouchTeamIndex);
    } else {
        state.deadBallTime += GameDefines::kLogicFrameTime;
    }
    state.simTime += GameDefines::kLogicFrameTime;
    // The comparison is strict: slow motion until 5000 ends in the tick that brings simTime to
    // 5010.
    if (state.slowMotionEndsByItself && state.slowMotionUntil < state.simTime) StopSlowMotion();
    state.timeSinceGoal =
        state.isGoalScored && !inputs.skipsReplays ? state.timeSinceGoal + GameDefines::kLogicFrameTime : 0;
    // A stopped clock could rest exactly on a mark and would then report it in every tick.
    if (runs) NotifyMinuteMark();
}

void Match::NotifyMinuteMark()
{
    if (constants.isPractice || constants.isFriendMatch) return;
    // The time in which the shown clock advances by one and a half minutes
    const uint64_t unit = GameDefines::kMatchTimeSpeed == 0 ? 0 : 90000 / GameDefines::kMatchTimeSpeed;
    struct Mark {
        int32_t minute;
        uint64_t clock;
    };
    // The mark for half-time comes one tick early, so that it's still in the first half.
    const Mark marks[] = {{15, 10 * unit}, {30, 20 * unit}, {45, 30 * unit - 10}, {60, 40 * unit}, {75, 50 * unit}};
    // Each mark is a multiple of 10 ms, so a clock that stands on whole ticks can't step over it.
    // With a speed of 15, for example, unit is 6000 and minute 15 comes at 60000 ms. With a speed
    // of 0 no mark is ever met, because a running clock is past 0.
    for (const Mark& mark : marks) {
        if (state.shownClock != mark.clock) continue;
        const auto time = static_cast<uint32_t>(state.simTime);
        outbox.Send(ScriptCall{"MatchEventNotify", {ScriptEvent::kMinuteMark, 0, 0, time, mark.minute}, 5});
        return;
    }
}

int32_t Match::ShownMinute() const { return GameDefines::ShownSeconds(state.shownClock) / 60; }

void Match::SetPeriod(MatchPhase period)
{
    state.period = period;
    // Each phase starts the clock at the nominal end of the one before, so added time isn't
    // carried over.
    switch (period) {
    case MatchPhase::PreMatch: break;
    case MatchPhase::FirstHalf: state.shownClock = 0; break;
    case MatchPhase::SecondHalf:
        state.shownClock = GameDefines::kFirstHalfTime;
        for (const auto& team : teams)
            team->RecoverStaminaAtHalfTime(GameDefines::FatigueHalfRelexP);
        break;
    case MatchPhase::FirstExtraTime:
        state.shownClock = GameDefines::kSecondHalfTime;
        for (const auto& team : teams)
            team->GetTeamData().UseUpTimeouts();
        break;
    case MatchPhase::SecondExtraTime: state.shownClock = GameDefines::kFirstExtraTime; break;
    case MatchPhase::Penalties: state.shownClock = GameDefines::kSecondExtraTime; break;
    }
}

// Sets the period directly, because SetPeriod would overwrite the clock and restore stamina. A
// limit belongs to the later phase, so minute 45 is in the second half; from 120 on, the period
// stays as it was.
uint64_t Match::JumpToMinute(int32_t minute)
{
    GoToTime(GameDefines::GetMatchTimeByShowTime(minute));
    if (minute < 45)
        state.period = MatchPhase::FirstHalf;
    else if (minute < 90)
        state.period = MatchPhase::SecondHalf;
    else if (minute < 105)
        state.period = MatchPhase::FirstExtraTime;
    else if (minute < 120)
        state.period = MatchPhase::SecondExtraTime;
    return state.simTime;
}

void Match::GoToTime(uint64_t time)
{
    time = time / 10 * 10; // whole ticks, since due times are compared for equality
    state.shownClock = state.playingTime = state.simTime = time;
    targetTime = SFix::FromULong(time);
}

void Match::StartSlowMotion(uint64_t until, SFix factor, bool endsByItself)
{
    // A running slow motion can't be replaced or extended. One that doesn't end by itself can be
    // replaced once its `until` has passed.
    const bool runs = state.slowMotionUntil != 0 && state.slowMotionUntil >= state.simTime;
    constexpr SFix kMin = 0.01_fix; // anything slower would take forever
    if (runs || factor < kMin || inputs.recorder == RecorderState::Recording) return;
    state.slowMotionUntil = until;
    state.slowMotionFactor = factor;
    state.slowMotionEndsByItself = endsByItself;
}

void Match::StopSlowMotion()
{
    state.slowMotionUntil = 0;
    state.slowMotionFactor = 1;
}

/// Lowers the difficulty step by step while the user is behind, and raises it with the user's lead. Two table variables
/// hold the numbers for that, in hundredths:
/// - BecomeEasy: the lead below which it applies, the change per step, the steps per minute, the lowest difficulty, and
///   a second limit for the lead
/// - BecomeHard: the change per goal, the lead from which goals count, the highest difficulty, and the lead from which
///   it applies
/// A story decides for itself which of the two it uses. In cup matches against the computer, PVP_X1 and PVP_X2 switch
/// them on.
void Match::UpdateAdaptiveDifficulty()
{
    const auto& variables = skillConstants.table->Variables;
    const bool isCup = constants.isChampionShip && !constants.isLockstep;
    const bool easier = (constants.story && constants.story->BecomeEasy) || (isCup && variables.PVP_X1 == 1);
    const bool harder = (constants.story && constants.story->BecomeHard) || (isCup && variables.PVP_X2 == 1);
    if (!easier && !harder) return;
    if (constants.isRecorded && state.period <= MatchPhase::FirstHalf) return;

    const auto percent = [](int32_t value) { return SFix::FromRatio(value, 100); };
    const auto& easy = variables.BecomeEasy;
    const auto& hard = variables.BecomeHard;
    const SFix lead = GoalCount(userSide) - GoalCount(1 - userSide);
    // Starts from the base each time, so calling this in every tick doesn't add up, and an
    // equalizer takes the change back.
    SFix difficulty = state.baseDifficulty;
    if (easier && lead < percent(easy[0]) && lead < percent(easy[4]) && state.baseDifficulty > percent(easy[3])) {
        // With a base of 0.60, 50 hundredths of a step per minute and 0.01 per step, minute 30
        // gives 15 steps and 0.45. A base already at or below the lowest difficulty is left alone,
        // as the maximum would raise it.
        const int32_t steps = SFix::ToInt(percent(easy[2]) * ShownMinute());
        difficulty = SFix::Max(state.baseDifficulty - percent(easy[1]) * steps, percent(easy[3]));
    }
    // With 0.10 per goal counted from a lead of 1, a base of 0.50 and a lead of 3 give 0.70.
    if (harder && lead >= percent(hard[3]) && difficulty < percent(hard[2]))
        difficulty = SFix::Min(state.baseDifficulty + percent(hard[0]) * (lead - percent(hard[1])), percent(hard[2]));
    state.difficulty = difficulty;
}

SFix Match::DifficultyAfterDefeat() const
{
    const auto& story = constants.story;
    if (!constants.isRolePlay || !story || !story->ReduceDifficulty) return state.baseDifficulty;
    const auto& variables = skillConstants.table->Variables;
    const SFix least = SFix::FromRatio(variables.rp_defeat_lower_limit, 100);
    const SFix lower = state.difficulty - SFix::FromRatio(variables.rp_defeat_down_value, 100);
    // From 0.50, a step of 0.10 with a limit of 0.45 gives 0.45; from 0.40, the result stays 0.40.
    return SFix::Min(SFix::Max(lower, least), state.difficulty); // the lower limit must not raise the difficulty
}

void Match::TakeSnap()
{
    // The marks run parallel to the snapshots, so whatever adds, drops or clears one must do the
    // same to the other.
    outboxMarks.Push() = outbox.Mark();
    ForEachState([](std::string_view, auto& object) { object.TakeSnap(); }, *this);
}

void Match::RestoreSnap(bool front)
{
    ForEachState([front](std::string_view, auto& object) { object.RestoreSnap(front); }, *this);
    // targetTime isn't part of the saved state and is derived from the restored simTime, so this
    // has to follow the restore. The caller has to advance it again before a tick is due.
    targetTime = SFix::FromULong(state.simTime);
    // Takes back the messages sent since the snapshot, which the repeated ticks would otherwise
    // send twice.
    outbox.Cut(outboxMarks.Peek(front));
}

void Match::DiscardSnap(bool front)
{
    ForEachState([front](std::string_view, auto& object) { object.DiscardSnap(front); }, *this);
    outboxMarks.Drop(front);
}

void Match::ResetSnap()
{
    ForEachState([](std::string_view, auto& object) { object.ResetSnap(); }, *this);
    outboxMarks.Clear();
}

// The oldest snapshot is the furthest a rollback can go. Without any snapshot, everything up to
// now is final.
uint64_t Match::ConfirmedOutboxMark() { return SnapCount() > 0 ? outboxMarks.Peek(true) : outbox.Mark(); }
uint64_t Match::ConfirmedTime() { return SnapCount() > 0 ? snaps.Peek(true).simTime : state.simTime; }

MatchPlayerBase* Match::PersonByIndex(PlayerIndex person) const
{
    if (person >= MatchOfficials::kFirstIndex) return &(*officials)[person - MatchOfficials::kFirstIndex];
    return PlayerByIndex(person);
}

PlayerList Match::CollectActivePlayers() const
{
    PlayerList players = teams[0]->CollectActivePlayers();
    for (MatchPlayer* player : teams[1]->CollectActivePlayers())
        players.push_back(player);
    return players;
}

void Match::NotifyScripts(int32_t event, int32_t player, int32_t side)
{
    // Sent as the fifth value, where NotifyMinuteMark sends the minute, so a script must look at
    // the event first.
    const bool matchContinues = event != ScriptEvent::kMatchOver && event != ScriptEvent::kGaveUp;
    outbox.Send(ScriptCall{
        "MatchEventNotify", {event, player, side, static_cast<uint32_t>(state.simTime), matchContinues}, 5, true});
}

} // namespace drevan
