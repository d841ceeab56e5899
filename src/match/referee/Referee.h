#pragma once

#include "match/Words.h"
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
    int32_t level = 0; ///< 1 a foul, 2 with a yellow card, 3 with a red one
    bool advantage = false, advantageShown = false;
    uint64_t time = 0;
    IntVector3 position;
    bool whistled = true;
};

/// A stoppage and its restart, and what the referee has on his mind. Times in ms of SimTime.
struct RefereeState {
    bool active = true; ///< from the stoppage until the restart has been taken
    SetPieceType setPieceType = SetPieceType::KickOff;
    int32_t side = 0; ///< takes the restart
    uint64_t stopTime = 0, maskTime = 0, placeTime = 0, resumeTime = 3000, autoKickTime = 0;
    IntVector3 position; ///< of the ball
    PlayerIndex taker = kNobody;
    bool startsPhase = true, afterGoal = false;

    uint64_t regularUntil = 0; ///< until then the phase's own time ran
    int32_t throwInGraceMs = 0;
    bool phaseStartPending = true, crowdKickOffDone = false;
    bool isMatchOver = false;      ///< nothing is restarted any more
    bool waitsForRecorder = false; ///< it has its turn: to place the sides, or to have a training go on
    IntVector3 lastBallPosition;
    /// Where the players stood who were beyond the line when the ball was played.
    std::array<std::optional<IntVector3>, kMostPlayers> offsideCandidates = {};
    FoulRecord foul;
    FixedList<FoulRecord, 8> pendingCards;
};

/// A moment of a recorded or taught match, from which play goes on.
struct RecordedSituation {
    IntVector3 ball;
    uint64_t time = 0;
    int32_t owner = 0;                         ///< of the ball, by his DatabaseID
    SetPieceType restart = SetPieceType::None; ///< that he takes; none in open play
    // Who plays it: -1 leaves the users as they are
    int32_t userSide = -1;
    int32_t device = 0;
    bool isCoached = false; ///< the computer plays for the user
};

/// Applies the rules: stops play, has it restarted, ends the phases.
class Referee : public Rollback<RefereeState> {
public:
    explicit Referee(Match& match) : match(match) {}

    void Tick();
    void NextPhase(bool quick);
    void EndSetPiece();
    bool IsPhaseTimeUp() const;
    void ShowRestartMask(bool allowPause, bool skipPauseAfterGoal, bool afterReplay);
    /// The button that he presses for a user who doesn't restart, or whose keeper doesn't let go of the ball; none when
    /// he needn't. Nobody waits long for one who is absent. The device keeps since when its keeper has had the ball.
    ButtonFunction ForcedRestartButton(int32_t side, bool isAbsent, uint64_t& keeperHoldsSince) const;
    /// Whether that side keeps the others waiting although its button has been pressed.
    bool IsOverdue(int32_t side) const;

    void SkipKickOff() { state.resumeTime = 0; }
    void StartStoryMatch(const StoryMatchDefine& story);
    /// With which a story's match begins; none when it says nothing known.
    static SetPieceType FirstRestart(const StoryMatchDefine& story);
    void PlaceForTutorial(TutorialPlacement placement);
    /// In a match that has just begun, with its players in their places.
    void StartRecordedSituation(const RecordedSituation& situation);

    MatchPlayer* Taker() const;
    void ClearTaker() { state.taker = kNobody; }

    // Fouls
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
    void RegretShot(int32_t side);
    void CheckTouchLine();
    std::optional<int32_t> DelayingTeam() const;
    /// Play stops now; it goes on `placeMs` + `resumeMs` later.
    void Stop(SetPieceType kind, int32_t side, IntVector3 position, uint64_t placeMs, uint64_t resumeMs);
    bool StartPhase();
    void EndMatch(bool tellScripts);
    void TrainOn();
    void PlaceTeams();
    void ShowRestart();
    void KickOffPlaced();
    void Resume();
    void Announce(std::string_view text, bool own = false);

    // Fouls
    void RecordFoul(int32_t level, MatchPlayer& offender, MatchPlayer& victim, bool advantage);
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
