#pragma once

#include "data/PlayerRole.h"
#include "match/Words.h"
#include "math/FixedList.h"
#include "math/IntVector3.h"

namespace drevan {

class Ball;
class Match;
class MatchPlayer;
class MatchTeam;
class PerceptionFrame;

using PlayerList = FixedList<MatchPlayer*, kMostPlayers>;

/// Who of a side is near a point or a line. Only players on the pitch count; lengths are in 0.1 mm.
namespace AiEvaluator {

/// All within the radius, in the side's order: in metres below 1000, without limit when 0.
PlayerList PlayersWithin(const MatchTeam& team, IntVector3 point, int64_t radius);
MatchPlayer* NearestTeammate(const MatchTeam& team, IntVector3 point, bool skipUserControlled,
                             const MatchPlayer* except = nullptr);
/// The nearest first. A distance of 0 is no limit.
PlayerList NearestTeamPlayers(const MatchTeam& team, IntVector3 point, size_t maxCount, bool skipUserControlled = false,
                              int64_t maxDistance = 0, PlayerRole except = PlayerRole::Count);
/// Those nearest to a line across the pitch, the first being the one furthest beyond it, seen from the middle.
PlayerList PlayersNearestToLine(const MatchTeam& team, int64_t xInMetres, size_t maxCount, bool skipUserControlled);

/// Whether he stands in one of those areas of the pitch (PitchAreaMgr), seen from his side.
bool IsInAreas(const MatchPlayer& player, int32_t areaSet);

/// The x of the line that a side's last man but one gives to those who attack it.
int64_t OffsideLine(const Match& match, const PerceptionFrame& frame, int32_t defendingTeam, int32_t lookAheadMs);
/// The only outfield player between ball and own goal; null when there are several, and for a side that attacks.
MatchPlayer* LastDefender(const MatchTeam& team, const Ball& ball);
/// Whom a user should get when his side has to defend.
MatchPlayer* SwitchTargetDefender(const MatchTeam& team, bool skipUserControlled);

} // namespace AiEvaluator

} // namespace drevan
