#pragma once

#include "match/ai/Course.h"
#include "match/ai/FieldInfluence.h"
#include "math/FixedList.h"

#include <span>

namespace drevan {

class Match;
class MatchPlayer;
class PerceptionFrame;

/// Where there is room, and where to go.
namespace AiEvaluator {

using Influences = FixedList<FieldInfluence, 20>;

/// Draws a player from everywhere on the pitch.
FieldInfluence PullFrom(IntVector3 position, SFix strength);
/// Draws or drives a player who is within the radius, in metres, the less the further away he is.
FieldInfluence Around(IntVector3 position, InfluenceKind kind, SFix strength, SFix radius, SFix exponent = 1);
/// Where the influences move somebody at the point: at most 8 m. Attraction fades within the near distance.
IntVector3 SumInfluences(std::span<const FieldInfluence> influences, IntVector3 point, int64_t nearDistance);

/// The space that opponents leave at a point in that time: 0 to 1. Radius in metres, time in seconds.
SFix OpponentPressureAt(const Match& match, const PerceptionFrame& frame, int32_t team, IntVector3 point, SFix radius,
                        SFix time, bool includeKeeper);

/// Where a man with the ball should go, and how fast.
Course DribbleDirection(const MatchPlayer& carrier, const PerceptionFrame& frame);

} // namespace AiEvaluator

} // namespace drevan
