#include "match/Match.h"

#include "data/ConfigTable.h"
#include "data/MatchData.h"
#include "data/StoryMatchDefine.h"
#include "match/ball/BallContacts.h"
#include "match/StoryMatchDirector.h"
#include "math/FixLiteral.h"

namespace drevan {

namespace {

constexpr uint64_t kReplayAfterMs = 3000; ///< from the goal

} // namespace

Match::Match(MatchConstants theConstants, const MatchParts& parts)
    : constants(std::move(theConstants)), data(parts.data), animations(parts.animations), rig(parts.rig),
      skillConstants(constants, data), events(*this), ball(*this), referee(*this), bodyContests(*this), perception(512),
      userSide(constants.userSide), isLockstep(constants.isLockstep)
{
    data.KeepTeams();
    state.RandomState = constants.seed;
    state.Difficulty = state.BaseDifficulty = constants.difficulty;
    const RandomTurn turn = OwnDraws();
    for (int32_t side = 0; side < 2; ++side)
        teams[side] = std::make_unique<MatchTeam>(*this, side, *data.GetTeamData(side));
    officials = std::make_unique<MatchOfficials>(*this);
    if (constants.skipsKickOff) referee.SkipKickOff();
    if (constants.story) {
        referee.StartStoryMatch(*constants.story);
        CreditEarlierGoals();
        if (constants.hasTasks) storyDirector = std::make_unique<StoryMatchDirector>(*this);
    }
    for (const auto& team : teams) {
        for (MatchPlayer* player : team->Players())
            player->Init();
    }
    officials->Place();
    state.BallOwner = teams[0]->Players().front()->GetPlayerIndex();
}

Match::~Match() = default;

bool Match::AdvanceTimeTarget()
{
    if (state.IsPaused) return true;
    if (IsSlowMotionOver()) return false;
    if (!IsTickDue()) targetTime += state.SlowMotionFactor * GameDefines::kLogicFrameTime;
    return IsTickDue();
}

void Match::PreTick()
{
    if (state.IsGameOver) state.IsBallInPlay = false;
    if (state.IsPaused || !IsTickDue()) return;
    const RandomTurn turn = OwnDraws();

    if (state.IsBallInPlay) ResolveBallContacts(*this);
    CheckGoal();
    UpdateSaveCredit(nullptr, SetPieceType::None);
    referee.Tick();
    if (isPredicting && IsSomebodyLeaving()) predictionAllowed = false; // only a confirmed tick lets them go
    if (isPredicting && !predictionAllowed) return;                     // the tick is given up

    state.BallPosition = ball.CurrentPos();
    ball.Process();
    CapturePerception();
    for (const auto& team : teams)
        team->UpdateUserControl();
    for (const auto& team : teams)
        team->Tick();
    AnnounceAttackingSide();
}

void Match::Tick()
{
    const RandomTurn turn = OwnDraws();
    if (!state.IsPaused) {
        if (!IsTickDue()) return;
        StepPlayers();
        UpdateBallReach();
        UpdatePossessingSide();
        UpdateBallOwner();
        bodyContests.Resolve();
        UpdatePressureMeter();
        AdvanceClocks();
        UpdateTerritory();
        ++state.TickCount;
        if (IsReplayDue()) StartReplay();
        if (std::exchange(state.IsPauseDue, false)) state.IsPaused = true;
    }
    if (storyDirector) storyDirector->Tick();
    UpdateAdaptiveDifficulty();
}

bool Match::IsReplayDue() const
{
    return state.TimeSinceGoal == kReplayAfterMs && !constants.isTraining && !inputs.IsRecorderPlaying();
}

void Match::StartReplay()
{
    state.IsPaused = true;
    outbox.Send(ReplayWanted{true});
}

void Match::EndReplay()
{
    if (!state.IsPaused) return;
    const RandomTurn turn = OwnDraws();
    state.IsPaused = false;
    const bool hasPhaseEnded = referee.IsPhaseTimeUp();
    if (hasPhaseEnded) referee.NextPhase(true);
    referee.ShowRestartMask(true, false, hasPhaseEnded, true);
    state.IsPaused = std::exchange(state.IsPauseDue, false); // somebody has asked for a timeout as well
}

void Match::StepPlayers()
{
    for (const auto& team : teams)
        team->ResetPlayerFrameFlags();
    events.Tick();
    for (const auto& team : teams)
        team->ProcessPlayers();
    officials->Tick();
}

void Match::UpdateBallReach()
{
    for (const auto& team : teams)
        team->UpdateBallReach();
    for (const auto& team : teams)
        team->UpdateActivePlayer();
}

bool Match::IsSomebodyLeaving() const
{
    PlayerList players;
    CollectActivePlayers(players);
    return std::ranges::any_of(players, &MatchPlayer::IsDueToLeave);
}

void Match::CapturePerception() { perception[state.PerceptionCount++ % perception.size()].Capture(*this); }

PerceptionFrame Match::PerceptionFrameAt(int32_t delayMs) const
{
    constexpr int32_t kMostFrames = 30;
    // Nobody sees the time before the last restart.
    const uint64_t age = std::min<uint64_t>(delayMs, state.SimTime - state.LastRestartTime);
    const int32_t frames = SFix::ToInt(SFix::Round(SFix::FromULong(age) / GameDefines::kLogicFrameTime));
    const int32_t known = state.PerceptionCount - state.PerceptionsDropped;
    const int32_t index = std::clamp(frames, 0, std::clamp(known, 1, kMostFrames) - 1);
    const size_t number = std::max(state.PerceptionCount, 1) - 1 - index;
    return {*this, perception[number % perception.size()], index * GameDefines::kLogicFrameTime};
}

void Match::AdvanceClocks()
{
    const bool runs = IsOpenPlay() && constants.isClockRunning;
    if (runs) {
        state.ShownClock += GameDefines::kLogicFrameTime;
        state.PlayingTime += GameDefines::kLogicFrameTime;
        const int32_t side = BallOwner() ? BallOwner()->TeamIndex() : 0;
        data.AddPossessionTime_10ms(side, side == state.LastTouchTeamIndex);
    } else {
        state.DeadBallTime += GameDefines::kLogicFrameTime;
    }
    state.SimTime += GameDefines::kLogicFrameTime;
    state.TimeSinceGoal =
        state.IsGoalScored && !constants.skipsReplay ? state.TimeSinceGoal + GameDefines::kLogicFrameTime : 0;
    if (runs) NotifyMinuteMark();
}

void Match::NotifyMinuteMark()
{
    if (constants.isPractice || constants.isFriendMatch) return;
    const uint64_t unit = GameDefines::kMatchTimeSpeed == 0 ? 0 : 90000 / GameDefines::kMatchTimeSpeed;
    struct Mark {
        int32_t minute;
        uint64_t clock;
    };
    // Half-time comes one tick early: the mark belongs to the first half.
    const Mark marks[] = {{15, 10 * unit}, {30, 20 * unit}, {45, 30 * unit - 10}, {60, 40 * unit}, {75, 50 * unit}};
    for (const Mark& mark : marks) {
        if (state.ShownClock != mark.clock) continue;
        outbox.Send(ScriptCall{"MatchEventNotify", {13, 0, 0, static_cast<uint32_t>(state.SimTime), mark.minute}, 5});
        return;
    }
}

int32_t Match::ShownMinute() const { return GameDefines::ShownSeconds(state.ShownClock) / 60; }

void Match::SetPeriod(MatchPhase period)
{
    state.Period = period;
    switch (period) {
    case MatchPhase::PreMatch: break;
    case MatchPhase::FirstHalf: state.ShownClock = 0; break;
    case MatchPhase::SecondHalf:
        state.ShownClock = GameDefines::kFirstHalfTime;
        for (const auto& team : teams)
            team->RecoverStaminaAtHalfTime(GameDefines::FatigueHalfRelexP);
        break;
    case MatchPhase::FirstExtraTime: state.ShownClock = GameDefines::kSecondHalfTime; break;
    case MatchPhase::SecondExtraTime: state.ShownClock = GameDefines::kFirstExtraTime; break;
    case MatchPhase::Penalties: state.ShownClock = GameDefines::kSecondExtraTime; break;
    }
}

uint64_t Match::JumpToMinute(int32_t minute)
{
    GoToTime(GameDefines::GetMatchTimeByShowTime(minute));
    if (minute < 45)
        state.Period = MatchPhase::FirstHalf;
    else if (minute < 90)
        state.Period = MatchPhase::SecondHalf;
    else if (minute < 105)
        state.Period = MatchPhase::FirstExtraTime;
    else if (minute < 120)
        state.Period = MatchPhase::SecondExtraTime;
    return state.SimTime;
}

void Match::GoToTime(uint64_t time)
{
    time = time / 10 * 10; // what is due at a time is looked for in whole ticks
    state.ShownClock = state.PlayingTime = state.SimTime = time;
    targetTime = SFix::FromULong(time);
}

void Match::StartSlowMotion(uint64_t until, SFix factor, bool flag)
{
    const bool runs = state.SlowMotionUntil != 0 && state.SlowMotionUntil >= state.SimTime;
    constexpr SFix kLeast = 0.01_fix; // one that is slower would hardly end
    if (runs || factor < kLeast || inputs.recorder == RecorderState::Recording) return;
    state.SlowMotionUntil = until;
    state.SlowMotionFactor = factor;
    state.SlowMotionFlag = flag;
}

void Match::StopSlowMotion()
{
    state.SlowMotionUntil = 0;
    state.SlowMotionFactor = 1;
}

void Match::UpdateAdaptiveDifficulty()
{
    const auto& variables = skillConstants.table->Variables;
    const bool isCup = constants.isChampionShip && !isLockstep;
    const bool easier = (constants.story && constants.story->BecomeEasy) || (isCup && variables.PVP_X1 == 1);
    const bool harder = (constants.story && constants.story->BecomeHard) || (isCup && variables.PVP_X2 == 1);
    if (!easier && !harder) return;
    if (constants.isRecorded && state.Period <= MatchPhase::FirstHalf) return;

    const auto percent = [](int32_t value) { return SFix::FromRatio(value, 100); };
    const auto& easy = variables.BecomeEasy;
    const auto& hard = variables.BecomeHard;
    const SFix lead = GoalCount(userSide) - GoalCount(1 - userSide);
    SFix difficulty = state.BaseDifficulty;
    if (easier && lead < percent(easy[0]) && lead < percent(easy[4]) && state.BaseDifficulty > percent(easy[3])) {
        const int32_t steps = SFix::ToInt(percent(easy[2]) * ShownMinute());
        difficulty = SFix::Max(state.BaseDifficulty - percent(easy[1]) * steps, percent(easy[3]));
    }
    if (harder && lead >= percent(hard[3]) && difficulty < percent(hard[2]))
        difficulty = SFix::Min(state.BaseDifficulty + percent(hard[0]) * (lead - percent(hard[1])), percent(hard[2]));
    state.Difficulty = difficulty;
}

SFix Match::DifficultyAfterDefeat() const
{
    const auto& story = constants.story;
    if (!constants.isRolePlay || !story || !story->ReduceDifficulty) return state.BaseDifficulty;
    const auto& variables = skillConstants.table->Variables;
    const SFix least = SFix::FromRatio(variables.rp_defeat_lower_limit, 100);
    const SFix lower = state.Difficulty - SFix::FromRatio(variables.rp_defeat_down_value, 100);
    return SFix::Min(SFix::Max(lower, least), state.Difficulty); // the limit makes nothing harder
}

void Match::TakeSnap()
{
    outboxMarks.Push() = outbox.Mark();
    ForEachState([](std::string_view, auto& object) { object.TakeSnap(); }, *this);
}

void Match::RestoreSnap(bool front)
{
    ForEachState([front](std::string_view, auto& object) { object.RestoreSnap(front); }, *this);
    targetTime = SFix::FromULong(state.SimTime);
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

uint64_t Match::ConfirmedOutboxMark() { return SnapCount() > 0 ? outboxMarks.Peek(true) : outbox.Mark(); }
uint64_t Match::ConfirmedTime() { return SnapCount() > 0 ? snaps.Peek(true).SimTime : state.SimTime; }

MatchPlayerBase* Match::PersonByIndex(PlayerIndex person) const
{
    if (person >= MatchOfficials::kFirstIndex) return &(*officials)[person - MatchOfficials::kFirstIndex];
    return PlayerByIndex(person);
}

void Match::CollectActivePlayers(PlayerList& list) const
{
    for (const auto& team : teams)
        team->CollectActivePlayers(list);
}

void Match::NotifyScripts(int32_t code, int32_t first, int32_t second, int32_t last)
{
    const std::array<int64_t, 5> arguments = {code, first, second, static_cast<uint32_t>(state.SimTime), last};
    outbox.Send(ScriptCall{"MatchEventNotify", arguments, 5, true});
}

} // namespace drevan
