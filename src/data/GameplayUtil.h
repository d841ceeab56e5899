#pragma once

#include "data/Gait.h"
#include "data/PlayerRole.h"
#include "engine/Colour.h"
#include "math/FixSegment.h"
#include "math/FixTriangle.h"
#include "math/SVector3.h"

#include <array>
#include <vector>

namespace drevan {

namespace Config {
class Table;
}
struct PlayerMatchCounters;

/// Small services that several parts of the game share. A side is the sign of the x at which its goal line lies.
class GameplayUtil {
public:
    // Input directions: one of 16 around the compass, sent to the other device by its index.
    static int32_t QuantizeDirectionIndex(IntVector3 direction);
    /// The direction of an index, on the ground and with length 1.
    static IntVector3 QuantizedDirection(int32_t index);
    /// Pulls a direction toward the nearest of those, all the way with bias 1, and keeps its length.
    static void SnapToQuantizedDirection(IntVector3& direction, SFix bias);
    static SFix GetQuantizedDirectionBias();

    /// Two triangles that fill the mouth of a goal, a little behind the line; their normals point into the pitch.
    static std::array<FixTriangle, 2> GetGoalTriangles(int32_t side, int64_t width, int64_t height);
    /// The goal line from its middle, 20 m toward +y. Seen from the side, with heights for y, it stands upright.
    static FixSegment GetGoalLineSegment(int32_t side);
    /// The end of the pitch from corner to corner.
    static FixSegment GetPitchEdgeSegment(int32_t side);
    /// Whether a point is out of the way of somebody who heads for the other side's goal: the way starts half a metre
    /// ahead and gets 0.8 m wider to each hand with every metre.
    static bool IsOutsideForwardCone(int32_t side, SVector3 from, SVector3 to);

    /// 0.2 for an attribute of 0, up to 1.2 for one of 1.
    static SFix AttributeChance(SFix value);
    /// Whether a player of the computer acts in time, the more likely the fresher he is. Others always do, and then
    /// nothing is drawn from the match's random generator.
    static bool PassesAttributeRoll(bool isLocalTeam, SFix staminaFactor);

    /// The speed class as a number of which differences can be taken; merged, dribbling and walking are the same.
    static int32_t GaitLevel(Gait gait, bool merge);

    /// How well a player has done. The result is that of his side: 0 won, 1 lost, 2 a draw.
    static float CalculatePlayerRating(const Config::Table& table, const PlayerMatchCounters& counters, int32_t result,
                                       PlayerRoleDefine role);

    /// The colour that the configuration gives as red, green and blue from 0 to 255. Any other list is red.
    static engine::Colour ReverToColor(const std::vector<int32_t>& list);
};

} // namespace drevan
