#pragma once

#include "match/ai/PerceptionFrame.h"
#include "match/ball/Ball.h"
#include "match/MatchConstants.h"
#include "match/MatchInputs.h"
#include "match/MatchParts.h"
#include "match/Outbox.h"
#include "match/players/BodyContests.h"
#include "match/RandomTurn.h"
#include "match/referee/MatchOfficials.h"
#include "match/referee/Referee.h"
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

/// A shot whose fate decides whether the keeper gets the credit.
struct SaveCreditRecord {
    static constexpr uint64_t kWindowMs = 3000;

    PlayerIndex shooter = kNobody; ///< nobody while no shot is followed
    uint64_t shotTime = 0;
    int32_t shooterSide = 0, shooterGoals = 0;
    PlayerIndex keeper = kNobody;
    uint64_t keeperTouchTime = 0;
};

struct MatchState {
    uint32_t randomState = 1;
    // Times in ms
    uint64_t shownClock = 0;  ///< what the clock shows, compressed
    uint64_t playingTime = 0; ///< while the clock runs
    uint64_t simTime = 0;     ///< all that has been simulated
    uint64_t deadBallTime = 0;
    MatchPhase period = MatchPhase::PreMatch;
    uint64_t timeSinceGoal = 0;
    uint64_t lastRestartTime = 0;

    bool isPaused = false;   ///< while a goal is shown again, and in a timeout with a rival
    bool isPauseDue = false; ///< when this tick is over
    bool isGameOver = false;
    bool isBallInPlay = false, hasKickedOff = false;
    bool isSetPieceRunning = false;
    SetPieceType setPieceType = SetPieceType::None;
    bool isGoalScored = false, goalDetected = false;
    int32_t scoringTeamIndex = -1;
    PlayerIndex goalScorer = kNobody, assistCandidate = kNobody;

    // Who has the ball
    PlayerIndex ballOwner = kNobody, forcedBallOwner = kNobody, previousBallOwner = kNobody;
    int32_t possessingSide = -1;
    int32_t attackingSide = -1;
    int32_t lastTouchTeamIndex = -1;
    std::array<int32_t, 4> lastTouchTeamByIntent = {-1, -1, -1, -1};
    IntVector3 ballPosition; ///< when the tick began
    SaveCreditRecord saveCredit;

    CircularBuffer<SFix> territoryWindow{600};
    SFix territorySum;
    SFix pressureMeter; ///< how near the side with the ball is to the other's goal; nothing reads it yet
    SFix difficulty = 0.5_fix, baseDifficulty;

    // Slow motion
    uint64_t slowMotionUntil = 0;
    SFix slowMotionFactor = 1;
    bool slowMotionFlag = false;

    /// The computer may hand a side over to its user, or take it.
    bool allowChangeControl = false;

    int32_t tickCount = 0;
    int32_t perceptionCount = 0;    ///< records ever taken
    int32_t perceptionsDropped = 0; ///< those from before the last restart
};

/// A football match: two sides, a ball and the rules. It plays in ticks of 10 ms, each in two halves between which a
/// snapshot may be taken, and comes out the same to the last bit wherever the same inputs go in.
class Match : public Rollback<MatchState> {
public:
    Match(MatchConstants constants, const MatchParts& parts);
    ~Match();

    /// Everything that a rollback brings back, of one match or of several side by side. Snapshots, comparison and check
    /// value all follow this list.
    template <class Visit, class... Matches>
    static void ForEachState(Visit&& visit, Matches&... matches);

    // One tick
    void PreTick();
    void Tick();
    /// Lets time go on by a tick's worth; whether a tick is due then. In slow motion only some are.
    bool AdvanceTimeTarget();

    void TakeSnap();
    void RestoreSnap(bool front);
    void DiscardSnap(bool front);
    void ResetSnap();
    int32_t SnapCount() const { return snaps.Count(); }
    /// What was sent before this mark no rollback can take back.
    uint64_t ConfirmedOutboxMark();
    uint64_t ConfirmedTime();
    /// One number for the whole state.
    uint64_t CheckValue() const;
    /// Has the server told how things stand, so that it can find out which player or ball differs.
    void BuildStateVerification();
    /// Where this match first differs from the other; empty when it doesn't.
    std::string Difference(const Match& other) const;

    const MatchConstants constants;
    MatchData& data;
    const AnimationDatabase& animations;
    const HumanoidRig& rig;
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
    void SetPeriod(MatchPhase period);
    uint64_t JumpToMinute(int32_t minute);
    /// One without the flag goes on until somebody stops it.
    void StartSlowMotion(uint64_t until, SFix factor, bool flag);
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
    bool IsAwaitingRestart() const;
    bool IsGoalScored() const { return state.isGoalScored; }
    void SetBallInPlay() { state.isBallInPlay = true; }
    void ClearBallInPlay() { state.isBallInPlay = false; }
    void SetKickedOff(bool on) { state.hasKickedOff = on; }
    bool AllowChangeControl() const { return state.allowChangeControl; }
    void SetAllowChangeControl(bool on) { state.allowChangeControl = on; }
    bool IsLockstep() const { return isLockstep; }
    /// The rival has gone: this client plays on alone, and its user or the computer as before.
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
    /// For what only a confirmed tick may do, such as scoring. Gives whether this one is only predicted.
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
    /// Also the officials.
    MatchPlayerBase* PersonByIndex(PlayerIndex person) const;
    MatchOfficials& Officials() const { return *officials; }
    PlayerList CollectActivePlayers() const; ///< side 0 first
    InputState& LocalInput() { return inputs.devices[IsLockstep() ? userSide + 1 : 0]; }

    // Who has the ball
    MatchPlayer* BallOwner() const { return PlayerByIndex(state.ballOwner); }
    MatchPlayer* ForcedBallOwner() const { return PlayerByIndex(state.forcedBallOwner); }
    void SetForcedBallOwner(const MatchPlayer* player);
    MatchPlayer* PreviousBallOwner() const { return PlayerByIndex(state.previousBallOwner); }
    int32_t PossessingSide() const { return state.possessingSide; }

    // Touches
    void RecordPossessionChange(MatchPlayer& toucher);
    void RegisterTouch(int32_t side, TouchIntent intent);
    int32_t LastTouchTeamIndex() const { return state.lastTouchTeamIndex; }
    int32_t LastTouchTeamOfIntent(TouchIntent intent) const
    {
        return state.lastTouchTeamByIntent[static_cast<int32_t>(intent)];
    }
    MatchTeam& LastTouchTeam() const { return TeamAt(std::max(state.lastTouchTeamIndex, 0)); }
    MatchPlayer* LastToucher() const { return LastTouchTeam().LastToucher(); }
    SFix LastTouchRecency(int32_t windowMs, bool useControlTime, uint64_t at = 0) const
    {
        return LastTouchTeam().LastTouchRecency(windowMs, useControlTime, at);
    }
    MatchPlayer* AssistCandidate() const { return PlayerByIndex(state.assistCandidate); }
    void SetAssistCandidate(const MatchPlayer* player);

    /// In a match that is scored by damage.
    void AddScoreDamage(DamageCategory category, SFix damage);

    // Set pieces and goals
    void BeginSetPiece(SetPieceType kind);
    void EndSetPiece();
    SetPieceType GetSetPieceType() const { return state.setPieceType; }
    int32_t ScoringTeamIndex() const { return state.scoringTeamIndex; }
    /// The restart that is being taken: it is over in the tick of the kick, and only then the ball leaves the foot.
    SetPieceType RestartBeingTaken() const
    {
        const bool isNow = state.isSetPieceRunning || state.lastRestartTime == state.simTime;
        return isNow ? state.setPieceType : SetPieceType::None;
    }
    void ResetSituation(IntVector3 ballPosition);
    void StartSaveCredit(const MatchPlayer& shooter);
    void UpdateSaveCredit(const MatchPlayer* toucher, SetPieceType restart);
    int32_t GoalCount(int32_t side) const;
    /// Tells the scripts of an online match what has happened (ScriptEvent), and to whom, by his DatabaseID and side.
    void NotifyScripts(int32_t event, int32_t player = 0, int32_t side = 0);

    bool IsSomebodyLeaving() const;
    /// Keeps how the pitch looks in this tick.
    void CapturePerception();
    /// What somebody sees who reacts after that time.
    PerceptionFrame PerceptionFrameAt(int32_t delayMs) const;

    /// Null when no story asks anything of the user.
    StoryMatchDirector* StoryDirector() const { return storyDirector.get(); }
    SFix GetDifficulty() const { return state.difficulty; }
    void SetDifficulty(SFix difficulty) { state.difficulty = state.baseDifficulty = difficulty; }
    /// Where play has been lately: negative when it is pushed toward +x.
    SFix TerritoryAverage() const;
    SFix PressureMeter() const { return state.pressureMeter; }

    // Commands from outside, between two batches of ticks
    /// What draws does it while this lives; the ticks see to it by themselves.
    RandomTurn OwnDraws() { return RandomTurn(state.randomState); }
    /// Draws begin anew.
    void Reseed() { state.randomState = constants.seed; }
    /// The goal that was shown again has been seen, or the timeout is over.
    void EndReplay();
    void AttachUserInputs();
    void AttachInputDevice(int32_t side, int32_t device);
    void SetUserSide(int32_t side) { userSide = side; }
    bool TryPauseAtHalfTime();
    /// How the match has to end now for a reason from outside; none when it goes on. Told once.
    std::optional<MatchEndType> CheckMatchEnd();
    void GameOver(MatchEndType type);
    /// The same match of a story from its beginning, for a user who has lost this one.
    std::unique_ptr<Match> RetryAfterDefeat();
    /// Another match of the same teams, for a record: only there its inputs always bring the same play. Goals and
    /// statistics go on; what came in from outside doesn't.
    std::unique_ptr<Match> BeginAnew(uint32_t seed, SFix difficulty);
    /// Goes to that time, where the player with this DatabaseID has the ball. Gives his side.
    int32_t ResetForRecording(IntVector3 ballPosition, uint64_t time, int32_t owner);
    /// A pause was granted and no rival plays: nothing ticks until it is over.
    bool WantsPause() const { return wantsPause; }
    void EndPause();

private:
    Rollback& Own() { return *this; }
    const Rollback& Own() const { return *this; }

    // The steps of a tick
    bool IsTickDue() const { return targetTime > SFix::FromULong(state.simTime); }
    void AnnounceAttackingSide();
    void StepPlayers();
    void UpdateBallReach();
    void UpdatePossessingSide();
    void UpdateBallOwner();
    PlayerIndex PickBallOwner() const;
    /// His pass has arrived.
    void CreditPass(MatchPlayer& passer);
    void UpdatePressureMeter();
    void AdvanceClocks();
    void GoToTime(uint64_t time);
    void UpdateTerritory();
    void NotifyMinuteMark();
    void UpdateAdaptiveDifficulty();
    SFix DifficultyAfterDefeat() const;
    /// Of the teams as they were handed over.
    std::unique_ptr<Match> Again(MatchConstants again);
    bool IsReplayDue() const;
    void StartReplay();

    // Goals
    /// Those that were scored before a story begins.
    void CreditEarlierGoals();
    void CheckGoal();
    bool GoalLineCrossed(int32_t side) const;
    void CompareTallies() const;
    void CreditGoal();

    const std::array<std::shared_ptr<TeamData>, 2> teamData; ///< scripts may put others into `data` meanwhile
    std::array<std::unique_ptr<MatchTeam>, 2> teams;
    std::unique_ptr<MatchOfficials> officials;
    std::unique_ptr<StoryMatchDirector> storyDirector;
    std::vector<PerceptionRecord> perception; // a ring by number, longer than any rollback
    SnapRing<uint64_t> outboxMarks;           // where the outbox was when each snapshot was taken
    SFix targetTime;                          // ms up to which ticks may run
    int32_t userSide = 0;
    bool isLockstep = false;
    bool isPredicting = false, predictionAllowed = false;
    bool wantsPause = false;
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
