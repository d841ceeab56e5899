#pragma once

#include "data/PlayerRole.h"
#include "data/TeamTacticParam.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/IntVector3.h"
#include "math/Rollback.h"

#include <array>

namespace drevan {

class MatchPlayer;
class MatchTeam;

/// Values by TeamTacticParam.
using TacticValues = std::array<SFix, static_cast<size_t>(TeamTacticParam::Count)>;

struct TeamAiState {
    PlayerIndex setPieceTaker = kNobody;
    SetPieceType setPieceKind = SetPieceType::None;
    TacticValues tactic = {}; ///< in force now
    SFix teamMood = SFix::kHalf;
    SFix momentum = 1;
    int64_t defensiveLine = 0;
    int32_t runBudget = 0, runRefillTimer = 0, runCooldown = 0;
    PlayerIndex forwardRunner = kNobody;
    FixedList<PlayerIndex, 3> headerRunners;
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
    MatchTeam& team;
};

} // namespace drevan
