#pragma once

#include "match/ai/Course.h"
#include "match/ai/FieldInfluence.h"
#include "math/FixedList.h"

#include <span>

namespace drevan {

class Match;
class MatchPlayer;
class PerceptionFrame;

/// Finds free space on the pitch, and the way to it.
namespace AiEvaluator {

using Influences = FixedList<FieldInfluence, 20>;

/// An influence that attracts players from anywhere on the pitch.
FieldInfluence PullFrom(IntVector3 position, SFix strength);
/// An influence that weakens with the distance and ends at the radius, which is in metres.
FieldInfluence Around(IntVector3 position, InfluenceKind kind, SFix strength, SFix radius, SFix exponent = 1);
/// Returns the offset, of 8 m at most, by which the influences move a player at this point. Points that attract him
/// pull less once he is nearer than `nearDistance`.
IntVector3 SumInfluences(std::span<const FieldInfluence> influences, IntVector3 point, int64_t nearDistance);

/// Returns how much space the opponents will leave around a point after the given time: 1 if nobody presses there, 0 if
/// there is none left. The radius is in metres, the time in seconds.
SFix OpponentPressureAt(const Match& match, const PerceptionFrame& frame, int32_t team, IntVector3 point, SFix radius,
                        SFix time, bool includeKeeper);

/// Returns the direction and speed in which a player should take the ball.
Course DribbleDirection(const MatchPlayer& carrier, const PerceptionFrame& frame);

} // namespace AiEvaluator

} // namespace drevan
