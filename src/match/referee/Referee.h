#pragma once

#include "match/Words.h"
#include "math/FixedList.h"
#include "math/IntVector3.h"
#include "math/Rollback.h"

#include <array>
#include <optional>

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

    int32_t throwInGraceMs = 0;
    uint64_t keeperReleaseTime = 0;
    bool phaseStartPending = true, crowdKickOffDone = false, isMatchOver = false;
    IntVector3 lastBallPosition;
    /// Where the players stood who were beyond the line when the ball was played.
    std::array<std::optional<IntVector3>, kMostPlayers> offsideCandidates = {};
    FoulRecord foul;
    FixedList<FoulRecord, 8> pendingCards;
};

/// Applies the rules: stops play, has it restarted, ends the phases.
class Referee : public Rollback<RefereeState> {
public:
    explicit Referee(Match& match) : match(match) {}

    void Tick();
    void NextPhase(bool quick);
    void EndSetPiece();
    bool IsPhaseTimeUp() const;
    void ShowRestartMask(bool allowPause, bool skipPauseAfterGoal, bool skipMask, bool maskFlag);
    /// The button that he presses for a user who doesn't restart; none when he needn't.
    ButtonFunction ForcedRestartButton(int32_t side);

    void StartStoryMatch(const StoryMatchDefine& story);
    void PlaceForTutorial(TutorialPlacement placement);
    void StartRecordedSituation(IntVector3 ball, int32_t taker, uint64_t time, int32_t userSide, bool coachMode);

    MatchPlayer* Taker() const;
    void ClearTaker() { state.taker = kNobody; }

    // Fouls
    void JudgeContact(MatchPlayer& victim, MatchPlayer& offender, int32_t contactLevel, int32_t injuryResult);
    int32_t FoulLevel() const { return state.foul.level; }
    MatchPlayer* FoulOffender() const;

    // Offside
    void CheckOffside();

private:
    Match& match;
};

} // namespace drevan
