#pragma once

#include "data/PlayerRole.h"
#include "match/MatchTypes.h"
#include "math/FixedList.h"
#include "math/IntVector3.h"

namespace drevan {

class Ball;
class Match;
class MatchPlayer;
class MatchTeam;
class PerceptionFrame;

using PlayerList = FixedList<MatchPlayer*, kMaxPlayers>;

/// Finds the players of a team near a point or a line. Only players on the pitch count. Lengths are in 0.1 mm.
namespace AiEvaluator {

/// Returns all players within the radius, in the team's order. A radius below 1000 is in metres; 0 means no limit.
PlayerList PlayersWithin(const MatchTeam& team, IntVector3 point, int64_t radius);
MatchPlayer* NearestTeammate(const MatchTeam& team, IntVector3 point, bool skipUserControlled,
                             const MatchPlayer* except = nullptr);
/// Returns the nearest players, the nearest first. A `maxDistance` of 0 means no limit.
PlayerList NearestTeamPlayers(const MatchTeam& team, IntVector3 point, size_t maxCount, bool skipUserControlled = false,
                              int64_t maxDistance = 0, PlayerRole except = PlayerRole::Count);
/// Returns the players nearest to the end of the pitch where the line lies, the nearest first. Only the sign of
/// `xInMetres` matters.
PlayerList PlayersNearestToLine(const MatchTeam& team, int64_t xInMetres, size_t maxCount, bool skipUserControlled);

/// True if the player is in one of the areas of this set (PitchAreaMgr), as seen from his side.
bool IsInAreas(const MatchPlayer& player, int32_t areaSet);

/// Returns the x of the offside line: the second-last defender, the ball or the halfway line, whichever is nearest to
/// the defended goal.
int64_t OffsideLine(const Match& match, const PerceptionFrame& frame, int32_t defendingTeam, int32_t lookAheadMs);
/// Returns the only outfield player between the ball and his own goal. Null if there are none or several, or if the
/// team is attacking.
MatchPlayer* LastDefender(const MatchTeam& team, const Ball& ball);
/// Returns the player to whom a user should switch while defending; null if there is none.
MatchPlayer* SwitchTargetDefender(const MatchTeam& team, bool skipUserControlled);

} // namespace AiEvaluator

} // namespace drevan
