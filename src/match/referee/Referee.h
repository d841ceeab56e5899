#pragma once

#include "match/MatchTypes.h"
#include "math/FixedList.h"
#include "math/IntVector3.h"
#include "math/Rollback.h"

#include <array>
#include <optional>
#include <string_view>

namespace drevan {

class Match;
class MatchPlayer;
struct StoryMatchDefine;

struct FoulRecord {
    PlayerIndex offender = kNobody, victim = kNobody;
    enum Level : int32_t { None, Foul, Yellow, Red } level = None;
    bool advantage = false, advantageShown = false;
    uint64_t time = 0;
    IntVector3 position;
    bool whistled = true; ///< play has been stopped for the foul
};

/// The current stoppage and its restart, and what the referee keeps track of. Times are in ms of SimTime.
struct RefereeState {
    bool active = true; ///< from the stoppage until the set piece has been taken
    SetPieceType setPieceType = SetPieceType::KickOff;
    int32_t side = 0; ///< the team that takes the set piece
    // Play stops, a mask covers the screen, the players are placed behind it, and the set piece may be taken. From
    // autoKickTime on, the referee helps a team that delays it.
    uint64_t stopTime = 0, maskTime = 0, placeTime = 0, resumeTime = 3000, autoKickTime = 0;
    IntVector3 position; ///< of the ball at the restart
    PlayerIndex taker = kNobody;
    bool startsPhase = true; ///< a new phase begins at placeTime
    bool afterGoal = false;

    uint64_t addedMs = 0;          ///< open play since the regular time of this phase ran out
    int32_t throwInGraceMs = 0;    ///< after a set piece, time for the ball to get back over the touchline
    bool phaseStartPending = true; ///< the kick-off that begins a phase is still to come
    bool crowdKickOffDone = false; ///< the crowd has been asked to cheer the start of the match
    bool isMatchOver = false;      ///< play isn't restarted any more
    bool waitsForRecorder = false; ///< MatchRecorder is due to place the teams, or to continue a training session
    IntVector3 lastBallPosition;
    /// Where each player in an offside position stood when the ball was last played.
    std::array<std::optional<IntVector3>, kMaxPlayers> offsideCandidates = {};
    FoulRecord foul;
    FixedList<FoulRecord, 8> pendingCards;
};

/// A situation from a recording or a tutorial, from which play continues.
struct RecordedSituation {
    IntVector3 ball;
    uint64_t time = 0;
    int32_t owner = 0;                         ///< DatabaseID of the player with the ball
    SetPieceType restart = SetPieceType::None; ///< the set piece that this player takes; None in open play
    // The user's team and device; -1 leaves the users as they are
    int32_t userSide = -1;
    int32_t device = 0;
    bool isCoached = false; ///< the computer plays for the user
};

/// Applies the rules of the game: stops play, lets it restart, and ends the phases of the match.
class Referee : public Rollback<RefereeState> {
public:
    explicit Referee(Match& match) : match(match) {}

    void Tick();
    /// Ends the current phase of the match. `quick` shortens the break before the next one.
    void NextPhase(bool quick);
    void EndSetPiece();
    bool IsPhaseTimeUp() const;
    /// Covers the screen while the players are placed for the restart. If a time-out is due and allowed, begins it
    /// instead.
    void ShowRestartMask(bool allowTimeout, bool skipTimeoutAfterGoal, bool afterReplay);
    /// Returns the button that the referee presses for a user who delays a restart, or whose goalkeeper holds the ball
    /// too long; e_ButtonFunction_Size if none is due. Absent users get less time. The caller keeps `keeperHoldsSince`
    /// from call to call: since when a goalkeeper has held the ball, or 0.
    ButtonFunction ForcedRestartButton(int32_t side, bool isAbsent, uint64_t& keeperHoldsSince) const;
    /// Returns whether the team still hasn't taken its set piece although its button has been pressed for it.
    bool IsOverdue(int32_t side) const;

    void SkipKickOff() { state.resumeTime = 0; }
    void StartStoryMatch(const StoryMatchDefine& story);
    /// Returns the set piece that opens a story match, or None if the story names an unknown one.
    static SetPieceType FirstRestart(const StoryMatchDefine& story);
    void PlaceForTutorial(TutorialPlacement placement);
    /// Begins with a recorded situation. The match must have just started, with the players in their places.
    void StartRecordedSituation(const RecordedSituation& situation);

    MatchPlayer* Taker() const;
    void ClearTaker() { state.taker = kNobody; }

    // Fouls
    /// Decides whether a clash that made the victim fall was a foul. `contactLevel` goes from 1 for a stumble to 3 for
    /// a bad fall, and `injuryResult` comes from MatchPlayer::ResolveContest.
    void JudgeContact(MatchPlayer& victim, MatchPlayer& offender, int32_t contactLevel, int32_t injuryResult);
    int32_t FoulLevel() const { return state.foul.level; }
    MatchPlayer* FoulOffender() const;

    // Offside
    void CheckOffside();

private:
    // The flow of play
    void WatchOpenPlay();
    void RunStoppage();
    void CheckRestartTaken();
    bool IsAttackNearGoal() const;
    bool IsAddedTimeUp() const;
    void CheckGoalLine();
    void PlayMissedShotSounds(int32_t side);
    void CheckTouchLine();
    std::optional<int32_t> DelayingTeam() const;
    /// Stops play. The players are placed after `placeMs`, and the set piece may be taken `resumeMs` later.
    void Stop(SetPieceType kind, int32_t side, IntVector3 position, uint64_t placeMs, uint64_t resumeMs);
    bool StartPhase();
    void EndMatch(bool tellScripts);
    void ContinueTraining();
    void PlaceTeams();
    void ShowRestart();
    void OnKickOffPlaced();
    void Resume();
    void Announce(std::string_view text);

    // Fouls
    void RecordFoul(FoulRecord::Level level, MatchPlayer& offender, MatchPlayer& victim, bool advantage);
    SFix TackleSeverity(const MatchPlayer& offender, const MatchPlayer& victim) const;
    bool WhistlePendingFoul();
    void UpdateAdvantage(bool isNearGoal);
    void DropFoul();
    void ShowPendingCards();
    void ShowCard(const FoulRecord& card, uint64_t sendOffMs);

    // Offside
    void RecordOffsideCandidates(int32_t side);

    Match& match;
};

} // namespace drevan
