#pragma once

#include "data/PlayerRole.h"
#include "data/TeamTacticParam.h"
#include "match/ai/FormationMap.h"
#include "match/ai/PlayersNear.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/FixLiteral.h"
#include "math/IntVector3.h"
#include "math/Rollback.h"

#include <array>

namespace drevan {

class Match;
class MatchPlayer;
class MatchTeam;

/// Values by TeamTacticParam.
using TacticValues = std::array<SFix, static_cast<size_t>(TeamTacticParam::Count)>;

struct TeamAiState {
    PlayerIndex setPieceTaker = kNobody;
    SetPieceType setPieceKind = SetPieceType::None;
    TacticValues tactic = {}; ///< in force now
    SFix teamMood = 0.5_fix;  ///< how much it wants to go forward
    SFix momentum = 1;
    int64_t defensiveLine = 0;
    // Runs that the side may still send somebody on
    int32_t runBudget = 3, runRefillTimer = 2000, runCooldown = 1000;
    PlayerIndex forwardRunner = kNobody;
    FixedList<PlayerIndex, 3> headerRunners = {};
    uint64_t teamPressureUntil = 0;
    PlayerIndex teamPressurePlayer = kNobody;
    PlayerIndex coverPlayer = kNobody;
};

/// Plays the side as one: where each man stands, whom he marks, who runs and who presses.
class TeamAi : public Rollback<TeamAiState> {
public:
    explicit TeamAi(MatchTeam& team);

    /// In open play.
    void Tick();
    void Reset();
    /// Drops him from all plans.
    void OnPlayerLeft(PlayerIndex player);

    // Tactic
    void RefreshTacticParams();
    SFix TacticParam(PlayerRole role, TeamTacticParam param) const;

    // Shape
    /// Where an outfield player belongs: in the slot of his number, or in the one that he fills now.
    IntVector3 FormationTarget(const MatchPlayer& player, bool useOwnEntry) const;
    void LimitToDefensiveLine(IntVector3& target) const;
    int64_t DefensiveLine() const { return state.defensiveLine; }
    /// Lets each outfield player fill the slot that he reaches soonest.
    void ReassignSlots();
    void AssignMarkers();

    // Runs and pressure
    void RequestTeamPressure();
    /// Null lets the side choose the runner.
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
    /// The tactic of one player: that of his role, changed by difficulty, coach and kind of match.
    TacticValues TacticOf(const MatchPlayer& player, bool useOwnEntry) const;

    // Shape
    struct Stance;
    void UpdateDefensiveLine();
    int64_t BlockMiddle(const Stance& stance, int64_t ballX) const;
    AiEvaluator::FormationBlock BlockAround(const Stance& stance, int64_t middle, int64_t ballY) const;
    void DrawTowardBall(AiEvaluator::FormationBlock& block, const Stance& stance, int64_t ballX) const;
    /// Around which point his block lies.
    IntVector3 BallReference(const MatchPlayer& player) const;
    /// How much he attacks, 0 to 1.
    SFix AttackWeight(const MatchPlayer& player, int64_t ballX) const;
    /// To which point those near the ball are drawn.
    IntVector3 FocusPoint(SFix attack) const;

    // Marking
    PlayerList MostDangerous(size_t count) const;
    SFix MarkerScore(const MatchPlayer& mate, const MatchPlayer& threat) const;

    // Runs and pressure
    bool MaySendRunners() const;
    void ForwardRunStep();
    /// The nearest men who can be sent somewhere: no keeper, no user's player and not the one on the ball.
    PlayerList FreeMen(IntVector3 point, size_t count) const;
    MatchPlayer* ForwardRunCandidate() const;
    bool IsWorthRunning(const MatchPlayer& runner) const;
    void LoadCrossPoints();
    void CrossRunStep();
    void SelectHeaderRunners();
    void ChooseCoverPlayer();
    bool ShouldPress() const;

    MatchTeam& team;
    Match& match;

    // What the configuration says; the same from the first tick to the last
    TacticValues baseTactic = {}, tacticFactors = {};
    std::array<TacticValues, static_cast<size_t>(PlayerRole::Count)> roleOffsets = {};
    FixedList<IntVector3, 3> crossPoints; ///< toward the goal that is attacked, by their y
};

} // namespace drevan
