#pragma once

#include "data/PlayerRole.h"
#include "data/TeamTacticParam.h"
#include "match/ai/FormationMap.h"
#include "match/ai/PlayersNear.h"
#include "match/MatchTypes.h"
#include "math/FixedList.h"
#include "math/FixLiteral.h"
#include "math/IntVector3.h"
#include "math/Rollback.h"

#include <array>

namespace drevan {

class Match;
class MatchPlayer;
class MatchTeam;

/// Tactic values, indexed by TeamTacticParam.
using TacticValues = std::array<SFix, static_cast<size_t>(TeamTacticParam::Count)>;

struct TeamAiState {
    PlayerIndex setPieceTaker = kNobody;
    SetPieceType setPieceKind = SetPieceType::None;
    TacticValues tactic = {}; ///< the values in force now
    SFix teamMood = 0.5_fix;  ///< how much the team wants to attack, from 0 to 1
    SFix momentum = 1;
    int64_t defensiveLine = 0;
    // Runs that the team may still start; times in ms
    int32_t runBudget = 3, runRefillTimer = 2000, runCooldown = 1000;
    PlayerIndex forwardRunner = kNobody;
    FixedList<PlayerIndex, 3> headerRunners = {}; ///< players who run into the box for a cross
    uint64_t teamPressureUntil = 0;
    PlayerIndex teamPressurePlayer = kNobody;
    PlayerIndex coverPlayer = kNobody; ///< the team-mate who supports the active player
};

/// Coordinates the players of a team: where they stand, whom they mark, who makes runs and who presses.
class TeamAi : public Rollback<TeamAiState> {
public:
    explicit TeamAi(MatchTeam& team);

    /// Has to be called in each tick of open play.
    void Tick();
    void Reset();
    /// Removes the player from all plans.
    void OnPlayerLeft(PlayerIndex player);

    // Tactic
    void RefreshTacticParams();
    SFix TacticParam(PlayerRole role, TeamTacticParam param) const;

    // Shape
    /// Returns where an outfield player should stand in his home slot or, with `useCoveredSlot`, in the slot that he
    /// covers now.
    IntVector3 FormationTarget(const MatchPlayer& player, bool useCoveredSlot) const;
    void LimitToDefensiveLine(IntVector3& target) const;
    int64_t DefensiveLine() const { return state.defensiveLine; }
    /// Reassigns the slots of the formation so that each outfield player soon gets to his.
    void ReassignSlots();
    void AssignMarkers();

    // Runs and pressure
    void RequestTeamPressure();
    /// Sends the player on a forward run; for null, the team chooses the runner.
    void StartForwardRun(MatchPlayer* runner);
    PlayerIndex TeamPressurePlayer() const { return state.teamPressurePlayer; }
    uint64_t TeamPressureUntil() const { return state.teamPressureUntil; }
    PlayerIndex CoverPlayer() const { return state.coverPlayer; }

    // Set pieces
    void PlaceForSetPiece(SetPieceType kind, int32_t side);
    SetPieceType SetPieceKind() const { return state.setPieceKind; }
    MatchPlayer* SetPieceTaker() const;
    void SetSetPieceTakerById(int32_t databaseId);

private:
    // Tactic
    void LoadTactic();
    /// Returns the tactic values of one player. They depend on role, difficulty, coach and kind of match.
    TacticValues TacticOf(const MatchPlayer& player, bool useCoveredSlot) const;

    // Shape
    struct Stance;
    void UpdateDefensiveLine();
    int64_t BlockMiddle(const Stance& stance, int64_t ballX) const;
    AiEvaluator::FormationBlock BlockAround(const Stance& stance, int64_t middle, int64_t ballY) const;
    void DrawTowardBall(AiEvaluator::FormationBlock& block, const Stance& stance, int64_t ballX) const;
    /// Returns the ball position around which the player's formation block lies.
    IntVector3 BallReference(const MatchPlayer& player) const;
    /// Returns how much the player joins in attacking, from 0 to 1.
    SFix AttackWeight(const MatchPlayer& player, int64_t ballX) const;
    /// Returns the point to which players near the ball are drawn.
    IntVector3 FocusPoint(SFix attack) const;

    // Marking
    PlayerList MostDangerous(size_t count) const;
    SFix MarkerScore(const MatchPlayer& mate, const MatchPlayer& threat) const;

    // Runs and pressure
    bool CanSendRunners() const;
    void ForwardRunStep();
    /// Returns the players nearest to the point who are free for a run: no goalkeeper, no user's player, and not the
    /// player on the ball.
    PlayerList AvailableRunners(IntVector3 point, size_t count) const;
    MatchPlayer* ForwardRunCandidate() const;
    bool IsWorthRunning(const MatchPlayer& runner) const;
    void LoadCrossPoints();
    void CrossRunStep();
    void SelectHeaderRunners();
    void ChooseCoverPlayer();
    bool ShouldPress() const;

    MatchTeam& team;
    Match& match;

    // From the configuration; constant during a match
    TacticValues baseTactic = {}, tacticFactors = {};
    std::array<TacticValues, static_cast<size_t>(PlayerRole::Count)> roleOffsets = {};
    FixedList<IntVector3, 3> crossPoints; ///< sorted by y; x counts towards the opponents' goal
};

} // namespace drevan
