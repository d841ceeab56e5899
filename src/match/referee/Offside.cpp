/*
 * Judges offside one touch late: each call checks the last toucher against the places stored at
 * the call before, and then stores those of his team-mates who are offside now. The two steps must
 * keep this order, or a touch would be judged by places from the same moment.
 */
#include "data/MatchData.h"
#include "match/Match.h"
#include "math/FixMath.h"

namespace drevan {

void Referee::CheckOffside()
{
    const int32_t side = match.LastTouchTeamIndex();
    if (side < 0) return;
    const MatchPlayer* toucher = match.TeamAt(side).LastToucher();
    const std::optional<IntVector3> spot =
        toucher ? state.offsideCandidates[toucher->GetPlayerIndex()] : std::optional<IntVector3>();
    if (spot && match.IsOpenPlay() && !state.active && match.TeamAt(1 - side).Players().size() >= 2) {
        // A foul still under advantage goes first, and its whistle replaces the offside.
        state.foul.advantage = false;
        if (!WhistlePendingFoul()) {
            Stop(SetPieceType::FreeKick, 1 - side, *spot, 1000, 1000);
            Announce("Game5");
            match.data.AddOffSide(side);
            match.data.AddFreekicks(1 - side);
            toucher->GetPlayerData().AddOffSide(1);
        }
    }
    state.offsideCandidates = {};
    RecordOffsideCandidates(side);
}

void Referee::RecordOffsideCandidates(int32_t side)
{
    constexpr int64_t kTolerance = 5000;
    if (!match.IsBallInPlay() || match.RestartBeingTaken() == SetPieceType::ThrowIn) return;
    const MatchTeam& team = match.TeamAt(side);
    const int64_t line = AiEvaluator::OffsideLine(match, match.PerceptionFrameAt(0), 1 - side, 0);
    const int64_t ownGoal = team.OwnGoalSide();
    for (const MatchPlayer* player : team.Players()) {
        if (!player->IsActive() || player == team.LastToucher()) continue;
        IntVector3 spot = player->Position();
        // Multiplying by the own goal's side mirrors the test. With the own goal at -1 and the
        // line at 200000, a player at 205000 is still onside and one at 206000 isn't.
        if (spot.x * ownGoal >= line * ownGoal - kTolerance) continue;
        if (std::abs(spot.x) >= GameDefines::pitchHalfWL) spot.x = (GameDefines::pitchHalfWL - kTolerance) * -ownGoal;
        spot.y = FixMath::Clamp(spot.y, -GameDefines::pitchHalfHL, GameDefines::pitchHalfHL);
        state.offsideCandidates[player->GetPlayerIndex()] = spot;
    }
}

} // namespace drevan
