#pragma once

#include "match/ai/PerceptionFrame.h"
#include "match/ball/Ball.h"
#include "match/MatchConstants.h"
#include "match/MatchContent.h"
#include "match/MatchInputs.h"
#include "match/Outbox.h"
#include "match/players/BodyContests.h"
#include "match/referee/MatchOfficials.h"
#include "match/referee/Referee.h"
#include "match/ScopedRandom.h"
#include "match/skills/MatchEventCenter.h"
#include "match/skills/SkillConstants.h"
#include "match/teams/MatchTeam.h"
#include "math/CircularBuffer.h"
#include "math/FixLiteral.h"

#include <algorithm>
#include <memory>
#include <string>

namespace drevan {

enum class DamageCategory;
class StoryMatchDirector;

/// A shot that may still count as a save in the keeper's statistics.
struct SaveCreditRecord {
    static constexpr uint64_t kWindowMs = 3000;

    PlayerIndex shooter = kNobody; ///< kNobody while no shot is followed
    uint64_t shotTime = 0;
    int32_t shooterSide = 0;
    PlayerIndex keeper = kNobody;
    uint64_t keeperTouchTime = 0;
};

struct MatchState {
    uint32_t randomState = 1;
    // Times in ms
    uint64_t shownClock = 0;   ///< the match clock in real time; GameDefines::ShownSeconds gives what the screen shows
    uint64_t playingTime = 0;  ///< advances with the match clock, but isn't reset by a new period
    uint64_t simTime = 0;      ///< advances with each tick, also while play is stopped
    uint64_t deadBallTime = 0; ///< how long the match clock has stood still; nothing reads it yet
    MatchPhase period = MatchPhase::PreMatch;
    uint64_t timeSinceGoal = 0; ///< stays 0 if replays are skipped
    uint64_t lastRestartTime = 0;

    bool isPaused = false;   ///< during a goal's replay, and during a time-out with a rival
    bool isPauseDue = false; ///< pause at the end of this tick
    bool isGameOver = false;
    bool isBallInPlay = false;
    bool hasKickedOff = false; ///< users' inputs count; not while a penalty is being decided
    bool isSetPieceRunning = false;
    SetPieceType setPieceType = SetPieceType::None;
    bool isGoalScored = false;
    bool goalDetected = false; ///< the ball has entered a goal, even if that doesn't count
    int32_t scoringTeamIndex = -1;
    PlayerIndex goalScorer = kNobody, assistCandidate = kNobody;

    // Possession
    PlayerIndex ballOwner = kNobody;
    PlayerIndex forcedBallOwner = kNobody; ///< the player who holds the ball in his hands
    PlayerIndex previousBallOwner = kNobody;
    int32_t possessingSide = -1; ///< the side that will reach the ball first, or -1 in a tie
    int32_t attackingSide = -1;  ///< the last side that began to attack
    int32_t lastTouchTeamIndex = -1;
    std::array<int32_t, 4> lastTouchTeamByIntent = {-1, -1, -1, -1}; ///< indexed by TouchIntent
    IntVector3 ballPosition;                                         ///< at the beginning of the tick
    SaveCreditRecord saveCredit;

    // For TerritoryAverage(): the values of the last 600 ticks in which the ball was in play, and their sum
    CircularBuffer<SFix> territoryWindow{600};
    SFix territorySum;
    SFix pressureMeter; ///< 0 to 1: how near the side in possession is to the opponents' goal; not read yet
    /// `difficulty` is in force now. In some kinds of match it follows the score, starting from `baseDifficulty`.
    SFix difficulty = 0.5_fix, baseDifficulty;

    // Slow motion
    uint64_t slowMotionUntil = 0;
    SFix slowMotionFactor = 1;
    bool slowMotionEndsByItself = false; ///< at slowMotionUntil; otherwise StopSlowMotion ends it

    /// Allows control of a side to change between its user and the computer.
    bool allowChangeControl = false;

    int32_t tickCount = 0;
    int32_t perceptionCount = 0;    ///< perception records taken so far
    int32_t perceptionsDropped = 0; ///< how many of them are from before the last restart
};

/// A football match: two sides, a ball and the rules. It advances in ticks of 10 ms. Each tick has two halves, PreTick
/// and Tick, between which a snapshot may be taken. The same inputs give the same result on every machine, to the last
/// bit.
class Match : public Rollback<MatchState> {
public:
    /// The data and the content have to outlive the match.
    Match(MatchConstants constants, MatchData& data, const MatchContent& content);
    ~Match();

    /// Visits every object whose state a rollback restores. With several matches, each call gets the corresponding
    /// object of each. Snapshots, Difference and CheckValue are based on this list.
    template <class Visit, class... Matches>
    static void ForEachState(Visit&& visit, Matches&... matches);

    // One tick
    void PreTick();
    void Tick();
    /// Advances the target time by one tick, or by less in slow motion. Returns whether a tick is due now.
    bool AdvanceTimeTarget();

    // Snapshots. `front` selects the oldest one if it is true, otherwise the newest.
    void TakeSnap();
    void RestoreSnap(bool front);
    void DiscardSnap(bool front);
    void ResetSnap();
    int32_t SnapCount() const { return snaps.Count(); }
    /// The position in the outbox up to which no rollback can take messages back.
    uint64_t ConfirmedOutboxMark();
    uint64_t ConfirmedTime();
    /// Returns a hash of the whole state.
    uint64_t CheckValue() const;
    /// Sends checksums of all players and the ball, by which the server finds out where two clients differ.
    void BuildStateVerification();
    /// Describes the first difference between the two matches; empty if they are equal.
    std::string Difference(const Match& other) const;

    const MatchConstants constants;
    MatchData& data;
    const MatchContent& content;
    const SkillConstants skillConstants;
    MatchInputs inputs;
    Outbox outbox;
    MatchEventCenter events;
    Ball ball;
    Referee referee;
    BodyContests bodyContests;

    // Time
    uint64_t SimTime() const { return state.simTime; }
    uint64_t PlayingTime() const { return state.playingTime; }
    uint64_t ShownClock() const { return state.shownClock; }
    uint64_t LastRestartTime() const { return state.lastRestartTime; }
    MatchPhase Period() const { return state.period; }
    int32_t ShownMinute() const;
    /// Begins a phase: sets the match clock and, at half-time, restores some stamina to the players.
    void SetPeriod(MatchPhase period);
    /// Sets all clocks to a minute of the clock that users see, and the phase to the one it falls in. Returns the new
    /// SimTime.
    uint64_t JumpToMinute(int32_t minute);
    /// Slow motion ends at `until` if `endsByItself` is set, otherwise only when StopSlowMotion is called.
    void StartSlowMotion(uint64_t until, SFix factor, bool endsByItself);
    void StopSlowMotion();
    bool IsSlowMotion() const { return state.slowMotionUntil != 0; }
    SFix SlowMotionFactor() const { return state.slowMotionFactor; }

    // Flags
    bool IsPaused() const { return state.isPaused; }
    bool IsGameOver() const { return state.isGameOver; }
    bool IsBallInPlay() const { return state.isBallInPlay; }
    bool HasKickedOff() const { return state.hasKickedOff; }
    bool IsSetPieceRunning() const { return state.isSetPieceRunning; }
    bool IsOpenPlay() const { return state.isBallInPlay && !state.isSetPieceRunning; }
    bool IsStoppedExceptThrowIn() const;
    /// True while everybody stands and waits because the referee shows a card.
    bool IsAwaitingRestart() const;
    bool IsGoalScored() const { return state.isGoalScored; }
    void SetBallInPlay() { state.isBallInPlay = true; }
    void ClearBallInPlay() { state.isBallInPlay = false; }
    void SetKickedOff(bool on) { state.hasKickedOff = on; }
    bool AllowChangeControl() const { return state.allowChangeControl; }
    void SetAllowChangeControl(bool on) { state.allowChangeControl = on; }
    bool IsLockstep() const { return isLockstep; }
    /// Lets this client play on alone after the rival has left. Its side stays with the user or the computer, as
    /// before.
    void EndLockstep()
    {
        inputs.devices[0] = LocalInput();
        isLockstep = false;
    }

    // Prediction
    bool IsPredicting() const { return isPredicting; }
    void SetPredicting(bool on) { isPredicting = on; }
    bool PredictionAllowed() const { return predictionAllowed; }
    void AllowPrediction() { predictionAllowed = true; }
    /// Call this before anything that only a confirmed tick may do, such as scoring. If this tick is a prediction,
    /// gives it up and returns true.
    bool GiveUpPrediction()
    {
        if (isPredicting) predictionAllowed = false;
        return isPredicting;
    }

    // Sides and players
    MatchTeam& TeamAt(int32_t side) const { return *teams[side]; }
    int32_t UserSide() const { return userSide; }
    MatchTeam& UserTeam() const { return TeamAt(userSide); }
    MatchTeam& OtherTeam() const { return TeamAt(1 - userSide); }
    MatchPlayer* PlayerByIndex(PlayerIndex player) const
    {
        MatchPlayer* found = teams[0]->PlayerByIndex(player);
        return found || !teams[1] ? found : teams[1]->PlayerByIndex(player);
    }
    /// Finds players and officials; null if there is none with this index.
    MatchPlayerBase* PersonByIndex(PlayerIndex person) const;
    MatchOfficials& Officials() const { return *officials; }
    PlayerList CollectActivePlayers() const; ///< side 0 first
    InputState& LocalInput() { return inputs.devices[IsLockstep() ? userSide + 1 : 0]; }

    // Possession
    /// Returns the player who has the ball or, while nobody has it, the one who is expected to get it.
    MatchPlayer* BallOwner() const { return PlayerByIndex(state.ballOwner); }
    MatchPlayer* ForcedBallOwner() const { return PlayerByIndex(state.forcedBallOwner); }
    void SetForcedBallOwner(const MatchPlayer* player);
    MatchPlayer* PreviousBallOwner() const { return PlayerByIndex(state.previousBallOwner); }
    int32_t PossessingSide() const { return state.possessingSide; }

    // Touches
    /// Counts a completed pass or a steal if somebody else had the ball before. Call this before the touch is
    /// registered.
    void RecordPossessionChange(MatchPlayer& toucher);
    /// Remembers which side has touched the ball, and checks for offside.
    void RegisterTouch(int32_t side, TouchIntent intent);
    int32_t LastTouchTeamIndex() const { return state.lastTouchTeamIndex; }
    int32_t LastTouchTeamOfIntent(TouchIntent intent) const
    {
        return state.lastTouchTeamByIntent[static_cast<int32_t>(intent)];
    }
    MatchTeam& LastTouchTeam() const { return TeamAt(std::max(state.lastTouchTeamIndex, 0)); }
    MatchPlayer* LastToucher() const { return LastTouchTeam().LastToucher(); }
    /// Returns how recently anybody has played the ball (see MatchTeam::LastTouchRecency).
    SFix LastTouchRecency(int32_t windowMs, bool useControlTime, uint64_t at = 0) const
    {
        return LastTouchTeam().LastTouchRecency(windowMs, useControlTime, at);
    }
    MatchPlayer* AssistCandidate() const { return PlayerByIndex(state.assistCandidate); }
    void SetAssistCandidate(const MatchPlayer* player);

    /// Adds to the score of a match that counts damage instead of goals.
    void AddScoreDamage(DamageCategory category, SFix damage);

    // Set pieces and goals
    void BeginSetPiece(SetPieceType kind);
    void EndSetPiece();
    SetPieceType GetSetPieceType() const { return state.setPieceType; }
    int32_t ScoringTeamIndex() const { return state.scoringTeamIndex; }
    /// The set piece that is being taken, or None. It still counts in the tick of the kick, in which the set piece has
    /// ended but the ball is only just leaving the foot.
    SetPieceType RestartBeingTaken() const
    {
        const bool isNow = state.isSetPieceRunning || state.lastRestartTime == state.simTime;
        return isNow ? state.setPieceType : SetPieceType::None;
    }
    /// Puts the ball in this place for a restart, and forgets touches, possession and whatever else belongs to the play
    /// before it.
    void ResetSituation(IntVector3 ballPosition);
    // A shot on goal is followed until it's clear whether a goalkeeper has saved it. UpdateSaveCredit has to be called
    // in each tick, after each touch with its `toucher`, and when play stops with the `restart` that follows.
    void StartSaveCredit(const MatchPlayer& shooter);
    void UpdateSaveCredit(const MatchPlayer* toucher, SetPieceType restart);
    int32_t GoalCount(int32_t side) const;
    /// Tells the scripts of an online match about an event (ScriptEvent), with the DatabaseID and side of its player.
    void NotifyScripts(int32_t event, int32_t player = 0, int32_t side = 0);

    bool IsSomebodyLeaving() const;
    /// Records what can be seen on the pitch in this tick.
    void CapturePerception();
    /// Returns what a player sees whose reaction takes that long.
    PerceptionFrame PerceptionFrameAt(int32_t delayMs) const;

    /// Null unless this is a story match with tasks for the user.
    StoryMatchDirector* StoryDirector() const { return storyDirector.get(); }
    SFix GetDifficulty() const { return state.difficulty; }
    void SetDifficulty(SFix difficulty) { state.difficulty = state.baseDifficulty = difficulty; }
    /// Which way play has been pushed in the last 6 s: negative towards +x, positive towards -x.
    SFix TerritoryAverage() const;
    SFix PressureMeter() const { return state.pressureMeter; }

    // Commands from outside, between two batches of ticks
    /// Makes all random draws use this match's generator for as long as the returned object lives. Only needed outside
    /// of ticks.
    ScopedRandom UseOwnRandom() { return ScopedRandom(state.randomState); }
    /// Resets the random generator to the seed of the match.
    void Reseed() { state.randomState = constants.seed; }
    /// Resumes play after a replay or a time-out.
    void EndReplay();
    /// Gives the users control of their teams, and takes away any that they had before.
    void AttachUserInputs();
    /// Gives the user of the device (see InputDevices) control of a team.
    void AttachInputDevice(int32_t side, int32_t device);
    void SetUserSide(int32_t side) { userSide = side; }
    /// Begins a time-out if a side has been granted one, and returns whether it did. Called at restarts throughout
    /// regular time, not only at half-time.
    bool TryPauseAtHalfTime();
    /// Returns how the match has to end if that was requested from outside and is due now, otherwise nullopt. Reports
    /// each request only once.
    std::optional<MatchEndType> CheckMatchEnd();
    void GameOver(MatchEndType type);
    /// Creates the same story match again, from its beginning, for a user who has lost this one.
    std::unique_ptr<Match> RetryAfterDefeat();
    /// Creates a new match between the same teams for making or playing a recording, which needs a known starting
    /// point. Goals and statistics are kept; `inputs` start fresh.
    std::unique_ptr<Match> CreateForRecording(uint32_t seed, SFix difficulty);
    /// Jumps to the given time and gives the ball to the player with the DatabaseID `owner`, or to the first player if
    /// there is none. Returns that player's side.
    int32_t ResetForRecording(IntVector3 ballPosition, uint64_t time, int32_t owner);
    /// True during a time-out without a rival. The driver runs no ticks until EndLoneTimeout.
    bool IsInLoneTimeout() const { return isInLoneTimeout; }
    void EndLoneTimeout();

private:
    // The match's own state, as an object for ForEachState
    Rollback& Own() { return *this; }
    const Rollback& Own() const { return *this; }

    // The steps of a tick
    bool IsTickDue() const { return targetTime > SFix::FromULong(state.simTime); }
    void UpdateAttackingSide();
    void StepPlayers();
    void UpdateBallReach();
    void UpdatePossessingSide();
    void UpdateBallOwner();
    PlayerIndex PickBallOwner() const;
    /// Counts a completed pass for the player who played it.
    void CreditPass(MatchPlayer& passer);
    void UpdatePressureMeter();
    void AdvanceClocks();
    void GoToTime(uint64_t time);
    void UpdateTerritory();
    void NotifyMinuteMark();
    void UpdateAdaptiveDifficulty();
    SFix DifficultyAfterDefeat() const;
    /// Creates a match from these constants, with the teams as the scripts first handed them over.
    std::unique_ptr<Match> CreateNext(MatchConstants nextConstants);
    bool IsReplayDue() const;
    void StartReplay();

    // Goals
    /// Adds the goals that a story match starts with.
    void CreditEarlierGoals();
    void CheckGoal();
    bool GoalLineCrossed(int32_t end) const;
    void CompareTallies() const;
    void CreditGoal();

    const std::array<std::shared_ptr<TeamData>, 2> teamData; ///< kept here because scripts may replace those in `data`
    std::array<std::unique_ptr<MatchTeam>, 2> teams;
    std::unique_ptr<MatchOfficials> officials;
    std::unique_ptr<StoryMatchDirector> storyDirector;
    std::vector<PerceptionRecord> perception; // a ring buffer, longer than any rollback
    SnapRing<uint64_t> outboxMarks;           // the outbox's mark at each snapshot
    SFix targetTime;                          // SimTime in ms up to which ticks may run
    int32_t userSide = 0;
    bool isLockstep = false;
    bool isPredicting = false, predictionAllowed = false;
    bool isInLoneTimeout = false;
};

template <class Visit, class... Matches>
void Match::ForEachState(Visit&& visit, Matches&... matches)
{
    visit("match", matches.Own()...);
    visit("inputs", matches.inputs.devices...);
    visit("match data", matches.data...);
    visit("referee", matches.referee...);
    visit("ball", matches.ball...);
    visit("events", matches.events...);
    for (int32_t side = 0; side < 2; ++side)
        MatchTeam::ForEachState(visit, matches.TeamAt(side)...);
}

} // namespace drevan
