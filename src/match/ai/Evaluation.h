#pragma once

#include "match/ai/ActionCandidate.h"
#include "match/ai/PerceptionFrame.h"
#include "math/FieldInfluence.h"

#include <span>

namespace drevan {

class Match;
class MatchPlayer;
class MatchPlayerBase;
class MatchTeam;

using PlayerList = FixedList<MatchPlayer*, kMostPlayers>;

/// How minds, bodies and sides judge the play. Lengths are in 0.1 mm, times in ms.
namespace AiEvaluator {

// Who gets to a point, and when
struct InterceptTimes {
    uint32_t controlMs = 0;   ///< until he is within 0.28 m
    uint32_t challengeMs = 0; ///< until he is within 0.9 m
};
/// With a limit from 0 on, later times are worked out roughly. `wide` is for the active player.
InterceptTimes InterceptTime(IntVector3 runner, IntVector3 velocity, IntVector3 point, int64_t topSpeed, bool wide,
                             int32_t limit = -1);
bool BallInReach(const Ball& ball, const MatchPlayer& player);

struct Steering {
    IntVector3 direction;
    SFix speed; ///< m/s
    IntVector3 aimPoint;
    int32_t reachLock = 0; ///< ms ahead at which the ball is met; below 0 when it isn't
};
/// Leads a runner to where he meets the ball best on the way that he wants to go.
Steering InterceptSteer(const PerceptionFrame& frame, const MatchPlayer& player, IntVector3 direction, SFix speed,
                        SFix baseWeight);
Steering DribbleTouchSteer(const PerceptionFrame& frame, const MatchPlayer& player, IntVector3 direction, SFix speed);
/// Where a man with the ball should go, and how fast.
void DribbleDirection(const MatchPlayer& carrier, const PerceptionFrame& frame, IntVector3& direction, int64_t& speed);

// Kicks
/// Works out launch, strength and receiver of a kick from what is wanted of it; gives the point aimed at.
IntVector3 BuildKick(MatchPlayer& kicker, SpecialMove move, PlayerAction action, ActionTarget& target, bool isUserKick,
                     const MatchPlayer* suggestedReceiver);
IntVector3 AdjustPassTarget(IntVector3 ballVelocity, IntVector3 target, const MatchPlayer& kicker,
                            const MatchPlayer* receiver);
/// The direction of a shot.
IntVector3 ResolveShotTarget(const MatchPlayer& shooter, const ActionCandidate& shot);
/// How free the way of a pass is, 0 to 1.
SFix PassLaneSafety(const MatchPlayer& kicker, IntVector3 receiver, IntVector3 target, PlayerAction action,
                    const RoleSpots& opponents, SFix margin);
/// 0 for the back of the side, 1 for its front.
SFix RoleAttackFactor(PlayerRole role);

// Who is near. Only players on the pitch count.
/// Adds all within the radius: in metres below 1000, without limit when 0.
void PlayersWithin(PlayerList& result, const MatchTeam& team, IntVector3 point, int64_t radius);
MatchPlayer* NearestTeammate(const MatchTeam& team, IntVector3 point, bool skipUserControlled,
                             const MatchPlayer* except = nullptr);
void NearestTeamPlayers(PlayerList& result, const MatchTeam& team, IntVector3 point, bool skipUserControlled,
                        int32_t maxCount, int64_t maxDistance = 0, PlayerRole except = PlayerRole::Count);
void PlayersNearestToLine(PlayerList& result, const MatchTeam& team, int64_t xInMetres, bool skipUserControlled,
                          int32_t maxCount);
int64_t OffsideLine(const Match& match, const PerceptionFrame& frame, int32_t defendingTeam, int32_t lookAheadMs);
MatchPlayer* LastDefender(const MatchTeam& team, const Ball& ball);
/// Whether the way from one point to another leads into the goal at that end.
bool BallHeadingToGoal(IntVector3 from, IntVector3 to, int32_t side);

// Space
IntVector3 SumInfluences(std::span<const FieldInfluence> influences, IntVector3 point, int64_t nearDistance);
/// The space that opponents leave at a point in that time: 0 to 1. Radius in metres, time in seconds.
SFix OpponentPressureAt(const Match& match, const PerceptionFrame& frame, int32_t team, IntVector3 point, SFix radius,
                        SFix time, bool includeKeeper);

// Formation
/// A rectangle of the pitch into which a formation is mapped, with points that draw players toward them.
struct FormationBlock {
    int64_t xMin = 0, xMax = 0, yMin = 0, yMax = 0; ///< xMin is the end toward the own goal
    int64_t focusX = 0;
    SFix focusXStrength;
    int64_t focusY = 0;
    SFix focusYStrength;
    IntVector3 microFocus;
    SFix microStrength;
    SFix midfieldFocus, midfieldFocusStrength;
    bool useOwnEntry = false; ///< the slot that he fills now, not that of his number
};
IntVector3 MapFormationSlot(const MatchPlayer& player, const FormationBlock& block);
/// The crossing zone in which the side has the ball: 1, 2, or 0 for none.
int32_t ClassifyCrossZone(const MatchTeam& team);
MatchPlayer* SwitchTargetDefender(const MatchTeam& team, bool skipUserControlled);

} // namespace AiEvaluator

} // namespace drevan
